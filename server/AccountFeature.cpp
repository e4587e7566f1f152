#include "account/LoginRecords.h"
#include "app/eFTUEState.h"
#include "base/Random.h"
#include "base/SignInPicture.h"
#include "base/SignInToken.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Names.h"
#include "server/PlayerNotices.h"
#include "server/Referrals.h"
#include "server/Rewards.h"
#include "server/Strangers.h"

// Logging in and out, linking accounts, and deleting them.

namespace {

constexpr size_t kShortestDevice = 8, kLongestId = 200;
// Beside the configured gems. Newcomers get the rest, and their first coins, in the tutorials.
constexpr int kEnergies = 5, kNewcomersEnergies = 3;
const std::string kNobodyKnows = "this sign-in isn't valid";

// The sign-in that a request carries, once its token was checked; else the device's own account.
struct SignIn {
  Account kind = Account::device;
  std::string id;
};

SignIn CheckedSignIn(const GameServer& server, const std::string& device,
                     std::initializer_list<std::tuple<Account, std::string, std::string>> offered) {
  for (auto& [kind, id, token] : offered)
    if (!id.empty()) {
      if (id.size() > kLongestId || token != SignInToken(NameOf(kind), id, server.secrets.m_ClientSecret))
        throw Refusal(kNobodyKnows, 401);
      return {kind, id};
    }
  return {Account::device, device};
}

PlayerAccount FirstLogin(Call& call, const CPlayerLoginData& login, const SignIn& signIn) {
  auto& start = call.server.configuration.Values().start;
  PlayerAccount player = call.server.players.Create(CleanName(login.name));
  call.server.players.Bind(player, signIn.kind, signIn.id);
  player.profile.image = call.server.Chance().Below(kAvatars);
  player.profile.pImg = std::to_string(player.profile.image);
  bool isLed = call.server.FirstLevel() < int(eFTUEState::BankCollectState);
  call.server.players.Book(player, {.gems = start.gems, .energies = isLed ? kNewcomersEnergies : kEnergies},
                           "welcome");
  if (!isLed) GiveFirstCoins(call.server, player);
  if (!login.RC.empty() && login.RC.size() <= kLongestId)
    call.server.players.Store(player.id, Invitation::kept, Invitation{login.RC});
  return player;
}

// The account that the player is in. After a restart they have no session yet, but they were in one before.
PlayerAccount AccountNow(Call& call, const CPlayerLoginData& login) {
  if (!call.player.id.empty()) return call.player;
  auto last = call.server.sessions.FindByToken(login.lastSession);
  return (last ? call.server.players.Find(last->player) : std::nullopt).value_or(PlayerAccount());
}

// The account of that sign-in. One that nobody has yet is bound to the account that the player is in.
PlayerAccount FindOrBind(Call& call, const CPlayerLoginData& login, const SignIn& signIn) {
  auto& players = call.server.players;
  PlayerAccount player = AccountNow(call, login);
  bool isInOne = !player.id.empty() && player.state != ACCOUNT_STATE::DELETED;
  if (auto owner = players.FindBy(signIn.kind, signIn.id)) {
    // Chosen when the line was broken, and used on another device since.
    if (login.isSilent && isInOne && player.id != owner->id)
      throw Refusal("this sign-in is another player's", Refusal::kOutdated);
    return *owner;
  }
  bool canBind = signIn.kind != Account::device && isInOne && players.BoundTo(player, signIn.kind).empty();
  if (canBind)
    players.Bind(player, signIn.kind, signIn.id);
  else
    player = FirstLogin(call, login, signIn);
  // Only now: later the player may have chosen another name and picture. A new phone knows no avatar yet.
  if (auto name = CleanName(login.name); !name.empty()) player.name = name;
  if (login.pImg.size() > kLongestAvatar && IsOwnPicture(login.pImg, login.facebookId))
    player.profile.pImg = login.pImg;
  return player;
}

// Each other device is asked whether it goes on; until it answers, again at each of its connections.
void ReplaceOthers(Call& call, const Session& own) {
  for (auto& other : call.server.sessions.Of(own.player)) {
    if (other.device == own.device || other.isReplaced) continue;
    call.server.sessions.SetReplaced(other.id, true);
    call.server.live.PushTo(other, ESocketCallType::UserMultipleLogin, Json::MakeObject());
  }
}

void TakeOver(PlayerAccount& player, const CPlayerLoginData& login, const SignIn& signIn) {
  auto& profile = player.profile;
  if (signIn.kind == Account::facebook) profile._fbId = profile.bindAccount.facebookId = signIn.id;
  if (signIn.kind == Account::google) profile._gId = profile.bindAccount.googleId = signIn.id;
  if (signIn.kind == Account::google && IsSignInPicture(login.pImg) && login.pImg.size() <= kLongestId)
    profile.gurl = login.pImg;
  // Apple tells it with the first sign-in alone.
  if (auto name = CleanName(login.appleName); signIn.kind == Account::apple && !name.empty())
    profile.appleName = name;
}

// Whoever has a bank is through, although the server never heard of it. A match says nothing: a friend may
// have invited them to it before their first steps.
int FirstLevelOf(GameServer& server, PlayerAccount& player) {
  bool isThrough = City(server, player, City::Visitor::Raider).kept.hasBank;
  return isThrough ? int(eFTUEState::allFTUECompleted) : server.FirstLevel();
}

// What else is to be said at a login, once.
void TellNotices(GameServer& server, const PlayerAccount& player, LoginStreakData& streak) {
  auto notices = server.players.Load<PlayerNotices>(player.id, PlayerNotices::kept);
  int map = server.configuration.Map().version, known = std::exchange(notices.map, map);
  // Newcomers are shown around in any case.
  auto step = eFTUEState(player.profile.ftueLevel);
  bool isLed = step < eFTUEState::allFTUECompleted && !IsFree(step);
  bool hasGrown = !isLed && known >= 0 && known < map;
  streak.showRefundPopup = std::exchange(notices.refund, false);
  streak.isNewFtueMig = std::exchange(notices.cityNews, false) || hasGrown;
  if (streak.showRefundPopup || streak.isNewFtueMig || known != map)
    server.players.Store(player.id, PlayerNotices::kept, notices);
}

Json Login(Call& call) {
  auto login = call.Body<CPlayerLoginData>();
  if (login.deviceId.size() < kShortestDevice || login.deviceId.size() > kLongestId)
    throw Refusal("no device is named");
  SignIn signIn = CheckedSignIn(call.server, login.deviceId,
                                {{Account::facebook, login.facebookId, login.fbToken},
                                 {Account::google, login.googleId, login.googleToken},
                                 {Account::apple, login.appleId, login.appleToken}});
  PlayerAccount player = FindOrBind(call, login, signIn);
  TakeOver(player, login, signIn);
  if (player.profile.ftueLevel == 0) {
    player.profile.ftueLevel = FirstLevelOf(call.server, player);
    bool isThrough = player.profile.ftueLevel >= int(eFTUEState::allFTUECompleted);
    if (isThrough) player.profile.gachaFTUECompletionState = "true";
  }

  LoginStreakData streak = DailyLogin(call.server, player);
  if (signIn.kind == Account::facebook) streak.fbLoginReward = FacebookReward(call.server, player);
  TellNotices(call.server, player, streak);
  call.server.players.Save(player);

  call.newToken = call.server.sessions.Begin(player.id, login.deviceId, call.session.id);
  ReplaceOthers(call, *call.server.sessions.FindByToken(call.newToken));
  return ToTree(streak);
}

// Whether the social account may be used here, or the player must first choose: it belongs to another player,
// or it comes beside one of another provider.
LoginAction ActionFor(Players& players, const PlayerAccount& player, const SignIn& signIn) {
  if (player.id.empty()) return LoginAction::LogIn;
  if (auto owner = players.FindBy(signIn.kind, signIn.id))
    return owner->id == player.id ? LoginAction::LogIn : LoginAction::SwitchAccount;
  if (!players.BoundTo(player, signIn.kind).empty()) return LoginAction::SwitchAccount;
  for (Account other : {Account::facebook, Account::google, Account::apple})
    if (!players.BoundTo(player, other).empty()) return LoginAction::AccountLinked;
  return LoginAction::LogIn;
}

Json Validate(Call& call) {
  auto attempt = call.Body<CSocialLoginData>();
  bool isFacebook = attempt.loginTypeAttempt == "1";
  SignIn signIn =
      CheckedSignIn(call.server, "",
                    {isFacebook ? std::tuple(Account::facebook, attempt.facebookId, attempt.fbToken)
                                : std::tuple(Account::google, attempt.googleId, attempt.googleToken)});
  if (signIn.id.empty()) throw Refusal(kNobodyKnows);
  return ToTree(LoginValidateResponceData{int(ActionFor(call.server.players, call.player, signIn))});
}

Json Logout(Call& call) {
  call.server.live.Drop(call.session);
  call.server.sessions.End(call.session.id);
  return {};
}

// A device answers that the player has logged in on another one.
Json OnOtherDevice(Call& call) {
  constexpr int kStay = 1, kLeave = 2;
  int64_t action = call.body["action"].Int();
  if (action == kLeave) return Logout(call);
  if (action != kStay) throw Refusal("neither stay nor leave");
  call.server.sessions.SetReplaced(call.session.id, false);
  ReplaceOthers(call, call.session);
  return {};
}

Json RequestDeletion(Call& call) {
  call.server.players.SetState(call.player.id, ACCOUNT_STATE::REQUESTED);
  return {};
}

// A developer's tool; also there nobody can delete anybody else.
Json DeleteNow(Call& call) {
  if (call.player.id.empty()) throw Refusal("authentication_failed", 401);
  call.server.players.Delete(call.player.id);
  return {};
}

// The game looks for "deleted" and "revoked!" in a refusal.
Json RevokeDeletion(Call& call) {
  if (call.player.state == ACCOUNT_STATE::DELETED) throw Refusal("this account has been deleted");
  if (call.player.state != ACCOUNT_STATE::REQUESTED) throw Refusal("the deletion was already revoked!");
  call.server.players.SetState(call.player.id, ACCOUNT_STATE::REVOKED);
  return {};
}

}  // namespace

Feature AccountFeature(GameServer&) {
  return {{
              {"POST", NetworkConstant::loginGuest, Login, Asker::Anyone},
              {"POST", NetworkConstant::loginvalidate, Validate, Asker::Anyone},
              {"POST", NetworkConstant::logoutuser, Logout, Asker::Blocked},
              {"DELETE", NetworkConstant::ACCOUNT_DELETE_REQUEST, RequestDeletion},
              {"PUT", NetworkConstant::ACCOUNT_DELETE_REVOKE, RevokeDeletion, Asker::Blocked},
              {"POST", NetworkConstant::deleteUser, DeleteNow, Asker::Developer},
          },
          {{ESocketCallType::UserMultipleLogin, OnOtherDevice}},
          {}};
}
