#pragma once

#include <cstdint>
#include <vector>

#include "app/ChestRewards.h"
#include "base/Record.h"
#include "rewards/DailyGoalsData.h"

// What things cost and bring: assets/config/economy.json. Coins are counted in bets there.
struct Economy {
  // What players get: coins in bets and bricks for the first bank. Configuration::Worth makes amounts of it.
  struct Reward {
    double bets = 0;
    int gems = 0, bricks = 0, energies = 0;
    RECORD(bets, gems, bricks, energies)
  };
  struct BrickStep {
    int bankLevel = 1, factor = 1;
    RECORD(bankLevel, factor)
  };
  struct Bank {
    int coinsPerHour = 0;  // at level 1
    double growth = 1;     // with each level
    int hours = 12;        // until it is full
    int shields = 3;
    int bricksForShield = 0;  // that was won and finds no room; for the first bank
    RECORD(coinsPerHour, growth, hours, shields, bricksForShield)
  };
  struct Raids {
    int winsOfTen = 7, percentWon = 20, percentLost = 4;  // of what the bank holds
    int emptiest = 40;                                    // percent in the banks that the server makes up
    int hoursBetween = 6, oneIn = 3;                      // how often a made-up raider comes by
    int damage = 20, mostDamage = 60;
    RECORD(winsOfTen, percentWon, percentLost, emptiest, hoursBetween, oneIn, damage, mostDamage)
  };
  struct Stars : Reward {
    int starLevel = 0;
    RECORD_BESIDE(Reward, starLevel)
  };
  struct LevelUp {
    int bets = 0, gems = 0;
    int gemsAtEach = 1;  // of so many levels, instead of the coins
    RECORD(bets, gems, gemsAtEach)
  };
  struct Goals {
    int aDay = 0;
    double bets = 0;  // for each star, as are bricks and gems
    int bricks = 0, gems = 0;
    int energies = 0;         // in all
    std::vector<Goal> kinds;  // what they can ask for
    RECORD(aDay, bets, bricks, gems, energies, kinds)
  };
  struct League {
    struct Prize : Reward {
      int toRank = 0;
      RECORD_BESIDE(Reward, toRank)
    };
    int players = 100;          // in a group
    int hoursBetween = 1;       // two seasons
    std::vector<Prize> prizes;  // of the lowest league
    double morePerBadge = 0;    // as a part of them, in each that follows
    RECORD(players, hoursBetween, prizes, morePerBadge)
  };
  struct Videos {
    Reward gift;  // without a video
    int hoursBetweenGifts = 8, minutesBetween = 5;
    std::vector<Reward> chain;  // each day's, one after the other
    RECORD(gift, hoursBetweenGifts, minutesBetween, chain)
  };
  struct Chests {
    // The least and the most of everything; coins in bets, bricks for the first bank.
    struct Contents {
      std::vector<int> cards;
      int rare = 0, epic = 0;  // of them, at least
      std::vector<double> bets;
      std::vector<int> bricks, gems;
      bool hasMystery = false;
      bool hasAllItems = false;  // whatever the bet
      RECORD(cards, rare, epic, bets, bricks, gems, hasMystery, hasAllItems)
    };
    // Prices are in gems: for opening it at once, or buying it, and for one more right after it.
    struct Won : Contents {
      ChestType type = ChestType::Bronze;
      int fromBet = 0;  // of the match that brings it
      int hours = 0;
      int price = 0, priceOfMore = 0;
      RECORD_BESIDE(Contents, type, fromBet, hours, price, priceOfMore)
    };
    struct Sold : Contents {
      std::string id, name;
      ChestType type = ChestType::Bronze;
      int price = 0, priceOfMore = 0;
      RECORD_BESIDE(Contents, id, name, type, price, priceOfMore)
    };
    int slots = 3, atOnce = 2;  // home has room for four slots, of which one is rented
    int firstSeconds = 30;      // a player's first one hatches so fast
    int videos = 0, minutesPerVideo = 0;
    int gemsPerHour = 0;                   // that is left
    int percentRare = 0, percentEpic = 0;  // of the cards that aren't sure
    std::vector<Won> won;                  // the cheapest first
    std::vector<Sold> sold;
    Contents mystery;  // a single card
    RECORD(slots, atOnce, firstSeconds, videos, minutesPerVideo, gemsPerHour, percentRare, percentEpic, won,
           sold, mystery)
  };
  struct City {
    std::vector<int> bricksPerLevel;  // for each business: the next level times this
    Chests::Contents finished;        // what a whole one brings
    RECORD(bricksPerLevel, finished)
  };
  // What comes with a day of the calendar.
  struct Login {
    struct Chest : Chests::Contents {  // beside the day's money
      int day = 0;
      ChestType type = ChestType::Bronze;
      RECORD_BESIDE(Contents, day, type)
    };
    struct Dice {
      int day = 0, hours = 0;
      std::vector<int> ids;  // the first one that the player doesn't have is lent
      RECORD(day, hours, ids)
    };
    std::vector<Chest> chests;
    Dice dice;
    RECORD(chests, dice)
  };
  // What comes by itself, for whoever has played so many matches.
  struct Regular {
    int fromMatches = 0, everyDays = 0;
    int hours = 0;  // that it lasts
    RECORD(fromMatches, everyDays, hours)
  };
  struct Treasure : Regular {
    std::vector<Reward> rewards;  // each once, one after the other
    RECORD_BESIDE(Regular, rewards)
  };
  struct Referrals {
    struct Milestone : Reward {
      int frame = -1;
      RECORD_BESIDE(Reward, frame)
    };
    Reward newcomer;
    std::vector<Milestone> friends;  // the n-th friend brings the n-th
    RECORD(newcomer, friends)
  };
  std::vector<BrickStep> bricks;
  City city;
  Bank bank;
  Raids raids;
  std::vector<Stars> stars;
  LevelUp levelUp;
  League league;
  int spinVideos = 0;  // how often a day the wheel turns for a video
  Goals goals;
  Videos videos;
  Chests chests;
  Login login;
  std::vector<double> spareCards;  // bets for a card that nothing needs any more, by its tier
  Regular storeOffer;
  Treasure treasure;
  Referrals referrals;
  RECORD(bricks, city, bank, raids, stars, levelUp, league, spinVideos, goals, videos, chests, login,
         spareCards, storeOffer, treasure, referrals)

  // Bricks grow with the city.
  int BrickFactor(int bankLevel) const {
    int factor = 1;
    for (auto& step : bricks)
      if (step.bankLevel <= bankLevel) factor = step.factor;
    return factor;
  }
};
