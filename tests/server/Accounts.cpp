/*
 * Plays phones against a test server to check how players log in, join social accounts, change
 * devices, get blocked and delete their accounts. A phone sends requests and collects socket
 * events, and a test compares its last status, its profile and what it was told. Some tests write
 * to the server's store directly or give orders as an operator, and then look at what the phone
 * learns of it.
 */
#include "app/GameConfig.h"
#include "app/eFTUEState.h"
#include "base/SignInToken.h"
#include "server/Operator.h"
#include "server/PlayerNotices.h"
#include "tests/server/Phone.h"

namespace {

struct Accounts : ServerTest {
  std::string Order(std::vector<std::string> words) {
    std::string answer;
    // The operator works on the data and not through the server's requests, so Play(1.1) must come
    // between an order and what a test asks next.
    EXPECT_TRUE(Operator(data, ASSETS).Do(words, answer)) << answer;
    Play(1.1);
    return answer;
  }
};

// Makes the token from the provider, the id and the phone's client secret, and fills in that
// provider's fields alone. Whatever isn't "facebook" goes to google.
CPlayerLoginData With(Phone& phone, const std::string& provider, const std::string& id) {
  CPlayerLoginData login;
  std::string token = SignInToken(provider, id, phone.secrets.m_ClientSecret);
  (provider == "facebook" ? login.facebookId : login.googleId) = id;
  (provider == "facebook" ? login.fbToken : login.googleToken) = token;
  return login;
}

// Only asks what a login with this account would lead to; the login itself is a separate call.
int ActionFor(Phone& phone, const std::string& provider, const std::string& id) {
  CPlayerLoginData login = With(phone, provider, id);
  CSocialLoginData attempt;
  attempt.loginTypeAttempt = provider == "facebook" ? "1" : "2";
  attempt.facebookId = login.facebookId;
  attempt.fbToken = login.fbToken;
  attempt.googleId = login.googleId;
  attempt.googleToken = login.googleToken;
  return int(phone.Ask("POST", NetworkConstant::loginvalidate, ToTree(attempt))["actionType"].Int());
}

TEST_F(Accounts, AGuestPlaysAndIsTheSameAfterARestart) {
  Phone phone(*this);
  EXPECT_EQ(phone.Send({"GET", phone.Server().m_ApiBaseURL + "/health"}).status, 200);
  LoginStreakData streak = phone.Login();
  ASSERT_EQ(phone.status, 200);
  EXPECT_EQ(streak.loginReward.size(), 28u);
  PlayerProfileData first = phone.Profile();
  EXPECT_EQ(first._userId.size(), 24u);
  EXPECT_EQ(first.coins, 0) << "they come with the bank";
  phone.Connect();
  EXPECT_EQ(phone.Told(), "connected ");

  std::string token = phone.token, address = phone.Server().m_ApiBaseURL;
  Restart();
  // Told gives what has come since it was last asked, so "connected" is gone from here. The old
  // token must outlive the restart, and only the next login replaces it.
  EXPECT_EQ(phone.Told(), "dropped ");
  EXPECT_EQ(Phone(*this).Server().m_ApiBaseURL, address);
  EXPECT_TRUE(Same(phone.Profile(), first)) << "the session goes on";
  phone.Connect();
  EXPECT_EQ(phone.Told(), "connected ");
  phone.Login();
  EXPECT_NE(phone.token, token);
  EXPECT_TRUE(Same(phone.Profile(), first));
}

TEST_F(Accounts, AServerWithoutTutorialsLetsNobodyWait) {
  Phone phone(*this);
  EXPECT_EQ(phone.Login().ftueLevel, 0);
  // The same player stood at 0 a moment ago, so the option must also lift those who already have
  // an account, once the server has started anew.
  options.firstLevel = 21;
  Restart();
  EXPECT_EQ(phone.Login().ftueLevel, int(eFTUEState::allFTUECompleted));
  EXPECT_EQ(phone.Profile().ftueLevel, int(eFTUEState::allFTUECompleted));
}

TEST_F(Accounts, WhoeverPlaysWithAFriendFirstIsStillShownAround) {
  Phone phone(*this);
  phone.Login();
  auto player = *server->players.FindBy(Account::device, phone.device);
  // The match goes straight into the store, so that the player has one without any step of the
  // tutorial.
  player.profile.totalMatches = 1;
  server->players.Save(player);
  EXPECT_EQ(phone.Login().ftueLevel, 0);
}

// Those whom a hand leads see it in any case.
TEST_F(Accounts, WhoeverPlaysAsTheyLikeHearsThatTheMapHasGrown) {
  Phone phone(*this);
  phone.Login();
  auto player = *server->players.FindBy(Account::device, phone.device);
  using enum eFTUEState;
  for (auto [step, hears] : {std::pair(BuildBankState, false),
                             {BuildFirstBuildingComplete, true},
                             {BuiltFirstAreaComplete, true},
                             {BankRepairState, false},
                             {allFTUECompleted, true}}) {
    player.profile.ftueLevel = int(step);
    server->players.Save(player);
    // Map 0 makes the notice due again for each step, since the login that tells of it uses it up.
    server->players.Store(player.id, PlayerNotices::kept, PlayerNotices{.map = 0});
    EXPECT_EQ(phone.Login().isNewFtueMig, hears) << NameOf(step);
    EXPECT_FALSE(phone.Login().isNewFtueMig) << "once";
  }
}

TEST_F(Accounts, TheLastWarningBlocksUntilItIsForgiven) {
  Phone phone(*this);
  phone.Login();
  // The pardon comes after each round of five, so the second round shows that the count begins
  // anew.
  for (int times = 0; times < 2; ++times, Order({"forgive"}))
    for (int warning = 1; warning <= 5; ++warning) {
      Order({"warn"});
      phone.Ask("GET", NetworkConstant::report_popup);
      EXPECT_EQ(phone.Profile().reportedStatus, warning < 5 ? 0 : 2) << warning;
    }
}

TEST_F(Accounts, ASocialAccountTakesTheGuestsProgressAlong) {
  Phone phone(*this), other(*this);
  phone.Login();
  std::string guest = phone.Profile()._userId;
  EXPECT_EQ(ActionFor(phone, "facebook", "100200300"), int(LoginAction::LogIn));
  // Nobody has this id yet, so it joins the guest, whose player stays the same. Another provider
  // may then be linked too, but a second Facebook id, or one that belongs to another player, means
  // a switch.
  LoginStreakData streak = phone.Login(With(phone, "facebook", "100200300"));
  EXPECT_EQ(phone.Profile()._userId, guest);
  EXPECT_EQ(streak.fbLoginReward->Gems, 25);
  EXPECT_FALSE(phone.Login(With(phone, "facebook", "100200300")).fbLoginReward) << "once in a life";
  EXPECT_EQ(ActionFor(phone, "google", "g-1"), int(LoginAction::AccountLinked));
  EXPECT_EQ(ActionFor(phone, "facebook", "999"), int(LoginAction::SwitchAccount));

  other.Login();
  EXPECT_EQ(ActionFor(other, "facebook", "100200300"), int(LoginAction::SwitchAccount));
  other.Login(With(other, "facebook", "100200300"));
  EXPECT_EQ(other.Profile()._userId, guest);

  CPlayerLoginData stolen = With(other, "facebook", "100200300");
  // The id exists but the token wasn't made from it, so the login must end in 401 and give no
  // session.
  stolen.fbToken = "made up";
  Phone thief(*this);
  thief.Login(stolen);
  EXPECT_EQ(thief.status, 401);
  EXPECT_EQ(thief.token, "");
}

TEST_F(Accounts, OfTwoDevicesTheOneThatStaysGoesOn) {
  Phone first(*this), second(*this);
  first.Login(With(first, "google", "g"));
  first.Connect();
  second.Login(With(second, "google", "g"));
  second.Connect();
  EXPECT_EQ(first.Told(), "connected UserMultipleLogin ");
  EXPECT_EQ(second.Told(), "connected ");

  // Action 1 hands the question to the other device. Action 2 gives way: it drops the sender's own
  // socket and ends its session, while the other goes on.
  first.Emit(ESocketCallType::UserMultipleLogin, Json::MakeObject({{"action", 1}}));
  EXPECT_EQ(first.status, 200);
  EXPECT_EQ(second.Told(), "UserMultipleLogin ");
  second.socket->Disconnect();
  second.Connect();
  EXPECT_EQ(second.Told(), "connected UserMultipleLogin ") << "asked until it answers";
  second.Emit(ESocketCallType::UserMultipleLogin, Json::MakeObject({{"action", 2}}));
  EXPECT_EQ(second.status, 200);
  EXPECT_EQ(second.Told(), "dropped ");
  second.Profile();
  EXPECT_EQ(second.status, 401);
  EXPECT_EQ(first.Told(), "");
  first.Profile();
  EXPECT_EQ(first.status, 200);
}

TEST_F(Accounts, ALoginThatComesLateEndsNoLaterOne) {
  Phone phone(*this), late(*this, phone.device);
  phone.Login();
  phone.Connect();
  // This login comes from the same device but never connects, so the phone with the open socket
  // must keep its session.
  late.Login();
  phone.Profile();
  EXPECT_EQ(phone.status, 200);
  EXPECT_EQ(phone.Told(), "connected ");
}

TEST_F(Accounts, ADeletionCanBeTakenBackForAMonth) {
  Phone phone(*this);
  phone.Login();
  auto revoke = [&] { return phone.Ask("PUT", NetworkConstant::ACCOUNT_DELETE_REVOKE)["message"].Text(); };
  phone.Ask("DELETE", NetworkConstant::ACCOUNT_DELETE_REQUEST);
  EXPECT_EQ(phone.Login().accDelState, int(ACCOUNT_STATE::REQUESTED));
  revoke();
  EXPECT_EQ(phone.status, 200);
  EXPECT_EQ(phone.Login().accDelState, int(ACCOUNT_STATE::REVOKED));
  EXPECT_THAT(revoke(), testing::HasSubstr("revoked!"));
  EXPECT_EQ(phone.status, 400);

  std::string before = phone.Profile()._userId;
  phone.Ask("DELETE", NetworkConstant::ACCOUNT_DELETE_REQUEST);
  // In milliseconds 31 days are 2678400000, more than a 32-bit int holds, hence the int64_t. The
  // clock is moved first, and the server then needs time to run before the account is gone.
  loop.SetUtc(loop.UtcMilliseconds() + int64_t(31) * 24 * 3600 * 1000);
  loop.Advance(3600);  // the server runs on
  EXPECT_THAT(revoke(), testing::HasSubstr("deleted"));
  phone.Login();
  EXPECT_NE(phone.Profile()._userId, before);
}

TEST_F(Accounts, APersonCanBringAboutEveryNotice) {
  Phone phone(*this);
  phone.Login();
  phone.Connect();
  // Takes "connected" out of the way, so that only the ordered events are compared below.
  phone.Told();
  Order({"other-device"});
  Order({"log-out"});
  EXPECT_EQ(phone.Told(), "UserMultipleLogin AutoLogoutResponce ");
  Order({"block", phone.Profile().playerId});
  // A blocked player can't change the profile, but Login still answers and tells the state.
  phone.Ask("POST", NetworkConstant::updateProfile, ToTree(CPlayerProfileData()));
  EXPECT_EQ(phone.status, 403);
  EXPECT_EQ(phone.Login().accDelState, int(ACCOUNT_STATE::BLOCKED));
  Order({"restore"});
  EXPECT_EQ(phone.Login().accDelState, 0);

  auto fetch = [&] {
    HttpReply reply =
        phone.Send({"GET", phone.servers.configServer + "/api/v2/json/get/LB/1.0/2?conf_ver=1"});
    return FromJson<GameConfig>(phone.cipher.DecryptStr(reply.body, false));
  };
  GameConfig before = fetch();
  for (std::string notice : {"forced-update", "soft-update", "whats-new", "maintenance"})
    Order({notice, "on"});
  GameConfig after = fetch();
  EXPECT_NE(before.conf_ver, after.conf_ver);
  for (auto notice :
       {POPUPORDER::ForceUpdate, POPUPORDER::SoftUpdate, POPUPORDER::WhatsNew, POPUPORDER::UnderMaintenance})
    EXPECT_EQ(after.newPopupOrder.GetPopupByEnum(notice)->active, 1);
  EXPECT_EQ(after.newPopupOrder.GetPopupByEnum(POPUPORDER::ForceUpdate)->updateInfo->version, "2.0.0.0");
  for (std::string notice : {"forced-update", "soft-update", "whats-new", "maintenance"})
    Order({notice, "off"});
  // Switched off again, the notices must leave the configuration as it was before the first order.
  EXPECT_TRUE(Same(fetch(), before));
}

TEST_F(Accounts, CanBeFreeOfAds) {
  Phone phone(*this);
  phone.Login();
  Order({"no-ads"});
  // No login comes in between, so the order must reach a session that is already open.
  EXPECT_EQ(phone.Profile().noAds, 1);
  Order({"with-ads"});
  EXPECT_EQ(phone.Profile().noAds, 0);
}

}  // namespace
