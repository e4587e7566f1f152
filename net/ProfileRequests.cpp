// What LoginManager asks of the server about the player's profile and country.

#include "app/AppManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"
#include "engine/Device.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/LoginRecords.h"
#include "net/PlayerProfile.h"
#include "net/accounts/AccountDeleteHandler.h"

namespace {

constexpr double kProfileDelay = 2;
constexpr int kReported = 1;

PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

std::string StoredCountry() {
  return Of<Device>().Protected().GetText(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), "null");
}

}  // namespace

void LoginManager::GetUserProfile() {
  if (!InternetReachability::Instance()->IsAvailable()) return;
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty())
    return Log::Info(" AuthToken is Null or Empty");
  RestAPI::Call(NetworkConstant::getUser, "GET", Handler(this, &LoginManager::OnRequestGetUserProfileSuccess),
                Handler(this, &LoginManager::OnRequestGetUserProfileFailed));
}

void LoginManager::InvokeUserProfile(bool showNoInternet) {
  if (InternetReachability::Instance()->IsAvailable())
    return CallLater(kProfileDelay, &LoginManager::GetUserProfile);
  if (showNoInternet) ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
}

void LoginManager::OnRequestGetUserProfileSuccess(const CRestResponse& reply) {
  Profile().SetPlayerProfileData(reply.As<PlayerProfileData>());
  ChangedataOnDailyfreshlogin();
  fetchingDone = true;
  CheckReportPlayerStatus();
  EventManager::Instance()->ExecuteEvent(EMenuUI::UPDATECOINANDGEMS);
  EventManager::Instance()->ExecuteEvent(EMenuUI::UPDATEKILLCOUNT);
}

void LoginManager::OnRequestGetUserProfileFailed(const CRestErrorResponse& reply) {
  OfferRetry(reply);
}

void LoginManager::OfferRetry(const CRestErrorResponse& reply) {
  auto flow = ScreenFlow::Instance();
  bool isShown =
      flow->IsCurrentActivePop(EPopup::NOINTERNET) || flow->IsCurrentActivePop(EPopup::NoInternetRetry);
  if (reply.Status == 0 && !isShown && !InternetReachability::Instance()->IsAvailable())
    flow->ShowPopup(EPopup::NOINTERNET);
}

// The server has booked today's reward already; on the screen it is still to be collected.
void LoginManager::ChangedataOnDailyfreshlogin() {
  auto app = AppManager::Instance();
  if (!app->DailyFreshLogin || !app->loginStreak) return;
  auto& streak = app->loginStreak->data;
  if (streak.bonusStreak < 0 || size_t(streak.bonusStreak) >= streak.loginReward.size()) return;
  auto& reward = streak.loginReward[size_t(streak.bonusStreak)];
  PlayerProfile& profile = Profile();
  if (reward.Reward.Coins > 0) profile.SetCoins(profile.coins - reward.Reward.Coins);
  profile.gems -= std::max(0, reward.Reward.Gems);
  profile.bricks -= std::max(0, reward.Reward.Bricks);
  if (reward.Reward.Energy > 0 && !reward.Discard) profile.SetEnergy(profile.energies - reward.Reward.Energy);
}

void LoginManager::CheckReportPlayerStatus() {
  if (Profile().reportedStatus != kReported) return;
  RestAPI::Call(NetworkConstant::report_popup, "GET", Handler(this, &LoginManager::Ignore),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::UpdateProfileOnServer(std::function<void()> done) {
  PlayerProfile& profile = Profile();
  CPlayerProfileData data;
  data.name = profile.Name;
  data.image = std::to_string(profile.PhotoId());
  data.pImg = profile.ProfileImageData;
  data.country = StoredCountry();
  data.currentFrame = profile.currentFrame;
  data.customName = std::exchange(AppManager::Instance()->isManualUpdateProfile, false);
  profileUpdated = std::move(done);
  RestAPI::Call(NetworkConstant::updateProfile, "POST", data, Handler(this, &LoginManager::OnProfileUpdated),
                Handler(this, &LoginManager::OfferRetry));
}

void LoginManager::OnProfileUpdated(const CRestResponse&) {
  AppManager::Instance()->PlayerOriginContry = StoredCountry();
  EventManager::Instance()->ExecuteEvent(EMenuUI::SETPROFILEPIC);
  EventManager::Instance()->ExecuteEvent(EMenuUI::SETFRAME);
  Of<Device>().Protected().Set(NameOf(EKey::COMP_PLAYER_1), Profile().Name.Get());
  Profile().LoginChanged = false;
  if (auto done = std::exchange(profileUpdated, {})) done();
}

void LoginManager::InteractWithDailyLoginReward() {
  CPlayerProfileData data;
  data.logRewPopUp = true;
  RestAPI::Call(NetworkConstant::updateProfile, "POST", data, Handler(this, &LoginManager::Ignore),
                Handler(this, &LoginManager::OfferRetry));
}

void LoginManager::GetIpCountryData() {
  std::string country = StoredCountry();
  if (!country.empty() && country != "null") {
    AppManager::Instance()->PlayerOriginContry = Profile().country = country;
    return UpdateCountryOnServer();
  }
  const std::string& address = AppManager::Instance()->GameConfigRef().start.ipCountryUrl;
  if (address.empty()) return UpdateCountryOnServer();
  RestAPI::CallWithFinalPath(address, "GET", {}, EAuthType::None, Handler(this, &LoginManager::OnCountry),
                             Handler(this, &LoginManager::Ignored), false);
}

void LoginManager::OnCountry(const CRestResponse& reply) {
  IPCountryData found;
  if (!ReadJson(reply.Data, found) || found.countryCode.empty()) return;
  AppManager::Instance()->PlayerOriginContry = Profile().country = found.countryCode;
  Of<Device>().Protected().Set(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), found.countryCode);
  UpdateCountryOnServer();
}

void LoginManager::UpdateCountryOnServer() {
  RestAPI::Call(NetworkConstant::UPDATE_COUNTRY, "POST", CPlayerCountryData{StoredCountry()},
                Handler(this, &LoginManager::OnCountryUpdated), Handler(this, &LoginManager::Ignored));
}

void LoginManager::OnCountryUpdated(const CRestResponse&) {
  auto app = AppManager::Instance();
  app->PlayerOriginContry = StoredCountry();
  if (!app->loginStreak) return;
  auto deletion = AccountDeleteHandler::Instance();
  deletion->IsAccountRevoked = false;
  deletion->Chek_AccountStatus(ACCOUNT_STATE(app->loginStreak->data.accDelState), true);
}
