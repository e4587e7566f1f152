/*
 * Opens the game's screens and popups with a well-filled account and reports every layout flaw
 * that FlawsOf finds. The fixtures hold the driver, a look counter and the flaws already reported;
 * a test leads the game somewhere, calls Look or LookThrough with a name, and returns to a known
 * screen before the next one. Look repeats the check in several screen shapes, and LookThrough
 * also visits the tabs of what is open. Each test runs once per language from Asked, and the last
 * test checks the flaw finder itself on small made-up layouts.
 */
#include <gtest/gtest.h>

#include <set>

#include "account/LoginManager.h"
#include "app/AppNotices.h"
#include "app/ConfigLoader.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "chests/ChestPopupView.h"
#include "chests/ChestRequests.h"
#include "chests/ChestReveal.h"
#include "chests/ChestSlots.h"
#include "chests/StoreChests.h"
#include "city/CityMoments.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/business/IslandUiManager.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Painter.h"
#include "items/DiceStatsPopUp.h"
#include "items/EquipmentDataRoot.h"
#include "items/NewItem.h"
#include "items/UIProChestPurchaseView.h"
#include "match/LevelUpScreen.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "match/setup/RunningMatch.h"
#include "match/states/FtueScreenFlow.h"
#include "menu/Banner.h"
#include "menu/InsufficientPopups.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "server/Chests.h"
#include "server/City.h"
#include "server/Friends.h"
#include "server/Items.h"
#include "server/Leagues.h"
#include "server/Operator.h"
#include "social/FriendRecords.h"
#include "social/FriendRequests.h"
#include "social/GameChallengeNotification.h"
#include "social/PersonalChatUIScript.h"
#include "store/BoughtPopup.h"
#include "store/InGameStorePopup.h"
#include "store/PurchaseRecords.h"
#include "store/UIPurchasableChest.h"
#include "tests/driver/Flaws.h"
#include "tests/driver/Hand.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tutorial/FtueController.h"

namespace {

// Null when the variable isn't set, which is how callers tell the short run from the full one.
const char* Wish(const char* name) {
  return std::getenv(name);
}

// The usual run looks at the longest words and at the other direction, on the two most different screens.
std::vector<LanguageType> Asked() {
  const char* wish = Wish("LANGUAGES");
  if (!wish) return {LanguageType::DE, LanguageType::AR};
  // The wish and each name are wrapped in commas so that only whole names match: ",HI," is found
  // in ",DE,HI,". A blank after a comma would prevent the match, and a wish that matches nothing
  // leaves the list empty.
  std::vector<LanguageType> asked;
  for (LanguageType language : AllOf<LanguageType>())
    if (std::string(wish) == "all" ||
        ("," + std::string(wish) + ",").find("," + NameOf(language) + ",") != std::string::npos)
      asked.push_back(language);
  return asked;
}

// Sees every screen and popup with what a player who has got on finds there, and looks each over in all
// shapes of screens:
//
//   LANGUAGES=all build/test-game --gtest_filter='*Screens*'
//   LANGUAGES=HI PICTURES=/tmp/pictures build/test-game --gtest_filter='*Screens*'
class SeesScreens : public testing::TestWithParam<LanguageType> {
 protected:
  explicit SeesScreens(Start start = {}) : game(std::move(start)) {}
  struct Shape {
    const char* name;
    Vec2 size;
  };
  // The order matters: a run without LANGUAGES uses only the first two, the slimmest and the
  // broadest. Their heights are about 2.17 and 1.33 times their widths, with the other two in
  // between.
  static constexpr Shape kShapes[] = {
      {"narrow", {1080, 2340}}, {"tablet", {1536, 2048}}, {"small", {800, 1280}}, {"phone", {1080, 1920}}};

  // Bounds the tabs LookThrough visits, so a long row of them doesn't multiply the looks.
  static constexpr size_t kMostPages = 5;

  // Checks what is on the screen now in each shape of this run. The counter goes up once per call,
  // not per shape, so pictures of one moment carry the same number in all shape folders.
  void Look(const std::string& name) {
    ++looks;
    game.In([] {
      for (auto& banner : Banner::Queue().Children())
        banner->DestroyNow();  // they lie over it for a moment only
    });
    // The last one stays, so that all have their turn at opening the next screen.
    size_t count = Wish("LANGUAGES") ? std::size(kShapes) : 2;
    // The counter shifts the start. With two shapes, look 1 goes tablet, narrow and look 2 goes
    // narrow, tablet, so the next screen opens once in the one and once in the other.
    for (size_t i = 0; i < count; ++i) Look(name, kShapes[(i + size_t(looks)) % count]);
  }
  void Look(const std::string& name, const Shape& shape) {
    game.In([&] {
      Of<Stage>().SetDevice(shape.size);
      // Only "narrow" is more than twice as high as wide, 2340 against 2160. The others set both
      // margins back to 0, or those of the shape before would stay.
      bool hasNotch = shape.size.y > 2 * shape.size.x;
      Of<Stage>().SetHidden(hasNotch ? 90 : 0, hasNotch ? 60 : 0);
    });
    // The new size needs a moment of play to reach the layout before anything is judged.
    game.Play(0.1);
    // The first look of a test in German becomes, for example, DE/narrow/001-Home.png below the
    // wished folder. The number keeps looks with the same name apart.
    if (const char* folder = Wish("PICTURES"))
      game.Shot(fmt::format("{}/{}/{}/{:03}-{}.png", folder, NameOf(GetParam()), shape.name, looks, name),
                360);
    // A flaw with the same text is reported once per test, under the screen and shape where it was
    // first seen. The set belongs to the fixture, which is made anew for each test.
    for (auto& flaw : FlawsOf(game))
      if (found.insert(flaw).second)
        ADD_FAILURE() << NameOf(GetParam()) << ", " << shape.name << ", " << name << ": " << flaw;
  }
  // The pages of what is open, too.
  void LookThrough(const std::string& name, double settle = 0.8) {
    // The time to settle depends on what was opened: popups get by with the default, while whole
    // screens are given up to 1.5.
    game.Play(settle);
    Look(name);
    // The list is made once, before the first tab is chosen. Choosing one can remove or hide
    // others, so each is checked again before use.
    for (auto& tab : Tabs()) {
      if (!tab || !tab->IsActive()) continue;
      // Copied before the click, because the tab may be gone afterwards and the name is still
      // needed for the look.
      std::string page = tab->Name();
      game.In([&] {
        // A toggle is switched on directly; a tab without one is a plain button and gets a click.
        if (auto toggle = tab->Get<Toggle>())
          toggle->SetOn(true);
        else
          tab->Get<Button>()->Click();
      });
      game.Play(0.8);
      Look(name + "-" + page);
    }
  }
  std::vector<Ref<SceneObject>> Tabs() {
    return game.In([] {
      std::vector<Ref<SceneObject>> tabs;
      auto add = [&](SceneObject& object) {
        // Leaves out what can't be tapped at the moment, for instance tabs of a screen that lies
        // beneath a popup.
        if (Of<Painter>().PlaceToTap(object) && tabs.size() < kMostPages) tabs.push_back(&object);
      };
      // Toggles without a group are plain switches and no tabs. The one that is on shows the page
      // already looked at, so it is left out.
      for (auto& toggle : Of<Stage>().All<Toggle>())
        if (toggle->group && !toggle->IsOn()) add(toggle->Object());
      // Buttons carry no mark of being a tab, so the name of their parent decides. A new row of
      // tabs has to use one of these two names to be visited.
      for (auto& button : Of<Stage>().All<Button>()) {
        auto& row = button->Object().Parent()->Name();
        if (row == "tabs" || row == "tabButtons") add(button->Object());
      }
      return tabs;
    });
  }
  // Takes away all popups and waits for them to leave, so that they don't show in the next look.
  void Close() {
    game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
    game.Play(0.4);
  }

  Driver game;
  std::set<std::string> found;
  int looks = 0;
};

// Starts every test at the main menu with a rich account, the language under test and no popup
// open.
class Screens : public SeesScreens {
 protected:
  // Grow needs the id from NewPlayer, and the language is changed only once the data is there. The
  // loop at the end wants four checks in a row without a popup, one unit of time apart; a popup at
  // the third check is closed and the count starts again from 0.
  void SetUp() override {
    game.In([&] { LocalizationManager::Instance(); });
    id = NewPlayer(game);
    Grow();
    game.In([&] { LocalizationManager::Instance()->SetLanguage(GetParam()); });
    // What opens by itself has its own turn.
    for (int quiet = 0; quiet < 4; game.Play(1))
      quiet = game.In([] { return ScreenFlow::Instance()->IsPopActive(); }) ? Close(), 0 : quiet + 1;
  }
  // Hands out a copy: changes to it reach the server only through Save or a call that takes the
  // account.
  PlayerAccount Account(const std::string& of) { return *game.Server().players.Find(of); }
  std::string Somebody(const char* name, const char* picture) {
    auto account = game.Server().players.Create(name);
    account.profile.pImg = picture;
    game.Server().players.Save(account);
    return account.id;
  }
  // A name as long as they come, many matches, friends, chests, cards, a bank and a ship.
  void Grow() {
    // Everything is written on the server's side first. The running game knows nothing of it until
    // the requests further down fetch it.
    auto& server = game.Server();
    auto own = Account(id);
    own.name = "Maximiliana";
    auto& profile = own.profile;
    profile.pImg = "11";
    profile.level = 27;
    profile.totalMatches = 1255;
    profile.won2p = 421;
    profile.won4p = 213;
    profile.bestWinStreak = 18;
    server.players.Save(own);
    server.players.Book(own, {.coins = 1234567, .gems = 2345, .bricks = 185'000, .stars = 7200}, "test");
    // These four and the player ask each other, which makes them friends. The two in the next loop
    // only ask, so they remain open requests and both lists have something to show.
    for (auto [name, picture] :
         {std::pair("Bartholomew", "3"), {"Yuki", "5"}, {"Diego Fernandez", "7"}, {"يوسف", "4"}}) {
      // The last of the four stays in friendId, and the chat and the invitations are later with
      // that one.
      friendId = Somebody(name, picture);
      ::Friends(server, Account(friendId)).Ask(id);
      ::Friends(server, Account(id)).Ask(friendId);
    }
    for (auto [name, picture] : {std::pair("Wilhelmina", "14"), {"Lena", "15"}})
      ::Friends(server, Account(Somebody(name, picture))).Ask(id);
    LobbiesModelData lobby;
    lobby.lobbyId = 1;
    lobby.betCoins = 500;
    // Read again, since the account was booked on and befriended after the first copy was made.
    own = Account(id);
    for (int i = 0; i < 3; ++i) ::Chests(server, own).Win(lobby, 0);
    ::Items(server, own).GiveCards(EquipmentItemType::DICE, 1, 12, 100);
    ::City city(server, own);
    city.kept.hasBank = city.kept.hasShip = true;
    city.kept.business = 3;
    city.kept.levels = {2, 1};
    city.kept.balance = 300;
    // One raid meets a bare city and the other a shielded one, so the log holds both kinds.
    for (bool hasShield : {false, true}) {
      UserRaidLog raid;
      raid.raidTime = server.Now();
      raid._userId = raid.userProfile._id = "somebody";
      raid.userProfile.name = "Captain Wilhelmina";
      city.kept.shields = hasShield;
      city.LetRaid(raid, 500);
    }
    // Comes after the levels, the balance and both raids, so that what the game fetches below
    // includes them all.
    city.Save();
    ::Leagues(server, own).Count(1250);
    std::string answer;
    // Works on the data folder as an operator would from outside; the answer isn't looked at.
    for (auto order : {"treasure", "store-offer"}) Operator(game.Data(), ASSETS).Do({order}, answer);
    // The game logged in before the account grew, so each part is asked for again. The answers
    // arrive during the play time at the end of Grow.
    game.In([] {
      LoginManager::Instance()->GetUserProfile();
      RaidRequests::Instance()->GetRaidLog();
      RaidRequests::Instance()->GetLastRaidSummary();
      for (ListType list : {ListType::GameFriend, ListType::Request}) FriendRequests::Instance()->Fetch(list);
      ChestRequests::Instance()->FetchSlotData();
      ChestRequests::Instance()->GetTreasureIAPData();
      ChestRequests::Instance()->GetStoreChestsConfig({});
      MapAPIController::Instance()->FetchPlayersCity();
      MapAPIController::Instance()->FetchAllSpecialBusinessData();
      auto& moments = OfPlayer<CityMoments>();
      moments.Revealed();
      moments.Introduced();
      moments.Cleared();
    });
    // The words also serve as the message id, so the two messages need different texts.
    for (auto words : {"Hi! Good match yesterday", "Again tonight? I have got a new dice and want to try it"})
      server.live.Push(id, ESocketCallType::PersonalChat,
                       InGameChatResponse{.sender = friendId, .msg = words, .id = words});
    game.Play(2);
  }

  std::string id, friendId;
};

// Begins at level 0 and has no SetUp, so a test finds the game as on its very first start and has
// to make a player itself if it needs one.
class FirstScreens : public SeesScreens {
 protected:
  FirstScreens() : SeesScreens({.firstLevel = 0}) {}
};

// Shared by the invitation popup of the menu and the one shown during a match. The sender's id has
// to be that of an account the server knows, here friendId.
RequestResponceData Invitation(const std::string& from) {
  RequestResponceData invitation;
  invitation.name = "Bartholomew";
  invitation.pImg = "3";
  invitation._userId = from;
  invitation.lobbyId = 1;
  invitation.privateCode = "AB12CD";
  invitation.inviteId = "1";
  return invitation;
}

TEST_P(Screens, PopupsAtHome) {
  // Those that don't know by themselves what to show.
  std::map<EPopup, std::function<void()>> ways{
      {EPopup::INSUFFICIENT,
       [] { InsufficientPopup::Show(InsufficientCurrencyType::Coins, popuplistForInsufficient::lobby); }},
      {EPopup::INSUFFICIENT_CURRENCY_POPUP,
       [] { InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins); }},
      {EPopup::GAMEINVITE, [&] { GameChallengeNotification::Ask(Invitation(friendId)); }},
      {EPopup::LUDOSCENEGAMEINVITE, [&] { GameSceneInvite::Ask(Invitation(friendId)); }},
      {EPopup::PERSONALCHAT, [&] { PersonalChatUIScript::Open(friendId); }},
      {EPopup::ITEM, [] { UIProChestPurchaseView::Open(EquipmentItemType::DICE, 1); }},
      {EPopup::NEW_ITEM,
       [] {
         // The popup must be open first, because Greet is called on the NewItem inside it.
         auto popup = ScreenFlow::Instance()->ShowPopup(EPopup::NEW_ITEM);
         popup->GetBelow<NewItem>()->Greet(
             EquipmentItemType::DICE,
             *OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(EquipmentItemType::DICE, 3));
       }},
      {EPopup::DICESTATS,
       [] {
         DiceStatsPopUp::Show(*OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(EquipmentItemType::DICE, 3));
       }},
      {EPopup::CHEST, [] { ChestPopupView::Open(OfPlayer<ChestSlots>().Latest()->_id); }},
      {EPopup::CHEST_REVEAL, [] { ChestReveal{.won = {.coins = 12500, .gems = 25}}.Show(); }},
      {EPopup::LEVEL_UP,
       [] {
         // The new level and its reward are handed over before the popup opens and shows them.
         LevelUpScreen::Take(28, {.type = 0, .value = 500}, true);
         ScreenFlow::Instance()->ShowPopup(EPopup::LEVEL_UP);
       }},
      {EPopup::PREVIOUSGAMEINFO,
       [] {
         auto& players = OfPlayer<RunningMatch>().roomTableId.data.players;
         // The size is read before the entry is added, so from an empty list winIndex runs 0, 1,
         // 2, 3.
         for (auto who : {"Captain Ada", "Wilhelmina", "Maximiliana", "Captain Bob"})
           players.push_back({.name = who, .status = EPlayerState::WON, .winIndex = int(players.size())});
         // Makes the second entry the local player, who is the one with bricks and energies won.
         players[1]._userId = ThePlayer().UserId();
         players[1].wonBricks = 12;
         players[1].wonEnergies = 2;
         ScreenFlow::Instance()->ShowPopup(EPopup::PREVIOUSGAMEINFO);
       }},
      {EPopup::PREVIOUSRAIDPOPUP,
       [] {
         // Set directly in the player's data, in place of the summary that Grow has fetched, so
         // the popup shows a won raid.
         CRaidData raid{.isRaidWin = true, .raidCoins = 1630};
         raid.userProfile.name = "Captain Ada";
         OfPlayer<::Raids>().lastRaid.data = raid;
         ScreenFlow::Instance()->ShowPopup(EPopup::PREVIOUSRAIDPOPUP);
       }},
      {EPopup::INGAME_IAP, [] { InGameStorePopup::Show(GACHA::CurrencyType::GEMS, 9000); }},
      {EPopup::IAPSUCCESS, [] { BoughtPopup::Show({.coins = 125000, .gems = 500, .noAds = 1}); }},
      {EPopup::STORE_CHEST,
       [] { UIPurchasableChestInfoPopup::Show(OfPlayer<StoreChests>().storeChestsConfig.data.back()); }},
  };
  // Makes a way to open one start-up notice: the configured order is cut down to that kind,
  // switched on, and handed to the popup manager.
  auto notice = [](POPUPORDER kind) {
    return [kind] {
      auto& order = *ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder;
      // The full order is copied here and put back at the end. Otherwise the second notice would
      // search a list from which the first had erased its entry.
      auto all = order;
      std::erase_if(order, [&](auto& entry) { return entry.priority != kind; });
      for (auto& entry : order) {
        entry.active = 1;
        // An update notice needs a version above the running one, while the news gets a very low
        // one, so neither hangs on the exact version of the build.
        if (entry.updateInfo) entry.updateInfo->version = kind == POPUPORDER::WhatsNew ? "0.1" : "99.0";
      }
      Of<AppNotices>().PopupAfterUpdate = true;
      PopupOrderManager::Instance()->AddPopupsToList();
      order = all;
    };
  };
  ways[EPopup::FORCE_UPDATE] = notice(POPUPORDER::ForceUpdate);
  ways[EPopup::SOFT_UPDATE] = notice(POPUPORDER::SoftUpdate);
  ways[EPopup::WHATS_NEW] = notice(POPUPORDER::WhatsNew);
  Look("Home");
  // Takes every value of the enum, so a new popup is visited without being listed. One that needs
  // data before it can open belongs in ways as well.
  for (EPopup popup : AllOf<EPopup>()) {
    SCOPED_TRACE(NameOf(popup));
    // Without a template named after it there is nothing to open.
    if (game.In([&] { return Of<Templates>().NameWith("id", NameOf(popup)).empty(); })) continue;
    game.In([&] {
      auto way = ways.find(popup);
      if (way == ways.end())
        ScreenFlow::Instance()->ShowPopup(popup);
      else
        way->second();
    });
    game.Play(0.5);
    // A popup that declines to open in this state is passed over and is not a failure. It then
    // goes unseen, so a popup missing from the pictures is best looked for here.
    if (!game.In([&] { return bool(ScreenFlow::Instance()->Find(popup)); })) continue;
    LookThrough(NameOf(popup));
    Close();
  }
}

// Visits each menu screen the flow has and goes back to the main menu in between, so that all open
// from the same place.
TEST_P(Screens, Menu) {
  auto flow = [] { return ScreenFlow::Instance(); };
  // These aren't opened in this loop; the main menu is already looked at as "Home" among the
  // popups.
  constexpr EMenuScreens kElsewhere[] = {EMenuScreens::MAINMENU, EMenuScreens::RESUME_GAME_LOADING,
                                         EMenuScreens::AUTOLOGOUT};
  for (EMenuScreens screen : AllOf<EMenuScreens>()) {
    if (std::ranges::find(kElsewhere, screen) != std::end(kElsewhere)) continue;
    if (!game.In([&] { return flow()->HasScreen(screen); })) continue;
    SCOPED_TRACE(NameOf(screen));
    game.In([&] { flow()->ShowScreen(screen); });
    LookThrough(NameOf(screen), 1.5);
    Close();
    game.In([&] { flow()->ShowScreen(EMenuScreens::MAINMENU); });
    game.Play(0.6);
  }
}

TEST_P(Screens, BehindTheMenusButtons) {
  using enum EMenuScreens;
  // The taps of one entry follow each other: "removeBtn" is pressed after "BtnEdit" on the same
  // screen. The ranking stands here twice because each of its two buttons is pressed from a
  // freshly opened screen.
  const struct {
    EMenuScreens from;
    std::vector<std::string> taps;
  } ways[] = {{FRIENDS, {"BtnEdit", "removeBtn"}}, {RANKING, {"infoBtn"}},
              {RANKING, {"rewardsBtn"}},           {EDITPROFILE, {"btnCountry"}},
              {PASS_N_PLAY, {"btnBoard"}},         {DAILYGOALS, {"resetGoalBtn"}},
              {SPIN_WHEEL, {"btnFreeSpin"}}};
  // Home means both the main menu on top and no popup over it, since a popup leaves the current
  // screen unchanged.
  auto isHome = [] {
    auto flow = ScreenFlow::Instance();
    return flow->CurrentActiveScreen() == "MainMenuScreen" && !flow->IsPopActive();
  };
  for (auto& [from, taps] : ways) {
    game.In([&] { ScreenFlow::Instance()->ShowScreen(from); });
    for (auto& name : taps) {
      SCOPED_TRACE(name);
      game.Tap(name);
      // The wheel gets 9 instead of 1, so that it has come to rest before the look.
      game.Play(from == SPIN_WHEEL ? 9 : 1);
      Look(name);
    }
    // Each press goes back one step, through popups and screens alike. The limit of 5 keeps the
    // loop from running on if a step doesn't lead home.
    for (int presses = 0; presses < 5 && !game.In(isHome); ++presses) {
      game.Back();
      game.Play(0.7);
    }
  }
}

TEST_P(Screens, Match) {
  game.In([] { MatchOrder::From("online,4")->Begin(); });
  game.Play(1);
  // Looked at early, while the seats are still being filled and before gameStarted.
  Look("Searching");
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  game.Play(2);
  auto flow = [] { return ScreenFlow::Instance(); };
  Look("Board");
  // Left out of the loop: the board has just been looked at, the online result is reached by
  // playing to the end, and the rest don't belong to a running online match.
  constexpr EGameScreens kLater[] = {
      EGameScreens::GAME,          EGameScreens::RESULT,           EGameScreens::FTUE_RESULT,
      EGameScreens::ONLINE_RESULT, EGameScreens::ONLINE_SEARCHING, EGameScreens::PRIVATE_SEARCHING};
  for (EGameScreens screen : AllOf<EGameScreens>()) {
    if (std::ranges::find(kLater, screen) != std::end(kLater)) continue;
    if (!game.In([&] { return flow()->HasScreen(screen); })) continue;
    SCOPED_TRACE(NameOf(screen));
    game.In([&] {
      // Screens about a single player need to know which one, so both choices point to index 1.
      TheMatch().gameProfileIndex = 1;
      BoardController::Instance()->giftReceiverPlayer = 1;
      flow()->ShowScreen(screen);
    });
    LookThrough(NameOf(screen), 0.5);
    Close();
    game.In([&] { flow()->ShowScreen(EGameScreens::GAME); });
    game.Play(0.4);
  }
  // Plays the match on to its real end, so the result screen shows what came of it and not an
  // empty table.
  ASSERT_TRUE(
      PlayUntil(game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; }));
  game.Play(4);
  Look("Result");
}

TEST_P(Screens, City) {
  game.In([] { MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::None); });
  // The scene is there before its screen is, so both are awaited.
  ASSERT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("MapUIScreen"); }));
  game.Play(6);
  Look("Map");
  // Goes through the numbers 1 to 19 and skips those for which there is no screen. Pictures and
  // traces therefore carry the number, such as "map3".
  for (int screen = 1; screen < 20; ++screen) {
    if (!game.In([&] { return ScreenFlow::Instance()->HasScreen(MapScreens(screen)); })) continue;
    SCOPED_TRACE(screen);
    game.In([&] { ScreenFlow::Instance()->ShowScreen(screen); });
    LookThrough("map" + std::to_string(screen), 1.5);
    Close();
    game.In([&] { ScreenFlow::Instance()->ShowScreen(MapScreens::MainMapScreen); });
    game.Play(0.6);
  }
  game.In([] { MapDownloadController::Instance()->LoadBusinessScene(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("BtnBusiness"); }));
  game.Play(4);
  Look("Business");
  // Opened one after the other from the business menu, which has just been looked at as
  // "Business". The bank and the levels they show come from Grow.
  for (auto screen : {EBusinessScreens::Business, EBusinessScreens::Congratulation,
                      EBusinessScreens::BankUpgradeScreen, EBusinessScreens::AllBusinessCompleted}) {
    game.In([&] { ScreenFlow::Instance()->ShowScreen(screen); });
    LookThrough("business" + std::to_string(int(screen)), 1.5);
    Close();
    game.In([&] { ScreenFlow::Instance()->ShowScreen(EBusinessScreens::Menu); });
    game.Play(0.6);
  }
}

// A match against the computer ends on a result screen of its own, which the online match never
// reaches.
TEST_P(Screens, MatchesOnThisDevice) {
  game.In([] { MatchOrder::From("computer,4")->Begin(); });
  ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
  ASSERT_TRUE(
      PlayUntil(game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OfflineResultScreen"; }));
  game.Play(4);
  Look("Result");
}

TEST_P(Screens, FriendsRooms) {
  game.Tap("btnPrivate");
  game.Play(1);
  game.Tap("createRooBtn");
  ASSERT_TRUE(game.Until([&] { return game.Shows("PlayWithFriendInviteNShareScreen"); }));
  game.Play(2);
  Look("Room");
  // The friends that can be invited here are the four made in Grow.
  game.Tap("BtnAddFriend");
  game.Play(1);
  Look("Invite");
}

TEST_P(Screens, Raids) {
  game.In([] { MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::None); });
  ASSERT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("MapUIScreen"); }));
  game.In([] { RaidRequests::Instance()->RaidNow(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("fireButton"); }));
  game.Play(3);
  Look("Raid");
  // Opened before the shot, while the raid is still undecided. The raids logged by Grow give it
  // somebody to take revenge on.
  game.Tap("Btn_Revenge");
  game.Play(1);
  Look("Revenge");
  // The fire button can be tapped again only when the revenge popup is gone.
  game.Back();
  game.Tap("fireButton");
  ASSERT_TRUE(game.Until([&] { return game.Shows("raidedCoinsLabel"); }));
  game.Play(1);
  Look("RaidResult");
}

TEST_P(Screens, Reveal) {
  game.In([] { ChestRequests::Instance()->FetchSlotData(); });
  // The tap goes to the second child of the slot found first; the slots were filled by the three
  // chests won in Grow.
  game.Tap(*game.Find("ChestInSlot")->Child(1));
  game.Play(1);
  game.Tap("OpenNow");
  ASSERT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
  // The number of cards depends on the chest, so the loop runs until the claim button appears,
  // with 20 as the limit.
  for (int card = 0; card < 20 && !game.Shows("claimBtn"); ++card) {
    game.Tap(game.Shows("okBtn") ? "okBtn" : "touch");
    game.Play(1);
    // Only the first four cards are looked at; the remaining ones are just tapped away.
    if (card < 4) Look("Card");
  }
  Look("All");
}

TEST_P(FirstScreens, UpToTheFirstBricks) {
  game.Until([&] { return game.Shows("confirmBtn"); });
  game.Play(1);
  Look("Language");
  game.Tap("confirmBtn");
  // Confirming settles on a language, so the one under test is set after it. The language screen
  // itself is therefore seen in the one the game starts with.
  game.In([&] { LocalizationManager::Instance()->SetLanguage(GetParam()); });
  // The three pages of the story share one button, so the same name is tapped each time.
  for (int page = 0; page < 3; ++page) {
    game.Play(1.5);
    Look("Story");
    game.Tap("checkPoin1Btn");
  }
  ASSERT_TRUE(game.Until([&] { return game.Shows("ShowLudoRulesBtn"); }));
  game.Play(1.5);
  Look("Question");
  // Calls back during the match with a name for each step, and every one gets a look.
  PlayFirstMatch(game, [&](auto next) { Look(next); });
  Look("Bricks");
  game.Tap("collectRewardBtn");
  game.Play(5);
  Look("Home");
}

TEST_P(FirstScreens, OfThePracticeMatch) {
  NewPlayer(game);
  game.In([&] { LocalizationManager::Instance()->SetLanguage(GetParam()); });
  game.In([] { FtueController::Begin(); });
  // Null while the practice match has no screen flow yet or waits for nothing, and the loop below
  // takes that as a sign to keep waiting.
  auto target = [] { return FtueScreenFlow::Instance() ? FtueScreenFlow::Instance()->Target() : nullptr; };
  // Each round waits for something to tap or for the result. The limit of 20 ends the loop if
  // neither the result nor progress comes.
  for (int taps = 0; !game.Shows("FtueResultScreen") && taps < 20; ++taps) {
    game.Until([&] { return game.Shows("FtueResultScreen") || target(); });
    game.Play(1.5);
    Look("Step");
    // Asked again after the look, because the target may have changed or vanished during the time
    // played.
    if (auto next = game.In(target)) game.Tap(*next);
  }
  game.Play(5);
  Look("Result");
}

// Lays out one text per case beside a fixed one and checks that FlawsOf names the expected flaw.
// The first case has none, and the others each change one thing about it: the place, the words
// with their room, or what lies over it.
TEST(Flaws, AreSeen) {
  struct Case {
    const char *flaw, *text;
    Vec2 at, size;
    Vec2 cover;  // of a picture that lies over it
  };
  for (auto& [flaw, text, at, size, cover] : {Case{"", "Well done", {0, 0}, {400, 80}, {}},
                                              {"overlaps", "Well done", {0, 300}, {400, 80}, {}},
                                              {"shrank", "A very long word of thanks", {0, 0}, {276, 53}, {}},
                                              {"edge", "Well done", {500, 0}, {400, 80}, {}},
                                              {"covered", "Well done", {0, 0}, {400, 80}, {60, 60}}}) {
    // A new game for each case, so that no text of the case before is still on the stage.
    Driver game({.open = "Night"});
    game.In([&] {
      auto write = [](const char* words, Vec2 place, Vec2 room) {
        auto object = SceneObject::Make(Of<Stage>().Scene(), "text");
        object->SetPlace({.position = place, .size = room});
        object->Add<Text>().Set(words);
      };
      write("Already there", {0, 300}, {400, 80});
      write(text, at, size);
      auto above = SceneObject::Make(Of<Stage>().Scene(), "picture");
      above->SetPlace({.position = at, .size = cover});
      // Without a Shade the object draws nothing, so the cases without a cover have nothing lying
      // over their text.
      if (cover.x > 0) above->Add<Shade>();
    });
    game.Play(0.1);
    auto flaws = FlawsOf(game);
    // An empty name stands for no flaw at all: for "" the list must be empty, for any other name
    // it must not be.
    EXPECT_EQ(flaws.empty(), !*flaw) << flaw;
    if (!flaws.empty()) {
      EXPECT_NE(flaws[0].find(flaw), std::string::npos) << flaws[0];
    }
  }
}

// The language becomes the end of the test's name, as in In/Screens.Menu/DE, so a filter can pick
// one. GoogleTest accepts only letters, digits and underscores there, and each name just once.
INSTANTIATE_TEST_SUITE_P(In, Screens, testing::ValuesIn(Asked()),
                         [](auto& info) { return NameOf(info.param); });
INSTANTIATE_TEST_SUITE_P(In, FirstScreens, testing::ValuesIn(Asked()),
                         [](auto& info) { return NameOf(info.param); });

}  // namespace
