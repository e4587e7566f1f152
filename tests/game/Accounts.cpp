/*
 * Follows players through first starts, sign-ins, linking, logouts and lost servers, and checks
 * that they end up in the account that is theirs. An Installation keeps a phone's data while
 * Drivers come and go, so a block that ends a Driver and another one on the same data make a
 * restart. Drivers sharing one server and loop are several devices at once. A FarServer adds a
 * middleman that can refuse, delay, lose or double calls, or report the server as unhealthy while
 * it runs on. Game state is read through In or inside Until's condition, both of which run within
 * that Driver's game.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/DeepLinkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

TEST(Accounts, AGuestPlaysAtOnceAndComesBackAsTheSamePlayer) {
  // Declared outside the block so that its data outlives the first game.
  Installation phone;
  std::string first;
  {
    Driver game({.data = phone.data});
    first = NewPlayer(game);
    // The server's ids have 24 characters; a test further down uses that length to tell a real id
    // from none.
    EXPECT_EQ(first.size(), 24u);
    game.In([] {
      EXPECT_GT(ThePlayer().coins, 0);
      EXPECT_TRUE(ThePlayer().Name.Get().starts_with("Guest"));
    });
    EXPECT_TRUE(game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
  }
  Driver again({.data = phone.data});
  EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && ThePlayer().UserId() == first; }));
}

TEST(Accounts, ALostServerHoldsNobody) {
  Driver game;
  NewPlayer(game);
  game.StopServer();
  EXPECT_TRUE(game.Until([] { return !InternetReachability::Instance()->IsReachable(); }));
  // The popup is opened twice because there are two ways out of it: the menu button, which needs
  // no server, and a retry, which does.
  auto show = [] { ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET); };
  game.In(show);
  game.Tap("btnMenu");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetPopup(Clone)"); }));
  game.In(show);
  game.Tap("btnRetry");
  game.Play(2);
  // A retry that fails has to leave the popup standing, so the player can try again.
  EXPECT_TRUE(game.Shows("NoInternetPopup(Clone)"));
  game.StartServer();
  EXPECT_TRUE(game.Until([] { return InternetReachability::Instance()->IsReachable(); }));
  game.Tap("btnRetry");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("NoInternetPopup(Clone)"); }));
}

TEST(Accounts, WithoutTheServerThePlayerGoesOnAndComesBackOnline) {
  Installation phone;
  std::string first;
  {
    Driver game({.data = phone.data});
    first = NewPlayer(game);
  }
  Driver game({.data = phone.data, .server = false});
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  game.In([&] {
    // With no server to ask, both the id and the money can only come from what the phone saved
    // last time.
    EXPECT_EQ(ThePlayer().UserId(), first);
    EXPECT_GT(ThePlayer().coins, 0);
    EXPECT_TRUE(OfPlayer<PlayerSession>().isOfflineLogin);
  });
  game.StartServer();
  // Nobody taps anything here; the game has to repeat its login by itself once the server answers.
  EXPECT_TRUE(game.Until([] {
    return !OfPlayer<PlayerSession>().isOfflineLogin && CBestHttpNetworkManager::Instance()->IsConnected();
  }));
}

TEST(Accounts, WhoComesBackOnlineOnASlowLineStaysWhereTheyAreByThen) {
  FarServer far;
  { NewPlayer(*std::make_unique<Driver>(far.phone)); }
  // The server runs on, but its health check fails, so the game starts as if it were away.
  far.middleman.health = HttpServer::Reply{503, "", "text/plain", {}};
  Driver game(far.phone);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  far.middleman.health.reset();
  // A slow line stretches the login long enough for the player to open another screen in the
  // middle of it.
  far.middleman.delay = 1;
  game.Until([] { return LoginManager::Instance()->IsLoggingIn(); });
  game.Tap("btnComputer");
  EXPECT_TRUE(game.Until([] { return InternetReachability::Instance()->IsOnline(); }));
  game.Play(1);
  // Finishing the login mustn't throw the player back to the main menu.
  EXPECT_TRUE(game.Shows("VsComputerScreen"));
}

TEST(Accounts, WhoeverStartsForTheFirstTimeWithoutTheServerComesOnlineLater) {
  Driver game({.server = false});
  game.Tap("confirmBtn");
  // Taps through the tutorial, however many pages it has. HasFailure ends the loop after a failed
  // expectation, which could otherwise go round for ever.
  while (!game.Shows("MainMenuScreen") && !HasFailure()) {
    if (game.Shows("checkPoin1Btn")) game.Tap("checkPoin1Btn");
    game.Play(1);
  }
  game.StartServer();
  std::string player = WhoIsAtHome(game);
  EXPECT_TRUE(game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
  game.Play(3);
  // Whatever was earned or given before there was an account has to agree with the server after
  // the first login.
  EXPECT_EQ(MoneyShown(game), MoneyAt(game.Server(), player));
}

TEST(Accounts, AGuestLinksAnAccountAndAnotherDevicePlaysOnWithIt) {
  Driver game;
  std::string guest = NewPlayer(game);
  game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  game.Tap("Amira");
  // The type of login can change before the rest is through, so this also waits for a known player
  // and for the sign-in to finish.
  EXPECT_TRUE(game.Until([] {
    return ThePlayer().LoginType == ELoginType::FACEBOOK && ThePlayer().IsKnown() &&
           !SocialSignIn::With(ELoginType::FACEBOOK)->IsWorking();
  }));
  game.Play(3);
  EXPECT_EQ(game.In([] { return ThePlayer().UserId(); }), guest) << "the guest's account has got a sign-in";

  // A second device with data of its own. It begins with another guest, whom the sign-in below
  // then replaces.
  Driver other({.servers = game.ServersFile(), .loop = &game.TheLoop()});
  NewPlayer(other);
  other.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  other.Tap("Amira");
  other.Tap("Btn_Continue");  // the account belongs to somebody: play with it
  EXPECT_TRUE(other.Until([&] { return ThePlayer().UserId() == guest; }));
  // Only one of the two can play.
  game.Tap("Btn_Continue");
  // The first device has just taken the account back, so the second is told and gives it up, which
  // leads it to the login.
  other.Tap("Btn_Cancel");
  EXPECT_TRUE(other.Until([&] { return other.Shows("LoginScreen"); }));
  EXPECT_TRUE(game.Until(
      [&] { return ThePlayer().UserId() == guest && CBestHttpNetworkManager::Instance()->IsConnected(); }));
  // Time enough for the notice to come up once more if the two devices kept putting each other
  // out.
  game.Play(5);
  EXPECT_FALSE(game.Shows("DisconnectedPopUp(Clone)"));
}

// Signs in with Google, be it the player's first way in or one beside another, and the server never hears of
// it. Answers the player's id.
std::string SignInUnheard(FarServer& far, bool isFirst) {
  Driver game(far.phone);
  std::string player = NewPlayer(game);
  auto signIn = [&](ELoginType provider) {
    game.In([&] { SocialSignIn::With(provider)->Login(); });
    game.Tap("Amira");
  };
  // For the second way in, an account with Facebook has to exist first, and its reward is
  // confirmed so that no popup is in the way.
  if (!isFirst) {
    signIn(ELoginType::FACEBOOK);
    game.Tap("Btn_Ok");
  }
  // Only the login call is lost; everything else still reaches the server, so the game isn't
  // simply offline.
  far.middleman.only = NetworkConstant::loginGuest;
  far.middleman.harm = Middleman::Harm::Unheard;
  signIn(ELoginType::GOOGLE);
  if (!isFirst) game.Tap("Btn_Continue");
  // An offline login shows that the game has given up on the lost call. Clearing the harm any
  // earlier could let a repeated call through.
  game.Until([] { return OfPlayer<PlayerSession>().isOfflineLogin; });
  far.middleman.harm = Middleman::Harm::None;
  return player;
}

TEST(Accounts, ASignInThatNeverArrivedIsLinkedAtTheNextStart) {
  for (bool isFirst : {true, false}) {
    SCOPED_TRACE(isFirst);
    FarServer far;
    std::string player = SignInUnheard(far, isFirst);
    // The first game ended with SignInUnheard, and this start has only the phone's data to know of
    // the sign-in.
    Driver again(far.phone);
    EXPECT_EQ(WhoIsAtHome(again), player);
    // An empty answer would mean that no Google sign-in is bound to the player.
    EXPECT_NE(far.server.players.BoundTo(*far.server.players.Find(player), Account::google), "");
  }
}

TEST(Accounts, ASignInThatNeverArrivedAndIsUsedElsewhereByThenTakesNobodyOutOfTheirAccount) {
  for (bool isFirst : {true, false}) {
    SCOPED_TRACE(isFirst);
    FarServer far;
    std::string player = SignInUnheard(far, isFirst);
    {
      TestFolder data;
      Driver tablet({.data = data, .servers = far.phone.servers, .loop = &far.loop});
      // The same person signs in on a tablet before the phone has delivered its link. The server
      // knows nothing of that link, so a new account is made for them.
      for (auto button : {"confirmBtn", "signInBtn", "BtnGoogleLogins", "Amira"}) tablet.Tap(button);
      EXPECT_NE(WhoIsAtHome(tablet), player);
    }
    Driver again(far.phone);
    EXPECT_EQ(WhoIsAtHome(again), player);
    // The pending sign-in has to be dropped, and what remains is what the player had before it:
    // nothing for a guest, Facebook for the other.
    EXPECT_EQ(again.In([] { return ELoginType(ThePlayer().LoginType); }),
              isFirst ? ELoginType::GUEST : ELoginType::FACEBOOK);
  }
}

TEST(Accounts, WhoeverTheirServiceWantsToSeeAgainSignsInOnItsPageOrComesAnotherWay) {
  for (std::string way : {"BtnFB", "BtnGoogleLogins", "BtnGuest"}) {
    Installation phone;
    std::string player;
    {
      Driver game({.data = phone.data});
      player = NewPlayer(game);
      game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
      game.Tap("Amira");
      game.Play(5);
      // Puts an id in place that the service no longer accepts, right before the game closes, so
      // the next start has to ask the player again.
      game.In([] { ThePlayer().FacebookID = "expired"; });
    }
    Driver game({.data = phone.data});
    if (way == "BtnGuest") {
      PlayAsGuest(game);
    } else {
      game.Tap(way);
      game.Tap("Amira");
    }
    // All three ways lead to the same account, including the guest's, since it was a guest's
    // before it was linked.
    EXPECT_EQ(WhoIsAtHome(game), player);
    // Only signing in on the service's own page renews it; by the other ways Facebook has to count
    // as signed out.
    EXPECT_EQ(game.In([] { return SocialSignIn::With(ELoginType::FACEBOOK)->isLoggedIn.Get(); }),
              way == "BtnFB");
  }
}

TEST(Accounts, WhoeverPlaysAlreadySignsInAtTheFirstStartOfAnotherPhone) {
  Driver game;
  std::string player = NewPlayer(game);
  game.In([] { SocialSignIn::With(ELoginType::GOOGLE)->Login(); });
  game.Tap("Amira");
  EXPECT_TRUE(game.Until([] { return ThePlayer().LoginType == ELoginType::GOOGLE; }));
  game.Play(3);
  // Changes a copy of the record and saves it. Name, country and picture now differ from what the
  // phone or the service would supply, so an overwrite by either can be seen.
  auto account = *game.Server().players.Find(player);
  account.name = "Queen of Dice";
  account.profile.country = "FR";
  account.profile.pImg = "5";
  account.profile.image = 5;
  game.Server().players.Save(account);

  Installation phone;
  // The second round starts on the same data without a tap, because a later start could overwrite
  // the profile just as well as the first.
  for (bool isFirstStart : {true, false}) {
    Driver other({.data = phone.data, .servers = game.ServersFile(), .loop = &game.TheLoop()});
    // Set before the login, so the phone has a country to offer when the account arrives with its
    // own.
    other.In([] { Of<Device>().Protected().Set(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), "AT"); });
    if (isFirstStart) {
      other.Tap("confirmBtn");
      other.Tap("signInBtn");
      other.Tap("BtnGoogleLogins");
      other.Tap("Amira");
    }
    EXPECT_EQ(WhoIsAtHome(other), player);
    other.Play(3);
    // Fetched anew, as the other phone may have written to it since.
    account = *game.Server().players.Find(player);
    EXPECT_EQ(account.profile.country, "FR") << "the phone's isn't the player's";
    EXPECT_EQ(account.name, "Queen of Dice") << "nor is the sign-in's name";
    EXPECT_EQ(other.In([] { return ThePlayer().Name.Get(); }), "Queen of Dice");
    EXPECT_EQ(other.In([] { return ThePlayer().ProfileImageData(); }), "5");
  }
}

TEST(Accounts, ASecondSignInIsLinkedToTheFirst) {
  Driver game;
  std::string player = NewPlayer(game);
  int64_t gems = game.In([] { return ThePlayer().gems; });
  game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  game.Tap("Amira");
  game.Tap("Btn_Ok");  // the reward for it
  // Linking the first sign-in brings 25 gems, counted from what the guest had before.
  EXPECT_TRUE(game.Until([&] { return ThePlayer().gems == gems + 25; }));
  game.In([] { SocialSignIn::With(ELoginType::GOOGLE)->Login(); });
  game.Tap("Amira");
  game.Tap("Btn_Continue");
  // Checks the id as well, since a sign-in that switched accounts could also end with both
  // services.
  auto hasBoth = [&] {
    return ThePlayer().LoginType == ELoginType::FACEBOOK_AND_GOOGLE && ThePlayer().UserId() == player;
  };
  EXPECT_TRUE(game.Until(hasBoth));
  game.Play(3);
  // Takes Facebook away on the device and leaves Google, so the player stays in the account.
  game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->BindAccountLogout(); });
  EXPECT_EQ(game.In([] { return ELoginType(ThePlayer().LoginType); }), ELoginType::GOOGLE);
  game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  game.Tap("Amira");
  // Btn_Continue isn't tapped this time: the server still has the binding, and a question would
  // keep the condition from coming true.
  EXPECT_TRUE(game.Until(hasBoth)) << "it is this account's already, so nobody asks";
}

TEST(Accounts, AfterALogoutAnybodyCanPlayHereAndTheGuestComesBack) {
  Driver game;
  std::string guest = NewPlayer(game);
  game.Play(5);
  std::string name = game.In([] { return ThePlayer().Name.Get(); });
  EXPECT_THAT(name, testing::MatchesRegex("Guest[0-9]+"));
  auto logOut = [&] {
    // LogoutClicked also answers whether the logout was accepted, and the login screen is opened
    // only after that.
    game.In([] { EXPECT_TRUE(LoginManager::Instance()->LogoutClicked()); });
    game.In([] { LoginScreen::Open(); });
  };
  logOut();
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), 0);
  game.Back();
  EXPECT_TRUE(game.Shows("LoginScreen")) << "nothing lies behind it";
  game.Tap("BtnGoogleLogins");
  game.Tap("Amira");
  // Without an account the id is shorter than this, and it also differs from the guest's. The
  // length keeps that moment from counting as the new player.
  EXPECT_TRUE(game.Until([&] { return ThePlayer().UserId().size() == 24 && ThePlayer().UserId() != guest; }));
  EXPECT_EQ(game.In([] { return ThePlayer().Name.Get(); }), "Amira Haddad");
  game.Play(5);

  logOut();
  game.Tap("BtnGuest");
  game.Tap("btnClose");  // the present for whoever signs in can be thought over
  EXPECT_TRUE(game.Until([&] { return !game.Shows("LoginWithFb_PopUp(Clone)"); }));
  game.Tap("BtnGuest");
  game.Until([&] { return game.Shows("Btn_Guest"); });
  game.In([&] {  // all before the server has answered
    // All three clicks fall into one call, with no time between them. The first begins the guest's
    // login, and the other two mustn't open a sign-in page on top of it.
    for (auto button : {"Btn_Guest", "Btn_Fb", "BtnAppleSignIn"}) game.Find(button)->Get<Button>()->Click();
  });
  EXPECT_FALSE(game.Shows("SignInPage(Clone)"));
  EXPECT_TRUE(game.Until([&] { return ThePlayer().UserId() == guest; }));
  EXPECT_EQ(game.In([] { return ThePlayer().Name.Get(); }), name);
  // Both texts have to be empty for the sum to be, so nothing of the Google player who was here in
  // between is left.
  EXPECT_EQ(game.In([] { return ThePlayer().googleID.Get() + ThePlayer().googleToken.Get(); }), "");
}

TEST(Accounts, WhoeverGivesTheAccountUpDuringAMatchComesToTheLogin) {
  Driver game;
  NewPlayer(game);
  game.Tap("btnPNP");
  game.Tap("btnPlay");
  EXPECT_TRUE(game.Until([&] { return game.Shows("LudoScreen"); }));
  game.Play(6);
  // Reports the account as in use elsewhere while a match is running; cancelling then gives it up
  // from inside the match.
  game.In([] { LoginManager::Instance()->MultiLoginCheckResponse(""); });
  game.Tap("Btn_Cancel");
  EXPECT_TRUE(game.Until([&] { return game.Shows("LoginScreen"); }));
  PlayAsGuest(game);
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen") && ThePlayer().IsKnown(); }));
}

TEST(Accounts, ASignInThatComesToNothingLeavesThePlayerAsTheyWere) {
  Driver owner;
  NewPlayer(owner);
  owner.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  owner.Tap("Diego");
  // The name comes with the profile, so waiting for it makes sure that the server has the account
  // complete.
  owner.Until([] {
    return ThePlayer().LoginType == ELoginType::FACEBOOK && ThePlayer().Name.Get() == "Diego Ramos";
  });
  owner.Play(3);

  Driver game({.servers = owner.ServersFile(), .loop = &owner.TheLoop()});
  std::string guest = NewPlayer(game);
  // Puts type, name, picture and Facebook id into one text, so a single comparison catches a
  // change in one of them.
  auto now = [&] {
    return game.In([] {
      return NameOf(ELoginType(ThePlayer().LoginType)) + " " + ThePlayer().Name.Get() + " " +
             ThePlayer().ProfileImageData() + " " + ThePlayer().FacebookID.Get();
    });
  };
  std::string before = now();
  auto signIn = [&](const char* person) {
    game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
    game.Tap(person);
  };
  // The helper taps whatever it is given, here the button that leaves the service's page without a
  // choice.
  signIn("btnCancel");
  EXPECT_EQ(now(), before);
  signIn("Diego");
  // By now the service has supplied a person, and declining has to undo all of what that brought
  // with it.
  game.Tap("Btn_Cancel");  // the account is another player's
  EXPECT_EQ(now(), before);
  EXPECT_EQ(game.In([] { return ThePlayer().UserId(); }), guest);
}

TEST(Accounts, TheServicesPageStaysWhenTheMenuBehindItBeginsAnew) {
  Driver game;
  NewPlayer(game);
  game.In([] {
    // The page opens and the login begins in the same call, so the menu is rebuilt while the page
    // lies over it.
    SocialSignIn::With(ELoginType::FACEBOOK)->Login();
    LoginManager::Instance()->LoginClicked();
  });
  game.Play(3);
  // Three seconds later the page has to be there still, or there is nothing to pick the person
  // from.
  game.Tap("Amira");
  EXPECT_TRUE(game.Until([] { return ThePlayer().LoginType == ELoginType::FACEBOOK; }));
}

TEST(Accounts, AppleLeadsStraightIntoTheGameAndAChosenNameSurvivesTheNextStart) {
  Installation phone;
  std::string player;
  {
    Driver game({.data = phone.data});
    player = NewPlayer(game);
    game.In([] { SocialSignIn::With(ELoginType::APPLE)->Login(); });
    game.Tap("Yuki");
    EXPECT_TRUE(game.Until([] { return OfPlayer<PlayerSession>().appleName == "Yuki Tanaka"; }));
    EXPECT_EQ(game.In([] { return ThePlayer().UserId(); }), player);
    game.In([] {
      // Begins with the current profile, so that only the name differs when it is sent back.
      auto wish = LoginManager::GetPlayerProfileData();
      wish.name = "Queen of Dice";
      LoginManager::Instance()->ChangeProfile(wish, {});
    });
    game.Play(1);
  }
  Driver again({.data = phone.data});
  EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && ThePlayer().UserId() == player; }));
  // Gives the login time to bring Apple's name again, which mustn't replace the one the player
  // chose.
  again.Play(1);
  EXPECT_EQ(again.In([] { return ThePlayer().Name.Get(); }), "Queen of Dice");
  EXPECT_EQ(again.Server().players.Find(player)->name, "Queen of Dice");
  // The name from Apple is kept apart from the chosen one and has to survive the restart too.
  EXPECT_EQ(again.In([] { return OfPlayer<PlayerSession>().appleName; }), "Yuki Tanaka");
}

TEST(Accounts, FromAppleToGoogleAndBackNothingGetsMixedUp) {
  Driver game;
  NewPlayer(game);
  auto signIn = [&](ELoginType provider, const char* person) {
    game.In([&] { SocialSignIn::With(provider)->Login(); });
    game.Tap(person);
  };
  // The last figure is 1 while the game counts as signed in with Apple and 0 when it doesn't.
  auto now = [&] {
    return game.In([] {
      return NameOf(ELoginType(ThePlayer().LoginType)) + " " + ThePlayer().googleID.Get() + " " +
             std::to_string(SocialSignIn::With(ELoginType::APPLE)->isLoggedIn);
    });
  };
  signIn(ELoginType::APPLE, "Yuki");
  game.Play(5);
  std::string before = now();
  // Apple's id is kept in googleID as well, so a change of service has to replace it and not
  // merely add to it.
  EXPECT_EQ(before, "APPLE yuki.1b80 1");
  // Lets the service report a failure. Nothing may have been taken over from the attempt.
  signIn(ELoginType::GOOGLE, "btnFail");
  EXPECT_EQ(now(), before);
  signIn(ELoginType::GOOGLE, "Diego");
  game.Until([&] { return game.Shows("AccountLinked_PopUp(Clone)"); });
  EXPECT_EQ(now(), before) << "the player hasn't answered yet";
  game.Tap("Btn_Continue");
  // Read straight after the tap: the new id is in place and Apple signed out in one go.
  EXPECT_EQ(now(), "GOOGLE diego.9c44 0");
}

TEST(Accounts, ARefusedSessionLeadsBackInTheWayThePlayerCame) {
  for (bool isGuest : {true, false}) {
    Driver game;
    std::string player = NewPlayer(game);
    if (!isGuest) {
      game.In([] { SocialSignIn::With(ELoginType::GOOGLE)->Login(); });
      game.Tap("Amira");
      game.Until([] { return ThePlayer().LoginType == ELoginType::GOOGLE; });
    }
    game.Play(5);
    std::string token = game.In([] { return CBestHttpNetworkManager::Instance()->m_AuthToken; });
    // Finds the session by the token the game holds and ends it on the server alone; the game
    // learns of it only on its next connection.
    game.Server().sessions.End(game.Server().sessions.FindByToken(token)->id);
    game.StopServer();  // so that the live connection has to be opened anew
    game.Play(1);
    game.StartServer();
    // A guest is led to the login and chooses again. Whoever came with Google gets no taps here
    // and has to be signed in anew by the game itself.
    if (isGuest) {
      EXPECT_TRUE(game.Until([&] { return game.Shows("LoginScreen"); }));
      game.Until([] { return InternetReachability::Instance()->IsReachable(); });
      PlayAsGuest(game);
    }
    EXPECT_TRUE(game.Until([&] {
      // The token has to be another one and not empty, since it may be cleared for a moment
      // between the old session and the new.
      auto& now = CBestHttpNetworkManager::Instance()->m_AuthToken;
      return now != token && !now.empty() && CBestHttpNetworkManager::Instance()->IsConnected();
    })) << isGuest;
    EXPECT_EQ(game.In([] { return ThePlayer().UserId(); }), player);
  }
}

TEST(Accounts, WhoeverLosesTheSessionAndTheServerComesBackWithTheServer) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.In([] { SocialSignIn::With(ELoginType::GOOGLE)->Login(); });
  game.Tap("Amira");
  game.Until([] { return ThePlayer().LoginType == ELoginType::GOOGLE; });
  game.Play(5);
  // The game loses the server from its view while the server keeps running, which lets the session
  // be ended in the meantime.
  far.middleman.health = HttpServer::Reply{503, "", "text/plain", {}};
  game.Until([] { return !InternetReachability::Instance()->IsReachable(); });
  std::string token = game.In([] { return CBestHttpNetworkManager::Instance()->m_AuthToken; });
  far.server.sessions.End(far.server.sessions.FindByToken(token)->id);
  // Makes the game try its old token while it believes itself offline, so both troubles come
  // together.
  game.In([] { CSocketHandler::Instance()->StartReconnecting(); });
  game.Tap("btnMenu");
  far.middleman.health.reset();
  EXPECT_TRUE(game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
}

TEST(Accounts, ASignInCountsOnceAndIsSeenAlsoWhenItArrivesTwice) {
  // Once right after the start and once after more than six minutes of play.
  for (double played : {3., 400.}) {
    SCOPED_TRACE(played);
    FarServer far;
    Driver game(far.phone);
    std::string player = NewPlayer(game);
    game.Play(played);
    game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
    // Set before the person is picked, so that the login which follows reaches the server twice.
    far.middleman.harm = Middleman::Harm::Doubled;
    game.Tap("Amira");
    game.Play(5);
    far.middleman.harm = Middleman::Harm::None;
    game.Tap("Btn_Ok");  // what it brings
    EXPECT_TRUE(game.Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
    game.Play(5);
    EXPECT_EQ(game.In([] { return ThePlayer().UserId(); }), player);
    // A present booked twice on one side only would make these two differ.
    EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player));
  }
}

TEST(Accounts, WhoseLoginIsRefusedChoosesHowToGoOn) {
  for (bool beginsOffline : {false, true}) {
    SCOPED_TRACE(beginsOffline);
    FarServer far;
    // The temporary driver lives until the end of this statement, long enough for NewPlayer to
    // finish, and is gone before the next start.
    std::string player = NewPlayer(*std::make_unique<Driver>(far.phone));
    far.middleman.only = NetworkConstant::loginGuest;
    far.middleman.harm = Middleman::Harm::Refused;
    // With the server seemingly away the game reaches the menu first, and the refusal comes later,
    // when the login is repeated there. Otherwise it meets the refusal while starting.
    if (beginsOffline) far.middleman.health = HttpServer::Reply{503, "", "text/plain", {}};
    Driver game(far.phone);
    if (beginsOffline) game.Until([&] { return game.Shows("MainMenuScreen"); });
    far.middleman.health.reset();
    // A refused login has to end in a choice, whether the game was still loading or already at the
    // menu.
    EXPECT_TRUE(game.Until([&] { return game.Shows("BtnGuest"); }));
    EXPECT_FALSE(game.Shows("loaderScreen")) << "nothing is loading any more";
    far.middleman.harm = Middleman::Harm::None;
    PlayAsGuest(game);
    EXPECT_EQ(WhoIsAtHome(game), player);
  }
}

TEST(Accounts, ASessionRefusedDuringAChangeOfAccountsEndsThem) {
  Driver owner;
  NewPlayer(owner);
  owner.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  owner.Tap("Diego");
  owner.Play(5);

  Driver game({.servers = owner.ServersFile(), .loop = &owner.TheLoop()});
  NewPlayer(game);
  game.Play(5);
  game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
  game.Tap("Diego");
  EXPECT_TRUE(game.Until([&] { return game.Shows("SwitchLoginPopUp(Clone)"); }));
  auto token = game.In([] { return CBestHttpNetworkManager::Instance()->m_AuthToken; });
  // Ends the session of the guest here, not the owner's, while the question about switching is
  // still open.
  owner.Server().sessions.End(owner.Server().sessions.FindByToken(token)->id);
  owner.StopServer();
  game.Play(1);
  owner.StartServer();
  EXPECT_TRUE(game.Until([&] { return game.Shows("LoginScreen"); }));
  // The question belongs to a session that no longer exists, so it mustn't stay on top of the
  // login.
  EXPECT_TRUE(game.Until([&] { return !game.Shows("SwitchLoginPopUp(Clone)"); }));
  game.In([] {
    // Neither account may be half in place: the guest's is refused, and the switch to the other
    // was never confirmed.
    EXPECT_EQ(ELoginType(ThePlayer().LoginType), ELoginType::NONE);
    EXPECT_EQ(ThePlayer().FacebookID.Get(), "");
    EXPECT_FALSE(SocialSignIn::With(ELoginType::FACEBOOK)->isLoggedIn);
  });
}

// As much of the server's record of an invitation as the test needs; its code stays empty if
// nobody invited the player.
struct Invitation {
  std::string code;
  RECORD(code)
};

TEST(Accounts, AFriendsLinkCountsOnceInAnInstallation) {
  auto invitedBy = [](Driver& game, const std::string& player) {
    return game.Server().players.Load<Invitation>(player, "invitation").code;
  };
  Installation phone;
  std::string player;
  {
    Driver game({.data = phone.data});
    // Set before there is an account, so the code has to be kept until the server has somebody to
    // note it for.
    game.In([] { Of<Device>().launchLink = "https://play.varnel.example/?code=AB12&src=fb"; });
    player = NewPlayer(game);
    EXPECT_EQ(invitedBy(game, player), "AB12");
  }
  Driver again({.data = phone.data});
  again.In([] { Of<Device>().launchLink = "https://play.varnel.example/?code=CD34"; });
  EXPECT_TRUE(again.Until([&] { return again.Shows("MainMenuScreen") && ThePlayer().UserId() == player; }));
  // The second link has a valid code too, but the installation has used its first one already.
  EXPECT_EQ(invitedBy(again, player), "AB12");

  Driver other;
  // A link to another host has to be ignored even though it carries a code.
  other.In([] { Of<Device>().launchLink = "https://elsewhere.example/?code=EF56"; });
  EXPECT_EQ(invitedBy(other, NewPlayer(other)), "");

  // The game may be closed before anybody has an account.
  Installation second;
  {
    Driver installed({.data = second.data});
    // The value is percent-encoded: %3D is an equals sign and %26 an ampersand, so it reads
    // code=GH78&x=1, and only the code counts.
    installed.In([] { Of<Device>().installReferrer = "referrer=code%3DGH78%26x%3D1"; });
    installed.Tap("confirmBtn");
  }
  // This start is given no referrer, so the code can only come from what the first one saved
  // before it was closed.
  Driver installed({.data = second.data});
  for (int page = 0; page < 3; ++page) installed.Tap("checkPoin1Btn");
  EXPECT_EQ(invitedBy(installed, WhoIsAtHome(installed)), "GH78");
}

TEST(Accounts, ALinkMayBeWrittenInAnyWay) {
  using Query = DeepLinkManager::Query;
  // Without a question mark the whole text is the query. Empty parts are skipped, a name without a
  // value gets an empty one, a second equals sign ends the value, so a=b=c gives b, and of two
  // equal names the first stays, so a=1&a=2 gives 1.
  const std::pair<const char*, Query> cases[] = {
      {"https://a.example/?code=AB12&src=fb", {{"code", "AB12"}, {"src", "fb"}}},
      {"https://a.example/?flag", {{"flag", ""}}},
      {"https://a.example/?a=b=c", {{"a", "b"}}},
      {"https://a.example/?a=1&a=2&&", {{"a", "1"}}},
      {"code=AB12", {{"code", "AB12"}}},
      {"https://a.example/?", {}},
  };
  for (auto& [link, query] : cases) EXPECT_EQ(DeepLinkManager::GetQueryParameters(link), query) << link;
}

}  // namespace
