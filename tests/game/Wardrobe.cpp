/*
 * Checks what a player can wear: which offer an item's card makes, whether every item has pictures
 * of its own, how looks arrive that the game doesn't contain, and whether a match shows what was
 * put on. The card test works on plain records. The others start a game, and two of them change
 * the server's side first, then wait until the game has caught up. Pictures are compared by the
 * names of their art.
 */
#include <gtest/gtest.h>

#include <set>

#include "account/LoginManager.h"
#include "app/ItemArt.h"
#include "base/Files.h"
#include "engine/draw/Art.h"
#include "engine/ui/Image.h"
#include "items/CardCell.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemEffect.h"
#include "items/ItemRecords.h"
#include "items/UIProChestPurchaseView.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"
#include "tests/driver/NewPlayer.h"

namespace {

using enum ItemOffer;

EquipmentItemData Dice(int level, int count, EuipmentItemStatus state = EuipmentItemStatus::UNLOCKED) {
  EquipmentItemData item;
  item.state = state;
  item.level = level;
  item.count = count;
  item.cardRequired = 5;
  // An upgrade is priced by the entry after the current level: four cards at level 0, eight at
  // level 1. The item's own figure of five differs on purpose, so that using it would show in the
  // cases.
  item.upgrades = {{.level = 0}, {.level = 1, .cardRequired = 4}, {.level = 2, .cardRequired = 8}};
  return item;
}

TEST(Wardrobe, ACardOffersTheOneThingThatIsNext) {
  constexpr auto kLocked = EuipmentItemStatus::LOCKED;
  auto priced = [](UpgradeCurrencyType currency) {
    EquipmentItemData item;
    item.currencyType = currency;
    item.amount = 3;
    return item;
  };
  // The lent dice have nine cards, enough for an upgrade, but their remaining time has to come
  // first. The hidden ones are locked and without cards.
  auto hidden = Dice(0, 0, kLocked), lent = Dice(0, 9), plain = EquipmentItemData{};
  lent.exp = 1000;
  plain.state = EuipmentItemStatus::FREE;
  // The cases sit on the borders: three cards are too few at level 0 and four suffice, seven are
  // too few at level 1, and at level 2 even 99 change nothing.
  const struct {
    EquipmentItemData item;
    bool isWorn;
    ItemOffer offer;
  } cases[] = {{hidden, false, Lobby},
               {Dice(0, 2, kLocked), false, Cards},
               {Dice(0, 3), true, Cards},
               {Dice(0, 4), true, Upgrade},
               {Dice(1, 7), false, Cards},
               {Dice(2, 99), false, Maxed},
               {lent, false, TimeLeft},
               {priced(UpgradeCurrencyType::GEMS), false, Price},
               {priced(UpgradeCurrencyType::VIDEO), false, Videos},
               {plain, false, Use},
               {plain, true, InUse}};
  for (auto& [item, isWorn, offer] : cases)
    EXPECT_EQ(CardCell::OfferOf(item, isWorn), offer)
        << "level " << item.level << ", " << item.count << " cards, state " << int(item.state);
}

struct Catalogue : testing::Test {
  Catalogue() { items.TakeGroups(); }
  Driver game{{.open = "Gallery"}};
  EquipmentData items = FromJson<EquipmentData>(*Files::Read(ASSETS "/config/items.json"));
};

TEST_F(Catalogue, EachItemHasALookOfItsOwn) {
  using enum EquipmentItemType;
  std::set<std::string> looks;
  // False when the picture is missing and also when it was met before. The set covers all kinds,
  // so a token can't share a picture with a theme either.
  auto isNew = [&](const std::string& art) { return ArtStore::Has(art) && looks.insert(art).second; };
  for (auto kind : {DICE, FRAME, TOKEN, THEME, AVATAR})
    for (auto& item : items.GetEquipmentData(kind)) {
      SCOPED_TRACE(Fill("kind {0}, id {1}", int(kind), item.id));
      EXPECT_TRUE(isNew(ItemArt(kind, item.id)));
      // The item's flag and the existence of an effect have to agree in both directions.
      EXPECT_EQ(!EffectOf(kind, item.id).empty(), item.isVfx == 1);
      // Six faces for dice, one gold frame, four colours of token, or five parts of a theme;
      // avatars add nothing here.
      std::vector<std::string> parts;  // that others see
      if (kind == DICE)
        for (int value = 1; value <= 6; ++value) parts.push_back(DiceArt(item.id, value));
      if (kind == FRAME) parts = {FrameArt(item.id, "gold")};
      if (kind == TOKEN)
        for (EColor color : {EColor::RED, EColor::GREEN, EColor::YELLOW, EColor::BLUE})
          parts.push_back(TokenArt(color, item.id));
      if (kind == THEME)
        for (auto part : {"board/frame", "board/cell", "board/safe", "back/night", "back/motif"})
          parts.push_back(ThemeArt(part, item.id));
      for (auto& part : parts) EXPECT_TRUE(isNew(part)) << part;
    }
  // The server may know more than this version of the game.
  for (auto kind : {DICE, FRAME, TOKEN, THEME, AVATAR}) EXPECT_TRUE(ArtStore::Has(ItemArt(kind, 1000)));
}

// The server knows a picture, dice and a board that this version of the game has never seen.
TEST(Wardrobe, WhatIsNewerThanTheGameBringsItsLook) {
  using enum EquipmentItemType;
  // The catalogue is changed in a copy, which leaves the real assets as they are.
  TestFolder far;
  std::string assets = far + "/assets";
  std::filesystem::create_directories(assets);
  std::filesystem::copy(ASSETS "/config", assets + "/config", std::filesystem::copy_options::recursive);
  auto items = FromJson<EquipmentData>(*Files::Read(assets + "/config/items.json"));
  items.AVATARS.items.push_back({.amount = 5, .title = "items.lion", .id = 50});
  items.DICES.items.push_back({.title = "items.lion", .id = 50, .state = EuipmentItemStatus::FREE});
  items.FRAMES.items.push_back({.title = "items.lion", .id = 50, .isVfx = 1});
  items.THEMES.items.push_back({.amount = 5, .title = "Volcano", .info = "Mind the lava", .id = 50});
  // The longer catalogue has to be in place before the server is made from this folder.
  Files::Write(assets + "/config/items.json", ToJson(items));
  // The effect holds a single image called flame, the name by which the test later finds it on the
  // screen.
  Files::Write(far + "/store/items/Frame_50/Prefab/Frame_50.prefab.xml",
               "<effect><template name='Frame_50/Prefab/Frame_50.prefab'>"
               "<object><image name='flame'/></object></template></effect>");
  // Tiny pictures suffice, one for each key that the game may ask the store for.
  for (auto kind : {AVATAR, DICE, FRAME, THEME})
    for (auto& key : StoredArt(kind, 50)) Files::Write(far + "/store/items/" + key, Texture(8, 8).ToPng());

  // Server and game share one driven loop, so both move only when the test lets time pass.
  Loop loop{Loop::Time::Driven};
  GameServer server(loop, {.data = far + "/data", .assets = assets, .firstLevel = 21});
  Driver game({.servers = GameServer::ServersFile(far + "/data"), .loop = &loop});
  NewPlayer(game);
  // Until the picture has arrived, the name is a different one; the change to the stored path
  // shows that it can be used.
  EXPECT_TRUE(game.Until([] { return ItemArt(AVATAR, 50) == "Avatars/Avatar_50.png"; }));
  EXPECT_TRUE(game.Until([] { return DiceArt(50, 6) == "Dice_50/Numbers/DiceNumber_6.png"; }));
  EXPECT_TRUE(game.Until([] { return ThemeArt("back/night", 50) == "Themes/Theme_50.png"; }));
  EXPECT_TRUE(game.Until([] { return !EffectOf(FRAME, 50).empty(); }));
  for (int frame : {50, 0}) {
    game.In([&] { ShowFrame(*game.Find("profileImage")->Get<Image>(), frame); });
    game.Play(0.1);
    EXPECT_EQ(game.Shows("flame"), frame == 50);
  }
  game.In([&] {
    // All three changes happen within one call, with no frame in between, so taking the effect off
    // must not also remove the one put on after it.
    for (int frame : {50, 0, 50}) ShowFrame(*game.Find("profileImage")->Get<Image>(), frame);
  });
  game.Play(0.1);
  EXPECT_TRUE(game.Shows("flame")) << "also when it was taken off and put on again at once";
  game.In([] { UIProChestPurchaseView::Open(THEME, 50); });
  EXPECT_EQ(game.Text("headerText") + ": " + game.Text("aboutText"), "Volcano: Mind the lava");
  game.In([] { EXPECT_TRUE(EquipmentDataRoot().GetEquipmentOnId(THEME, 50)) << "at the next start too"; });
}

TEST(Wardrobe, AgainstTheComputerThePlayerWearsWhatIsTheirs) {
  Driver game;
  // This is a copy of the account: it has to be saved, and the game has to fetch the profile,
  // before the new dice are known there.
  auto player = *game.Server().players.Find(NewPlayer(game));
  player.profile.equippedItem = {.diceId = 10, .tokensId = 1, .frameId = 3, .themeId = 2};
  game.Server().players.Save(player);
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  ASSERT_TRUE(game.Until([] { return ThePlayer().equippedItem.diceId == 10; }));
  game.In([] { MatchOrder{.type = EGameType::COMPUTER, .computer = EAIMode::EASY}.Begin(); });
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  game.In([] {
    auto& table = *BoardController::Instance();
    int self = TheBoard().SelfId;
    // The tokens' art carries the colour of the player's own seat, so the name is put together
    // from the board.
    std::string color = ArtNameOf(table.board.position.seats[size_t(self)].color);
    std::set<std::string> shown;
    for (auto& image : Of<Stage>().All<Image>(Look::All)) shown.insert(image->Art());
    // The ids worn above become names here: token 1 is the king, frame 3 the blaze and theme 2
    // candy. The explicit strings give the list a single element type.
    for (std::string art : {"tokens/king-" + color, std::string("people/frame-blaze"),
                            std::string("board/cell-candy"), std::string("back/night-candy"), DiceArt(10, 6)})
      EXPECT_TRUE(shown.contains(art)) << art;
  });
}

}  // namespace
