#pragma once

#include <cctype>
#include <optional>
#include <string>

#include "base/Record.h"

// What a player owns has several numberings, each fixed by what it indexes or by the server. They are
// separate types, so that none can be taken for another; the conversions are below.

namespace GACHA {
// The server's numbering in rewards and prices.
enum class CurrencyType { COIN, BRICKS, GEMS, ENERGY };
ENUM_NAMES(CurrencyType, COIN, BRICKS, GEMS, ENERGY)
}  // namespace GACHA

// What can fly into the economy header.
enum class EItemCollectAnimation { Coins, Gems, Bricks, Stars, Energy, Keys, Shield };

// What the popup for too little of a currency shows.
enum class InsufficientCurrencyType { Coins, Gems, Energy, Bricks };
ENUM_NAMES(InsufficientCurrencyType, Coins, Gems, Energy, Bricks)

// The ways to more of it that the popup offers.
enum class Options {
  DailyGoal,
  StarMilestone,
  RewardedVideo,
  PlayLudo,
  BankCollection,
  RaidNeighbours,
  Store
};

constexpr EItemCollectAnimation CollectAnimationOf(GACHA::CurrencyType currency) {
  constexpr EItemCollectAnimation animations[] = {EItemCollectAnimation::Coins, EItemCollectAnimation::Bricks,
                                                  EItemCollectAnimation::Gems, EItemCollectAnimation::Energy};
  return animations[static_cast<int>(currency)];
}

constexpr const char* ArtOf(GACHA::CurrencyType currency) {
  constexpr const char* pictures[] = {"icons/coin", "icons/brick", "icons/gem", "icons/energy"};
  return pictures[static_cast<int>(currency)];
}

constexpr InsufficientCurrencyType InsufficientCurrencyOf(GACHA::CurrencyType currency) {
  constexpr InsufficientCurrencyType types[] = {
      InsufficientCurrencyType::Coins, InsufficientCurrencyType::Bricks, InsufficientCurrencyType::Gems,
      InsufficientCurrencyType::Energy};
  return types[static_cast<int>(currency)];
}

constexpr GACHA::CurrencyType CurrencyOf(InsufficientCurrencyType missing) {
  constexpr GACHA::CurrencyType currencies[] = {GACHA::CurrencyType::COIN, GACHA::CurrencyType::GEMS,
                                                GACHA::CurrencyType::ENERGY, GACHA::CurrencyType::BRICKS};
  return currencies[static_cast<int>(missing)];
}

// None for a number that the server may have added since.
constexpr std::optional<GACHA::CurrencyType> CurrencyFromNumber(int number) {
  if (number < 0 || number > static_cast<int>(GACHA::CurrencyType::ENERGY)) return std::nullopt;
  return static_cast<GACHA::CurrencyType>(number);
}

// The server's words for them, where it uses no numbers.
constexpr const char* WordOf(GACHA::CurrencyType currency) {
  constexpr const char* words[] = {"coins", "bricks", "gems", "energy"};
  return words[static_cast<int>(currency)];
}

// In whatever case; none for a word that the server may have added since.
inline std::optional<GACHA::CurrencyType> CurrencyFromWord(std::string word) {
  for (char& letter : word) letter = char(std::tolower(letter));
  using enum GACHA::CurrencyType;
  for (auto currency : {COIN, BRICKS, GEMS, ENERGY})
    if (word == WordOf(currency)) return currency;
  return std::nullopt;
}
