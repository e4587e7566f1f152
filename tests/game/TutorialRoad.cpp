/*
 * Leads a new player through all tutorials, once for each kind of mishap. Every round lets the
 * game rest for five seconds, asks PointedAt for the thing to tap and, if there is none, lets GoOn
 * do what a free player would. The first tap on a target at a given level goes through
 * TapInMishap, later ones are plain. The server's account tells how far the player has got, so
 * progress has to survive restarts, lost answers and broken lines. The road ends when the game
 * offers the sign-in.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "app/Scenes.h"
#include "app/eFTUEState.h"
#include "base/Files.h"
#include "base/Text.h"
#include "city/MapAPIController.h"
#include "engine/input/Input.h"
#include "engine/ui/Painter.h"
#include "net/CSocketHandler.h"
#include "server/City.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/Hand.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tutorial/Guide.h"

namespace {

// TapInMishap turns these into deeds: a second tap on the same spot, a restart, a late answer
// followed by a restart, a logout, or a broken connection.
enum class Mishap { None, TapsTwice, GameCloses, AnswerIsLost, LogsOut, LineBreaks };

// Somebody new, and what happens to them at every step, once.
struct Newcomer {
  const char *name, *language;
  Mishap mishap;
  bool knowsLudo = false;  // and spends all energy: what the hand asks for is free
};

// From the very first start to the end of the tutorials, by tapping only what the game points at.
class TutorialRoad : public testing::TestWithParam<Newcomer>, protected FarServer {
 protected:
  // The base class is complete by now, so Open can already use its phone.
  TutorialRoad() : FarServer(/*loginRewards=*/true, /*firstLevel=*/0) { Open(); }

  void Open() {
    // The old game has to be gone before the new one starts on the same phone; assigning alone
    // would build the new one while the old still runs.
    game.reset();
    game = std::make_unique<Driver>(phone);
  }
  PlayerAccount Account() {
    // An id that the server doesn't know gives an empty account, so Level can be asked at any
    // time.
    return server.players.Find(game->In([] { return ThePlayer().UserId(); })).value_or(PlayerAccount{});
  }
  eFTUEState Level() { return eFTUEState(Account().profile.ftueLevel); }
  void Spend(int64_t Balances::*currency, int64_t has) {
    PlayerAccount player = Account();
    Balances spent;
    // Books the whole holding as a loss: with 300 coins the change is -300 and nothing remains.
    // Which currency it is comes from the member pointer.
    spent.*currency = -has;
    EXPECT_TRUE(server.players.Book(player, spent, "test"));
  }

  // Null when the player is free.
  Ref<SceneObject> PointedAt() {
    // The guide's own target comes first, then whatever lies under the hand, and only then the
    // buttons known by name.
    if (auto target = game->In([] { return Guide::Instance() ? Guide::Instance()->Target() : nullptr; }))
      return target;
    auto all = game->Tappable();
    // All before the first match has one way on.
    if (auto target = UnderHand(*game, all)) return target;
    const char* answer = GetParam().knowsLudo ? "DontShowLudobtn" : "ShowLudoRulesBtn";
    // The names are the outer loop, so an earlier name wins over a later one wherever the two
    // stand on the screen.
    for (const char* name : {"confirmBtn", "checkPoin1Btn", answer, "btnNext", "collectRewardBtn"})
      for (auto& one : all)
        if (one->Name() == name) return one;
    return nullptr;
  }

  // What somebody does whom no hand leads.
  void GoOn() {
    // One call does one thing, and the first case that fits wins. Rewards and questions come
    // before the match and the ways home.
    for (const char* name : {"btnRetry", "btnLater", "claimBtn", "btnCollect"})
      if (game->Shows(name)) return game->Tap(name);
    if (game->Shows("ResumeGameScreen(Clone)"))
      game->Tap("btnYes");
    else if (game->Shows("ChestReveal(Clone)"))
      game->Tap("ChestReveal(Clone)/panel/touch");
    else if (game->In([] { return IsIn(EScene::Ludo); }))
      PlayTheMatch();
    else if (game->In([] { return bool(ScreenFlow::Instance()->GetLastPopup()); }) ||
             game->Shows("BuildScreen") || game->Shows("BankPopup"))
      game->Back();
    else if (game->Shows("BtnMainMenu"))
      game->Tap("BtnMainMenu");
    else if (Level() == eFTUEState::BuildFirstBuildingComplete)
      ComeRaider();  // the police drives off the first one
    else if (game->Shows("btn_Home"))
      game->Tap("btn_Home");
    else if (Level() == eFTUEState::allFTUECompleted)
      game->Tap("btnBrassmoor");  // and at the next visit home the sign-in is offered
  }
  void PlayTheMatch() {
    auto isOver = [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; };
    ASSERT_TRUE(PlayUntil(*game, isOver));
    game->Play(8);
    LeaveResult(*game);
  }
  // To somebody who has spent all coins meanwhile.
  void ComeRaider() {
    // The coins go first, so the raid finds none. The account is read again below because Spend
    // has worked on a copy of its own.
    Spend(&Balances::coins, Account().profile.coins);
    PlayerAccount player = Account();
    City city(server, player, City::Visitor::Raider);
    UserRaidLog raid;
    raid.raidTime = server.Now();
    raid._userId = raid.userProfile._id = "somebody";
    city.LetRaid(raid, 100);
    // The raid was written on the server only; these two requests let the running game learn of
    // it.
    game->In([] {
      MapAPIController::Instance()->FetchAllSpecialBusinessData();
      LoginManager::Instance()->GetUserProfile();
    });
  }

  void TapInMishap(SceneObject& target) {
    Mishap mishap = GetParam().mishap;
    if (mishap == Mishap::AnswerIsLost) middleman.harm = Middleman::Harm::Late;
    // The spot is noted before the tap, since the target may be gone when the second tap follows.
    auto place = game->In([&] { return Of<Painter>().PlaceToTap(target); });
    game->Tap(target);
    if (mishap == Mishap::TapsTwice) TapAt(*place);
    // Two seconds for the request to go out while answers are held up; then the harm ends, so the
    // restarted game can reach the server.
    if (mishap == Mishap::AnswerIsLost) game->Play(2);
    middleman.harm = Middleman::Harm::None;
    if (mishap == Mishap::GameCloses || mishap == Mishap::AnswerIsLost) Open();
    if (mishap == Mishap::LogsOut) LogOut();
    if (mishap == Mishap::LineBreaks) BreakLine();
  }
  // Whatever lies there by now.
  void TapAt(Vec2 place) {
    game->In([&] {
      Of<Input>().Press(0, place);
      Of<Input>().Release(0, place);
    });
  }
  void LogOut() {
    // While the game is still on the splash scene the logout is skipped.
    if (game->In([] { return IsIn(EScene::Splash); })) return;
    game->In([] {
      LoginManager::Instance()->LogoutClicked();
      LoginScreen::Open();
    });
    PlayAsGuest(*game);
  }
  void BreakLine() {
    game->In([] {
      auto socket = CSocketHandler::Instance()->socketObj;
      // This leaves only the lambda: without a socket the requests below still fail.
      if (!socket) return;
      socket->Disconnect();
      // The handler is called by hand, with a reason, as if the line had broken by itself.
      socket->onDisconnect("the line broke");
    });
    middleman.harm = Middleman::Harm::Unheard;
    // For eight seconds requests go unheard and the health check answers 503, the HTTP code for an
    // unavailable service. Both are put right again before the next step.
    middleman.health = {503, "", {}, {}};
    game->Play(8);
    middleman.harm = Middleman::Harm::None;
    middleman.health.reset();
  }

  std::unique_ptr<Driver> game;
};

TEST_P(TutorialRoad, LeadsToItsEnd) {
  // Pairs of level and target that have had their mishap. Without them a game that restarts after
  // every tap might never get past the same button.
  std::set<std::pair<eFTUEState, std::string>> seen;
  game->Tap(GetParam().language);
  // The helpers' assertions only leave the helpers, so a failure has to be asked for here. At five
  // seconds a round, 120 rounds are ten minutes or more of play.
  for (int steps = 0; !game->Shows("FTUELoginWithFbPopUp(Clone)") && !HasFailure(); ++steps) {
    ASSERT_LT(steps, 120);
    game->Play(5);
    auto target = PointedAt();
    if (!target)
      GoOn();
    else if (seen.emplace(Level(), target->Name()).second)
      TapInMishap(*target);
    else
      game->Tap(*target);
    // Without energy the player can only get on if what the hand asks for is free.
    if (GetParam().knowsLudo && Level() == eFTUEState::BuildBankState && Account().profile.energies > 0)
      Spend(&Balances::energies, Account().profile.energies);
  }
  EXPECT_EQ(Level(), eFTUEState::allFTUECompleted);
  if (GetParam().mishap != Mishap::None) return;
  std::set<std::string> told;  // to the analytics, which count how many get how far
  for (auto& line : Split(*Files::Read(phone.data + "/analytics.jsonl"), '\n')) {
    // A line that can't be parsed gives an empty event and is passed over, like one that has
    // nothing to do with the tutorial. Any other event may occur just once.
    auto event = Json::Parse(line).value_or(Json())["parameters"]["ftue_events"].Text();
    EXPECT_TRUE(event.empty() || told.insert(event).second) << event;
  }
  EXPECT_TRUE(told.contains("ftue_first_game_complete") && told.contains("ftue_raid_success"));
}

// Only the first player has no mishap, so the analytics are checked for that run alone. The names
// become part of the test names and must be plain letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(Of, TutorialRoad,
                         testing::Values(Newcomer{"WhoeverKnowsLudo", "English", Mishap::None, true},
                                         Newcomer{"WhoeverTapsTwice", "English", Mishap::TapsTwice},
                                         Newcomer{"WhoeverClosesTheGame", "English", Mishap::GameCloses},
                                         Newcomer{"WhoeverHearsNoAnswer", "عربي", Mishap::AnswerIsLost},
                                         Newcomer{"WhoeverLogsOut", "English", Mishap::LogsOut},
                                         Newcomer{"WhoeverLosesTheLine", "عربي", Mishap::LineBreaks}),
                         [](auto& one) { return one.param.name; });

}  // namespace
