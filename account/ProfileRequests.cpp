// What LoginManager asks of the server about the player's profile and country.

#include <algorithm>

#include "account/AccountDeleteHandler.h"
#include "account/LoginCalendar.h"
#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "account/SocialSignIn.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FailedRequest.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "menu/PopupOrderManager.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/LogManager.h"
#include "net/PlayerProfile.h"

namespace {

constexpr double kProfileDelay = 2;

std::string StoredCountry() {
  return Of<Device>().Protected().GetText(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), "null");
}
void KeepCountry(const std::string& country) {
  OfPlayer<PlayerSession>().PlayerOriginContry = ThePlayer().country = country;
  Of<Device>().Protected().Set(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), country);
}
// Lost, and the next one may come through at once. Or the server is in trouble, nobody can read what it says,
// or somebody on the way says no.
double PauseAfter(const CRestErrorResponse& reply) {
  return reply.Status == 0 && reply.IsResponseNull ? kProfileDelay : RestAPI::kRecovery;
}
bool IsCountry(const std::string& code) {
  return !code.empty() && code != "null";
}

// Nobody who plays without the server is stopped because it doesn't answer.
void TellOfSilence(const CRestErrorResponse& reply) {
  if (!GoesOnOffline::IsOn()) OfferRetry(reply);
}

}  // namespace

void LoginManager::GetUserProfile() {
  CancelCalls(&LoginManager::GetMissedProfile);
  if (!InternetReachability::Instance()->IsReachable()) {
    GetMissedProfile();
    auto queue = PopupOrderManager::Instance();
    return queue ? queue->DisableUserMask() : void();
  }
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty())
    return Log::Info(" AuthToken is Null or Empty");
  // A profile that was on its way during a booking doesn't know of it, and would undo it for a moment.
  auto answered = [this, known = Of<Purse>().Changes()](const CRestResponse& reply) {
    if (known != Of<Purse>().Changes()) return GetUserProfile();
    OnRequestGetUserProfileSuccess(reply);
  };
  RestAPI::Call(NetworkConstant::getUser, "GET", {this, answered},
                Handler(this, &LoginManager::OnRequestGetUserProfileFailed));
}

// What was asked for without a connection comes with the next one.
void LoginManager::GetMissedProfile() {
  if (InternetReachability::Instance()->IsReachable()) return GetUserProfile();
  CallLater(kProfileDelay, &LoginManager::GetMissedProfile);
}

void LoginManager::GetUserProfileAfter(double seconds) {
  CancelCalls(&LoginManager::GetUserProfile);  // one is enough for several changes
  CallLater(seconds, &LoginManager::GetUserProfile);
}

void LoginManager::InvokeUserProfile() {
  GetUserProfileAfter(kProfileDelay);
}

void LoginManager::AskAgain(const CRestErrorResponse& reply, const HandlerOf<>& ask) {
  if (!IsLost(reply)) return;
  missed -= ask;
  missed += ask;
  GetUserProfileAfter(PauseAfter(reply));
}

void LoginManager::OnRequestGetUserProfileSuccess(const CRestResponse& reply) {
  ::SetPlayerProfileData sent;
  bool isReadable = ReadJson(reply.Data, sent) && sent.data.IsKnown();
  if (!isReadable) return OnRequestGetUserProfileFailed({reply.Status, {}, true, "no profile came"});
  PlayerProfile& profile = ThePlayer();
  if (profile.IsKnown() && profile.UserId() != sent.data._userId) ChangePlayer();
  profile.SetPlayerProfileData(sent.data);
  auto& session = OfPlayer<PlayerSession>();
  Files::Write(Of<Device>().DataFolder() + "/userdata.txt", ToJson(SetUserIds{profile.UserId()}));
  LogManager::Instance()->StartWritingLogs();
  if (std::exchange(asksForCountry, false)) GetIpCountryData();
  if (std::exchange(OfPlayer<LoginCalendar>().isUntold, false)) InteractWithDailyLoginReward();
  onProfile();
  std::exchange(missed, {})();
  EventManager::Instance()->ExecuteEvent(EMenuUI::UPDATEKILLCOUNT);
  if (auto queue = PopupOrderManager::Instance())
    queue->AwaitsProfile() ? queue->AddPopupsToList() : queue->DisableUserMask();
  if (Includes(profile.LoginType, ELoginType::APPLE)) session.appleName = profile.appleName;
}

void LoginManager::OnRequestGetUserProfileFailed(const CRestErrorResponse& reply) {
  Log::Warning("no profile: {} {}", reply.Status, reply.Problem);
  TellOfSilence(reply);
  GetUserProfileAfter(PauseAfter(reply));  // the next one tells what the player has
  if (auto queue = PopupOrderManager::Instance()) queue->DisableUserMask();
}

CPlayerProfileData LoginManager::GetPlayerProfileData() {
  PlayerProfile& profile = ThePlayer();
  CPlayerProfileData data;
  data.name = profile.Name;
  data.image = std::to_string(profile.PhotoId());
  data.pImg = profile.ProfileImageData();
  data.country = StoredCountry();
  if (data.country == "null") data.country = profile.country;
  data.currentFrame = profile.currentFrame;
  return data;
}

void LoginManager::UpdateProfileOnServer() {
  auto data = GetPlayerProfileData();
  // Apple's players go by the name that Apple has told, unless they have chosen one here.
  auto& appleName = OfPlayer<PlayerSession>().appleName;
  if (Includes(ThePlayer().LoginType, ELoginType::APPLE) && !appleName.empty()) data.name = appleName;
  RestAPI::Call(NetworkConstant::updateProfile, "POST", data,
                {this, [this](const CRestResponse&) { OnProfileTold(); }}, {this, TellOfSilence});
}

void LoginManager::ChangeProfile(CPlayerProfileData wish, HandlerOf<bool> done) {
  wish.customName = Includes(ThePlayer().LoginType, ELoginType::APPLE);
  auto changed = [=, this](const CRestResponse&) {
    PlayerProfile& profile = ThePlayer();
    profile.Name = wish.name;
    profile.image = std::atoi(wish.image.c_str());
    profile.SetProfileImageData(wish.pImg);
    profile.country = wish.country;
    if (profile.LoginType == ELoginType::GUEST) {
      profile.GuestName = wish.name;
      profile.GuestImage = profile.image;
    }
    Of<Device>().Protected().Set(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), wish.country);
    OnProfileTold();
    InvokeUserProfile();  // whoever left before the answer looks at the old one
    done(true);
  };
  auto refused = [=](const CRestErrorResponse& reply) {
    OfferRetry(reply);
    done(false);
  };
  RestAPI::Call(NetworkConstant::updateProfile, "POST", wish, {this, changed}, {this, refused});
}

void LoginManager::OnProfileTold() {
  OfPlayer<PlayerSession>().PlayerOriginContry = StoredCountry();
  Of<Device>().Protected().Set(NameOf(EKey::COMP_PLAYER_1), ThePlayer().Name.Get());
}

// Without an answer the server is told again with the next profile: it would offer the same reward at each
// start.
void LoginManager::InteractWithDailyLoginReward() {
  CPlayerProfileData data;
  data.logRewPopUp = true;
  auto failed = [this](const CRestErrorResponse& reply) {
    OfPlayer<LoginCalendar>().isUntold = !IsRefused(reply);
    GetUserProfileAfter(RestAPI::kRecovery);
    TellOfSilence(reply);
  };
  RestAPI::Call(NetworkConstant::updateProfile, "POST", data, {}, {this, failed});
}

void LoginManager::GetIpCountryData() {
  for (auto& known : {ThePlayer().country, StoredCountry()})
    if (IsCountry(known)) {
      KeepCountry(known);
      return UpdateCountryOnServer();
    }
  std::string address = TheConfig().start.ipCountryUrl;
  if (address.empty()) return UpdateCountryOnServer();
  if (address.starts_with('/'))
    address = CBestHttpNetworkManager::Instance()->CurrentSelectedServer()->m_ApiBaseURL + address;
  RestAPI::CallWithFinalPath(address, "GET", {}, EAuthType::None, Handler(this, &LoginManager::OnCountry), {},
                             false);
}

void LoginManager::OnCountry(const CRestResponse& reply) {
  IPCountryData found;
  ReadJson(reply.Data, found);
  KeepCountry(found.countryCode);
  UpdateCountryOnServer();
}

void LoginManager::UpdateCountryOnServer() {
  RestAPI::Call(NetworkConstant::UPDATE_COUNTRY, "POST", CPlayerCountryData{StoredCountry()},
                Handler(this, &LoginManager::OnCountryUpdated), {});
}

void LoginManager::OnCountryUpdated(const CRestResponse&) {
  auto& session = OfPlayer<PlayerSession>();
  session.PlayerOriginContry = StoredCountry();
  AccountDeleteHandler::Instance()->Chek_AccountStatus(ACCOUNT_STATE(session.loginStreak.data.accDelState),
                                                       true);
}
