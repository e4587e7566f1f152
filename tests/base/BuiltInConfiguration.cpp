/*
 * Checks the JSON files under ASSETS/config against the record types they are parsed into. One
 * test sends each file through its record and back and reports what was lost on the way; the
 * others check rules on the values, such as sums, order, lengths, bands and unique numbers. Tests
 * of the game's settings mostly share Config(), which is parsed once and never changed, while the
 * rest read their file afresh. A file that can't be read becomes a default Json and not an error,
 * so it shows only through the expectations that follow.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "app/GameConfig.h"
#include "base/Files.h"
#include "city/MapRecords.h"
#include "items/ItemRecords.h"
#include "net/ServerTypes.h"
#include "server/Economy.h"

namespace {

// A missing file and text that doesn't parse both give a default Json, so callers can't tell the
// two apart.
Json ReadAsset(const std::string& name) {
  auto text = Files::Read(std::string(ASSETS "/config/") + name);
  return text ? Json::Parse(*text).value_or(Json()) : Json();
}

// Every place in `file` whose value `read` doesn't have: a key that no record knows, or a value that was
// lost.
void FindLost(const Json& file, const Json& read, const std::string& place, std::vector<std::string>& lost) {
  // Only the file's side is walked, so a default that the record adds is no loss. If {"a":{"b":1}}
  // in x.json comes back with an empty "a", the list gets "x.json.a.b".
  if (file.IsObject()) {
    for (auto& [name, value] : file.Members()) FindLost(value, read[name], place + "." + name, lost);
    // An empty object has no members to compare, so only this line notices when it came back as
    // another kind. The array branch does the same.
    if (!read.IsObject()) lost.push_back(place);
  } else if (file.IsArray()) {
    for (size_t i = 0; i < file.Size(); ++i)
      FindLost(file[i], read[i], place + "[" + std::to_string(i) + "]", lost);
    if (!read.IsArray()) lost.push_back(place);
  } else if (file.IsNumber() ? !read.IsNumber() || file.Number() != read.Number() : file != read) {
    // Numbers are compared through Number(), so that their value counts and not how they are
    // stored; other kinds must be equal as they are.
    lost.push_back(place);
  }
}

// Parses the file into T, writes T back as a tree and compares the two. An empty result means that
// T kept all that the file says.
template <class T>
std::vector<std::string> LostIn(const std::string& name) {
  Json file = ReadAsset(name);
  std::vector<std::string> lost;
  if (!file.IsObject()) lost.push_back("the whole file");
  FindLost(file, ToTree(FromJson<T>(file)), name, lost);
  return lost;
}

// Parsed at the first call and kept until the program ends, so tests may hold references into it.
const GameConfig& Config() {
  static const GameConfig config = FromJson<GameConfig>(ReadAsset("gameconfig.json"));
  return config;
}

// How many of a hundred rolls show one of these faces.
double Chance(const DiceFSMConfig::Table& table, const std::set<int>& faces) {
  // Percent of percent: a branch of 50 in which a wanted face has 20 adds 50 * 20 / 100 = 10.
  double chance = 0;
  for (auto& branch : table)
    for (auto& face : branch.child)
      if (faces.contains(face.dv)) chance += branch.percent * face.percent / 100.0;
  return chance;
}

// The one of these bands (each with its two ends; `open` stands for no upper end) that a bank level lies in.
template <class Bands, class Ends>
int BandsOf(const Bands& bands, int level, Ends ends, int open) {
  // This counts the bands around the level and doesn't say which they are: 0 means a gap and 2 an
  // overlap, so callers expect 1. Both ends belong to a band: 1 to 4 and 5 to 9 fit together, but
  // 1 to 5 and 5 to 9 hold level 5 twice.
  int found = 0;
  for (auto& band : bands) {
    auto [min, max] = ends(band);
    if (min <= level && (level <= max || max == open)) ++found;
  }
  return found;
}

}  // namespace

TEST(BuiltInConfiguration, EverythingInTheFilesIsReadBySomeRecord) {
  // Comparing with an empty list, rather than asking whether it is empty, makes a failure print
  // the lost places.
  EXPECT_EQ(LostIn<GameConfig>("gameconfig.json"), std::vector<std::string>());
  EXPECT_EQ(LostIn<Economy>("economy.json"), std::vector<std::string>());
  EXPECT_EQ(LostIn<MapDataParent>("citymap.json"), std::vector<std::string>());
  EXPECT_EQ(LostIn<EquipmentData>("items.json"), std::vector<std::string>());
  EXPECT_EQ(LostIn<ServerList>("servers.json"), std::vector<std::string>());
  EXPECT_EQ(LostIn<SharedSecrets>("secrets.json"), std::vector<std::string>());
}

TEST(BuiltInConfiguration, LeavesNoSectionEmpty) {
  Json file = ReadAsset("gameconfig.json");
  // A default record written as a tree supplies the section names, so a section added to
  // GameConfig is asked for here without a change to the test.
  Json known = ToTree(GameConfig());
  for (auto& [name, value] : known.Members()) EXPECT_TRUE(file.Has(name)) << name;
}

TEST(BuiltInConfiguration, DiceWeightsAddUp) {
  // Going through the tree reaches the tables by name without a list of fields here; the fixed
  // count tells when one is added or dropped.
  Json tables = ToTree(Config().dicefsm);
  EXPECT_EQ(tables.Size(), 19u);
  for (auto& [name, json] : tables.Members()) {
    auto table = FromJson<DiceFSMConfig::Table>(json);
    ASSERT_EQ(table.size(), 3u) << name;
    // Branches and the faces within each branch must reach 100 separately, because the chance of a
    // face is the product of both.
    int sum = 0;
    for (size_t i = 0; i < table.size(); ++i) {
      EXPECT_EQ(size_t(table[i].mode), i) << name;  // a roll takes the place for the mode
      sum += table[i].percent;
      int faces = 0;
      for (auto& face : table[i].child) faces += face.percent;
      EXPECT_EQ(faces, 100) << name << " branch " << i;
    }
    EXPECT_EQ(sum, 100) << name;
  }
}

TEST(BuiltInConfiguration, DiceTablesDoWhatTheirNamesSay) {
  const DiceFSMConfig& dice = Config().dicefsm;
  auto sixes = [](const DiceFSMConfig::Table& table) { return Chance(table, {6}); };
  // Tables are compared with one another and not with fixed numbers, so weights may be tuned as
  // long as this order of chances stays.
  EXPECT_LT(sixes(dice.launchRoll1), sixes(dice.launchRoll2));
  EXPECT_LT(sixes(dice.launchRoll2), sixes(dice.launchRoll3));
  EXPECT_LT(sixes(dice.arena), sixes(dice.forced6RollOne));
  EXPECT_LT(sixes(dice.forced6RollOne), sixes(dice.forced6RollTwo));
  EXPECT_LT(sixes(dice.forced6RollTwo), sixes(dice.forced6RollThree));
  EXPECT_LT(sixes(dice.forced6RollThree), sixes(dice.forced6RollFour));
  // An even die gives each face 16.67, and the tolerance of 1 allows about 15.67 to 17.67.
  for (int face = 1; face <= 6; ++face) EXPECT_NEAR(Chance(dice.arena, {face}), 100 / 6.0, 1) << face;

  EXPECT_EQ(Chance(dice.booHigh, {4, 5, 6}), 100);
  EXPECT_EQ(Chance(dice.accumulatedBooHigh, {4, 5, 6}), 100);
  EXPECT_EQ(Chance(dice.booLow, {1, 2, 3}), 100);
  EXPECT_EQ(Chance(dice.booOdd, {1, 3, 5}), 100);
  EXPECT_EQ(Chance(dice.booEven, {2, 4, 6}), 100);
  EXPECT_EQ(Chance(dice.accumulatedBooEven, {2, 4, 6}), 100);

  // Whoever holds several values already shouldn't lose them to a third six.
  for (auto* held :
       {&dice.accumulated, &dice.accumulatedBooHigh, &dice.accumulatedBooEven, &dice.accumulatedOppKill})
    EXPECT_LT(sixes(*held), 10);
  EXPECT_LT(sixes(dice.oppoKill), sixes(dice.arena));
  EXPECT_GT(sixes(dice.selfKill), sixes(dice.arena));
}

TEST(BuiltInConfiguration, LobbiesRiseAndSomeAreAlwaysOpen) {
  ASSERT_TRUE(Config().classicLobbies);
  const ClassicLobbies& lobbies = *Config().classicLobbies;
  const std::vector<int>& levels = lobbies.BANKLEVELS.levels;
  ASSERT_FALSE(levels.empty());
  EXPECT_EQ(levels.front(), 1);
  for (size_t i = 1; i < levels.size(); ++i) EXPECT_LT(levels[i - 1], levels[i]);

  // One set serves all four lists, so a lobby number may not come back in another mode either.
  std::set<int> ids;
  for (const CLobbiesMode* mode : {&lobbies.PUBLIC, &lobbies.PRIVATE}) {
    for (auto* list : {&mode->CLASSIC, &mode->QUICK}) {
      ASSERT_TRUE(*list);
      size_t seen = size_t(mode->MaxLobbySeen);
      // With 5 levels and 3 lobbies seen at once, a list needs 5 - 1 + 3 = 7: the view that starts
      // at place 4 covers 4, 5 and 6.
      EXPECT_GE((*list)->size(), levels.size() - 1 + seen) << "the richest players see too few lobbies";
      // Starting from 0 makes the first bet positive, and each later one must be higher than the
      // one before.
      int bet = 0;
      for (const LobbiesModelData& lobby : **list) {
        EXPECT_GT(lobby.betCoins, bet);
        bet = lobby.betCoins;
        EXPECT_TRUE(ids.insert(lobby.lobbyId).second) << "two lobbies are number " << lobby.lobbyId;
        // Grows along with the three lists below, which therefore have to stay in the order two,
        // three, four players.
        size_t seats = 2;
        for (auto* prices :
             {&lobby.rewards.twoPlayers, &lobby.rewards.threePlayers, &lobby.rewards.fourPlayers}) {
          EXPECT_EQ(prices->bricks.size(), seats);
          EXPECT_EQ(prices->energies.size(), seats);
          // Sorted when read backwards means that prizes never rise from the first place to the
          // last; equal neighbours pass.
          EXPECT_TRUE(std::is_sorted(prices->bricks.rbegin(), prices->bricks.rend()))
              << "the winner gets most";
          ++seats;
        }
      }
      // Tries each run of `seen` neighbours for one without a lock. Adding on the left avoids
      // size() - seen, which would wrap around for a short list.
      for (size_t first = 0; first + seen <= (*list)->size(); ++first) {
        auto window = (*list)->begin() + first;
        EXPECT_TRUE(std::any_of(window, window + seen, [](auto& lobby) { return lobby.LockCoins == 0; }));
      }
    }
  }
  // The quick lobbies stand in the file twice, so a change to one copy has to be made to the
  // other.
  EXPECT_TRUE(Same(Config().quickLobbies.PUBLIC, lobbies.PUBLIC.QUICK));
  EXPECT_TRUE(Same(Config().quickLobbies.PRIVATE, lobbies.PRIVATE.QUICK));
}

TEST(BuiltInConfiguration, ListsAreAsLongAsTheGameIndexesThem) {
  const GameConfig& config = Config();
  EXPECT_EQ(config.start.gameplaytimers.timerValues.size(), 2u);
  EXPECT_EQ(config.start.latencyInfo.enableSocketLogs.size(), 5u);
  EXPECT_EQ(config.dailyreward.Reward.size(), 7u);
  EXPECT_EQ(config.spinWheelConfig.spinWheel.size(), 12u);
  for (auto& set : config.spinWheelConfigNew.REWARDS) EXPECT_EQ(set.rvalues.size(), 12u);
  // There must be a price for each use up to maxcount; a longer list does no harm.
  EXPECT_GE(int(config.undoDiceConfig.gems.size()), config.undoDiceConfig.maxcount);
  EXPECT_GE(int(config.forceddice.gems.size()), config.forceddice.maxcount);
  for (size_t i = 0; i < config.gift.size(); ++i) EXPECT_EQ(config.gift[i].id, int(i));
  EXPECT_EQ(config.quickChat.strResultMsg2P.size(), config.quickChat.strResultMsg4P.size());

  std::set<int> emojis;
  for (auto& emoji : *config.emojiPack.freeEmojis) emojis.insert(emoji.id);
  ASSERT_EQ(config.botInteractionData.allMessageBundles.size(), 7u);
  auto length = [&](EChatMsgType type) {
    return type == EChatMsgType::GIFT ? config.gift.size() : config.quickChat.strMsg.size();
  };
  for (auto& bundle : config.botInteractionData.allMessageBundles) {
    for (auto& message : bundle.messages) {
      // An emoji is looked up by its id, anything else by its place in a list. The cast turns a
      // negative place into a huge one, which fails as well.
      bool there = message.type == EChatMsgType::EMOJI ? emojis.contains(message.index)
                                                       : size_t(message.index) < length(message.type);
      EXPECT_TRUE(there) << "kind " << int(message.type) << ", number " << message.index;
    }
  }
}

TEST(BuiltInConfiguration, EveryBankLevelHasItsPricesAndPrizes) {
  const GameConfig& config = Config();
  // 4 and 5, 9 and 10, 19 and 20 are neighbours, so a band that ends between them is tried from
  // both sides.
  for (int level : {1, 4, 5, 9, 10, 19, 20, 50, 100}) {
    SCOPED_TRACE(level);
    for (auto* gifts : {&config.gift, &config.emojiconfigpack})
      for (auto& gift : *gifts)
        EXPECT_EQ(
            BandsOf(
                *gift.costByLevel, level, [](auto& c) { return std::pair(c.level.min, c.level.max); }, -1),
            1);
    EXPECT_EQ(BandsOf(
                  config.iap.coinPacks, level, [](auto& p) { return std::pair(p.minLevel, p.maxLevel); }, -1),
              1);
    for (auto* wheel : {&config.spinWheelConfigNew.REWARDS, &config.spinWheelConfigNew.IAP_REWARDS})
      EXPECT_EQ(BandsOf(
                    *wheel, level, [](auto& r) { return std::pair(r.blevel.min, r.blevel.max); }, -1),
                1);
    // In these offers an upper end of 0 stands for no end, where the other tables use -1.
    for (auto& offer : *config.iapoffers.offerPacks)
      EXPECT_EQ(BandsOf(
                    offer.qty, level, [](auto& q) { return std::pair(q.level.min, q.level.max); }, 0),
                1);
  }
}

// The wheel has room for whole thousands alone.
TEST(BuiltInConfiguration, TheWheelBringsWhatItShows) {
  // 500 and 2000 pass, 1500 doesn't.
  for (auto& set : Config().spinWheelConfigNew.REWARDS)
    for (auto& prize : set.rvalues) EXPECT_TRUE(prize.coins < 1000 || prize.coins % 1000 == 0) << prize.coins;
}

TEST(BuiltInConfiguration, MenuPopupsHaveAnOrderAndKeepNobodyOut) {
  std::set<int> orders, kinds;
  for (auto& popup : *Config().newPopupOrder.popupOrder) {
    EXPECT_TRUE(orders.insert(popup.orderId).second) << popup.name;
    EXPECT_TRUE(kinds.insert(int(popup.priority)).second) << popup.name;
  }
  for (auto kind : {POPUPORDER::ForceUpdate, POPUPORDER::SoftUpdate, POPUPORDER::UnderMaintenance}) {
    const PopupData* notice = Config().newPopupOrder.GetPopupByEnum(kind);
    // The pointer is used next, so a missing popup has to end the test here.
    ASSERT_TRUE(notice);
    EXPECT_EQ(notice->active, 0) << notice->name;
  }
}

TEST(BuiltInConfiguration, GoalsOfOneTypeDifferInDifficulty) {
  // Goals may share a type or a difficulty but not both: (1, 1) and (1, 2) pass, a second (1, 1)
  // fails.
  std::set<std::pair<int, int>> kinds;
  for (auto& goal : FromJson<Economy>(ReadAsset("economy.json")).goals.kinds)
    EXPECT_TRUE(kinds.insert({goal.type, goal.difficulty}).second) << goal.name;
}

TEST(BuiltInConfiguration, SecretsFitTheCipher) {
  auto secrets = FromJson<SharedSecrets>(ReadAsset("secrets.json"));
  for (auto* list : {&secrets.keys, &secrets.ivs}) {
    EXPECT_GE(list->size(), 1u);
    EXPECT_LE(list->size(), 10u) << "the number must be one digit";
  }
  for (auto& key : secrets.keys) EXPECT_TRUE(key.size() == 16 || key.size() == 24 || key.size() == 32);
  for (auto& iv : secrets.ivs) EXPECT_EQ(iv.size(), 16u);
}
