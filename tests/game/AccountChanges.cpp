/*
 * Takes simulated phones through logouts, sign-ins, deletions and refused sessions, and checks
 * that neither data nor notices of one account reach the next. A Driver runs one game: In runs
 * code inside it, Tap presses a button or picks a person, Play lets time pass and Until waits for
 * a condition. Drivers given the same servers and loop meet on one server, which is how somebody
 * else's phone comes in. Where an answer has to be late, lost or slow, FarServer's middleman is
 * set to spoil it.
 */
#include <gtest/gtest.h>

#include "account/AccountDeleteHandler.h"
#include "account/AccountNotices.h"
#include "account/AthenticationFailerHandler.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/eFTUEState.h"
#include "city/raid/Raids.h"
#include "match/setup/MatchOrder.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/NetworkConstant.h"
#include "net/PlayerProfile.h"
#include "rewards/FreeEnergy.h"
#include "rewards/Goals.h"
#include "social/FriendLists.h"
#include "social/Invitations.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

// What happens to a player's things, and to notices about the account, when somebody leaves or comes.
namespace {

// Opens the service's page from inside the game and picks the person on it. It doesn't wait for
// the server's answer, so callers go on with Play or Until.
void SignIn(Driver& game, ELoginType provider, const char* person) {
  game.In([&] { SocialSignIn::With(provider)->Login(); });
  game.Tap(person);
}

// Somebody else's phone, on which that person has an account of their own.
struct Owner : Driver {
  // The id is read after five seconds, when the sign-in has replaced or extended the guest it
  // began with. Other drivers borrow this one's server and loop, so an Owner must be declared
  // before them and outlive them.
  Owner(ELoginType provider, const char* person) {
    NewPlayer(*this);
    SignIn(*this, provider, person);
    Play(5);
    id = In([] { return ThePlayer().UserId(); });
  }
  std::string id;
};

TEST(AccountChanges, LeaveNothingForTheNextPerson) {
  using enum ELoginType;
  struct {
    const char* how;
    ELoginType provider;
  } cases[] = {
      {"a logout", GOOGLE}, {"another account instead", GOOGLE}, {"an account without asking", APPLE}};
  for (auto& [how, provider] : cases) {
    SCOPED_TRACE(how);
    Owner owner(provider, "Diego");
    Driver game({.servers = owner.ServersFile(), .loop = &owner.TheLoop()});
    std::string before = NewPlayer(game);
    game.Play(5);
    game.In([] {
      // Each of these differs from what a fresh player has, so whatever is carried over shows up
      // in the checks below. The raid coins, for one, have to go from 7 back to -1.
      OfPlayer<Raids>().userRaidData.data.raidCoins = 7;
      OfPlayer<Goals>().activateGoalPanel = true;
      OfPlayer<Invitations>().referNEReferalListData.data.emplace_back();
      OfPlayer<FreeEnergy>().actionToDO = "gotocity";
      Of<Purse>().Hold("reward", {.coins = 100});
      OfPlayer<FriendLists>().GameFriendsList.emplace_back();
    });
    // Compares pointers, not texts. That works because how refers to the array's own element.
    if (how == cases[0].how)
      game.In([] {
        LoginManager::Instance()->GetUserProfile();  // which is answered too late
        LoginManager::Instance()->LogoutClicked();
      });
    if (how == cases[0].how) {
      game.Play(1);
      EXPECT_FALSE(game.In([] { return ThePlayer().IsKnown(); }));
      // Between the two accounts nobody is known, and no money of the last player may be on show.
      EXPECT_EQ(game.In([] { return ThePlayer().coins; }), 0);
      game.In([] { LoginScreen::Open(); });
    }
    // The owner has used this sign-in before, so it leads to the owner's account instead of being
    // linked to the one here.
    SignIn(game, provider, "Diego");
    // Only this case brings up a question; after a logout, and with Apple, the sign-in goes
    // straight through.
    if (how == cases[1].how) game.Tap("Btn_Continue");
    EXPECT_TRUE(game.Until([&] { return ThePlayer().UserId() == owner.id; }));
    game.Play(5);
    game.In([&] {
      EXPECT_EQ(OfPlayer<Raids>().userRaidData.data.raidCoins, -1);
      EXPECT_FALSE(OfPlayer<Goals>().activateGoalPanel);
      EXPECT_TRUE(OfPlayer<Invitations>().referNEReferalListData.data.empty());
      EXPECT_EQ(OfPlayer<FreeEnergy>().actionToDO, "");
      // Compared with the server's record of the owner, so the 100 coins held for the last player
      // would stand out if they were still added.
      EXPECT_EQ(ThePlayer().coins, owner.Server().players.Find(owner.id)->profile.coins);
      EXPECT_TRUE(OfPlayer<FriendLists>().GameFriendsList.empty());
      EXPECT_EQ(ThePlayer().Name.Get(), "Diego Ramos");
    });
  }
}

// Whose profile is still here while the new one's is on its way.
TEST(AccountChanges, MoveNobodyOnInTheTutorials) {
  using enum eFTUEState;
  FarServer far;
  auto setLevel = [&](const std::string& id, eFTUEState level) {
    // A copy, so the change counts only once Save has written it back. The game doesn't learn of
    // it until it asks for the profile again.
    auto player = *far.server.players.Find(id);
    player.profile.ftueLevel = int(level);
    far.server.players.Save(player);
  };
  std::string newcomer;
  {
    // A second phone on the same server gives the person an account beforehand. Its block ends it
    // before the phone under test starts.
    TestFolder other;
    Driver game({.data = other, .servers = far.phone.servers, .loop = &far.loop});
    NewPlayer(game);
    SignIn(game, ELoginType::APPLE, "Diego");
    game.Play(5);
    newcomer = game.In([] { return ThePlayer().UserId(); });
  }
  setLevel(newcomer, BuildBankState);
  Driver game(far.phone);
  setLevel(NewPlayer(game), SecondLudoFtue);
  // Fetches the level just set, so that the game really holds the old player's place in the
  // tutorials.
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(5);
  far.middleman.only = NetworkConstant::getUser;
  // Only the profile is held back, not the sign-in. For a while the game knows the new player
  // while it still has the old one's level, and writing that level now would move the newcomer on.
  far.middleman.harm = Middleman::Harm::Late;
  SignIn(game, ELoginType::APPLE, "Diego");
  game.Play(4);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return ThePlayer().UserId() == newcomer; }));
  game.Play(1);
  EXPECT_EQ(far.server.players.Find(newcomer)->profile.ftueLevel, int(BuildBankState));
}

TEST(AccountChanges, CountOnlyOnceThePlayerHasAnswered) {
  for (const char* question : {"AccountLinked_PopUp(Clone)", "SwitchLoginPopUp(Clone)"}) {
    SCOPED_TRACE(question);
    // Somebody without an account gets the question about linking, and the owner's person the one
    // about switching. The name picked below decides which of them appears.
    bool isLinked = std::string(question).starts_with("AccountLinked");
    Owner owner(ELoginType::FACEBOOK, "Diego");
    Installation phone;
    std::string player;
    {
      Driver game({.data = phone.data, .servers = owner.ServersFile(), .loop = &owner.TheLoop()});
      player = NewPlayer(game);
      SignIn(game, ELoginType::GOOGLE, "Amira");
      game.Play(5);
      SignIn(game, ELoginType::FACEBOOK, isLinked ? "Yuki" : "Diego");
      // The block closes the game with the question still open, so the next start finds a sign-in
      // nobody has agreed to.
      EXPECT_TRUE(game.Until([&] { return game.Shows(question); }));
    }
    Driver again({.data = phone.data, .servers = owner.ServersFile(), .loop = &owner.TheLoop()});
    EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && ThePlayer().UserId() == player; }));
    // The Google sign-in was complete before the question, so it's what has to be left; Facebook
    // mustn't have been saved yet.
    EXPECT_EQ(again.In([] { return ELoginType(ThePlayer().LoginType); }), ELoginType::GOOGLE);
  }
}

TEST(AccountChanges, CanBeDeclinedWithoutAConnection) {
  // The first leads to the question about linking, the second to the one about switching, as the
  // owner has that account.
  for (const char* person : {"Yuki", "Diego"}) {
    SCOPED_TRACE(person);
    Owner owner(ELoginType::FACEBOOK, "Diego");
    Driver game({.servers = owner.ServersFile(), .loop = &owner.TheLoop()});
    NewPlayer(game);
    SignIn(game, ELoginType::GOOGLE, "Amira");
    game.Play(5);
    SignIn(game, ELoginType::FACEBOOK, person);
    game.Until([&] { return game.Shows("Btn_Continue"); });
    owner.StopServer();
    // Going on only once the game has noticed the loss makes the tap below a tap without a
    // connection.
    game.Until([] { return !InternetReachability::Instance()->IsReachable(); });
    // Agreeing can't succeed now, and it mustn't lock the question either: Back still has to close
    // it and leave the old sign-in.
    game.Tap("Btn_Continue");
    game.Back();
    EXPECT_TRUE(game.Until([&] { return !game.Shows("Btn_Continue"); }));
    EXPECT_EQ(game.In([] { return ELoginType(ThePlayer().LoginType); }), ELoginType::GOOGLE);
  }
}

TEST(AccountChanges, KeepTheSignInsPresentUntilItWasSeen) {
  Driver game;
  std::string player = NewPlayer(game);
  for (auto provider : {ELoginType::FACEBOOK, ELoginType::GOOGLE}) {
    game.In([&] { SocialSignIn::With(provider)->Login(); });
    game.Tap("Amira");
    game.Play(5);
  }
  game.Tap("Btn_Continue");  // both lead to the same account now
  game.Tap("Btn_Ok");
  game.Play(5);
  // After the present has been confirmed, the money on the screen has to be what the server has
  // for the player.
  EXPECT_EQ(MoneyShown(game), MoneyAt(game.Server(), player));
}

TEST(AccountChanges, LeaveAMatchOnThisDeviceAloneEvenIfTheLoginFails) {
  Driver game;
  NewPlayer(game);
  // A match on one device needs no server, so neither the notice nor the failed login below is a
  // reason to end it.
  game.Tap("btnPNP");
  game.Tap("btnPlay");
  EXPECT_TRUE(game.Until([&] { return game.Shows("LudoScreen"); }));
  game.Play(6);
  game.In([] { LoginManager::Instance()->MultiLoginCheckResponse(""); });
  game.StopServer();
  game.In([] { LoginManager::Instance()->LoginClicked(); });
  game.Play(10);
  // The login has to fall back to an offline one without leaving the match's scene.
  EXPECT_TRUE(game.In([] { return IsIn(EScene::Ludo) && OfPlayer<PlayerSession>().isOfflineLogin; }));
}

// The account's deletion was asked for.
void BeginDeletion(Driver& game) {
  game.In([] { AccountDeleteHandler::Instance()->Chek_AccountStatus(ACCOUNT_STATE::REQUESTED, true); });
  // Callers rely on the deletion notice being up from here on, since it is what holds other
  // notices back.
  EXPECT_TRUE(game.In([] { return AccountDeleteHandler::Instance()->AccountDeletionProgressShow(); }));
}

TEST(AccountChanges, AreToldAgainAfterALogoutOverADeletionNotice) {
  Driver game;
  NewPlayer(game);
  game.Play(5);
  BeginDeletion(game);
  game.In([] { LoginManager::Instance()->MultiLoginCheckResponse(""); });
  EXPECT_FALSE(game.In([] { return Of<AccountNotices>().disconnectedPopupActive; }))
      << "one notice at a time";
  game.In([] {
    // The account goes while its deletion notice is still open. If that notice went on counting as
    // open, the one about the other device would be held back for the next player too.
    LoginManager::Instance()->ForgetAccount();
    LoginScreen::Open();
  });
  PlayAsGuest(game);
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().IsKnown(); }));
  game.In([] { LoginManager::Instance()->MultiLoginCheckResponse(""); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("DisconnectedPopUp(Clone)"); }));
}

TEST(AccountChanges, AreAskedAboutInTheSceneThatThePlayerGoesTo) {
  Driver game;
  NewPlayer(game);
  game.Tap("btnBrassmoor");
  // Arrives while the scene is changing. Shown in the scene being left, it would vanish together
  // with it.
  game.In([] { LoginManager::Instance()->MultiLoginCheckResponse(""); });
  EXPECT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("DisconnectedPopUp(Clone)"); }));
}

TEST(AccountChanges, LeaveTheWayInOpenToWhoIsAtTheLoginAlready) {
  Driver game;
  NewPlayer(game);
  game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); });
  game.In([] {
    // Both happen in one call, so the notice finds the login screen already open.
    LoginScreen::Open();
    LoginManager::Instance()->MultiLoginCheckResponse("");
  });
  // Declining gives the account up, which normally leads to the login. Being there already, the
  // player must still be able to get in as a guest.
  game.Tap("Btn_Cancel");
  PlayAsGuest(game);
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().IsKnown(); }));
}

TEST(AccountChanges, ShowThatTheyAreUnderWayUntilTheyAreThroughOrFail) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(3);
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SETTING); });
  // Two seconds for this one call, so the look after one second falls in the middle of it.
  far.middleman.delay = 2;
  far.middleman.only = NetworkConstant::loginvalidate;
  auto spins = [&](const std::string& button) {
    // A button without a spinner counts as one that doesn't spin.
    auto spinner = game.Find(button + "/spinner");
    return spinner && spinner->IsActive();
  };
  using enum Middleman::Harm;
  // The spinner has to stop after an error, after a call that never got through, and after a
  // success. The success comes last because it changes the account.
  for (auto harm : {Fails, Unheard, None}) {
    far.middleman.harm = harm;
    game.Tap("BtnLoginFB");
    game.Tap("Diego");
    game.Play(1);
    EXPECT_TRUE(spins("BtnLoginFB"));
    EXPECT_FALSE(spins("BtnGoogleLogin"));
    EXPECT_TRUE(game.Until([&] { return !spins("BtnLoginFB"); }));
  }
}

TEST(AccountChanges, InterruptNoMatchWhenTheAnswerToASignInComesLate) {
  FarServer far;
  {
    TestFolder other;
    // Gives the person an account, so the sign-in on the other phone would have a question to ask.
    Driver owner({.data = other, .servers = far.phone.servers, .loop = &far.loop});
    NewPlayer(owner);
    SignIn(owner, ELoginType::FACEBOOK, "Diego");
    owner.Play(5);
  }
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(3);
  far.middleman.delay = 2;
  SignIn(game, ELoginType::FACEBOOK, "Diego");
  game.Tap("btnPNP");
  game.Tap("btnPlay");
  // The answer takes two seconds and the player is in a match by then. Ten seconds leave it ample
  // time to arrive and, wrongly, to open a popup.
  game.Play(10);
  EXPECT_TRUE(game.In([] { return IsIn(EScene::Ludo) && !ScreenFlow::Instance()->IsPopActive(); }));
}

TEST(AccountChanges, AreToldToWhoeverIsJustLeavingHome) {
  Driver game;
  NewPlayer(game);
  game.Tap("btnBrassmoor");
  // Called while the way to the map is under way; the second look, five seconds later, makes sure
  // the arriving scene doesn't sweep the notice away.
  game.In([] { AthenticationFailerHandler::Instance()->OnAutoLogout(); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("AutoLogOutScreenNew"); }));
  game.Play(5);
  EXPECT_TRUE(game.Shows("AutoLogOutScreenNew"));
}

TEST(AccountChanges, AnAccountCanBeKeptAfterItsSessionWasRefused) {
  Driver game;
  std::string player = NewPlayer(game);
  game.Play(5);
  game.In([&] { RestAPI::Call(NetworkConstant::ACCOUNT_DELETE_REQUEST, "DELETE", {}, {}); });
  game.Play(1);
  BeginDeletion(game);
  auto token = game.In([] { return CBestHttpNetworkManager::Instance()->m_AuthToken; });
  // Ending the session on the server goes unnoticed while the connection stands. Stopping and
  // starting the server makes the game connect again with a token that is now refused.
  game.Server().sessions.End(game.Server().sessions.FindByToken(token)->id);
  game.StopServer();
  game.Play(1);
  game.StartServer();
  EXPECT_TRUE(game.Until([] { return OfPlayer<AccountDeletion>().AccountDeletedFromAuthFailer; }));
  // Revoking has to reach the server although the session it was begun in is gone.
  game.Tap("Btn_Revoke");
  EXPECT_TRUE(
      game.Until([&] { return game.Server().players.Find(player)->state == ACCOUNT_STATE::REVOKED; }));
  game.Tap("Btn_Ok");
  game.Play(3);
  EXPECT_FALSE(game.In([] { return ScreenFlow::Instance()->IsPopActive(); }));
}

TEST(AccountChanges, WhoLogsOutWhileASeatIsAskedForLeavesNothingOfItBehind) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); });
  // From here on the request for a seat gets no answer, so it's still open when the player logs
  // out.
  far.middleman.isMute = true;
  // Captures nothing, so the same order can be made again for the guest.
  auto ask = [] { MatchOrder{.type = EGameType::ONLINE}.Begin(); };
  game.In([&] {
    ask();
    AccountDeleteHandler::Instance()->LogoutClicked();
  });
  game.Play(10);
  EXPECT_TRUE(game.Shows("LoginScreen"));
  far.middleman.isMute = false;
  PlayAsGuest(game);
  game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected() && ThePlayer().IsKnown(); });
  game.In(ask);
  // An order still marked as waiting from before the logout would keep this one from starting.
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Ludo); }));
}

}  // namespace
