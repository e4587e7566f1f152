// What LoginManager asks of the server about the player's profile and country.

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"
#include "base/Files.h"
#include "engine/Device.h"
#include "menu/PopupOrderManager.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/KeepReply.h"
#include "net/LogManager.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/accounts/AccountDeleteHandler.h"
#include "net/accounts/SocialSignIn.h"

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
  if (!InternetReachability::Instance()->IsAvailable()) return Unbuilt("PopupOrderManager.DisableUserMask");
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty())
    return Log::Info(" AuthToken is Null or Empty");
  // One that has crossed a booking on its way would take it back for a moment.
  auto answered = [this, known = Of<Purse>().Changes()](const CRestResponse& reply) {
    // The count is taken when the request goes out. If it was 3 then and a booking has made it 4,
    // this reply is dropped and the profile is asked for again with 4 as the new mark, until
    // nothing is booked on the way.
    if (known != Of<Purse>().Changes()) return GetUserProfile();
    OnRequestGetUserProfileSuccess(reply);
  };
  RestAPI::Call(NetworkConstant::getUser, "GET", {this, answered},
                Handler(this, &LoginManager::OnRequestGetUserProfileFailed));
}

void LoginManager::InvokeUserProfile(bool showNoInternet) {
  if (InternetReachability::Instance()->IsAvailable()) {
    // Each call starts the two seconds anew: calls at 0 and at 1.5 seconds lead to one request at
    // 3.5.
    CancelCalls(&LoginManager::GetUserProfile);  // one is enough for several changes
    return CallLater(kProfileDelay, &LoginManager::GetUserProfile);
  }
  if (showNoInternet) ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
}

void LoginManager::OnRequestGetUserProfileSuccess(const CRestResponse& reply) {
  ::SetPlayerProfileData sent;
  // A reply can be sound JSON and still hold no profile, so a user id equal to that of an empty
  // record counts as a failure too.
  bool isReadable = ReadJson(reply.Data, sent) && sent.data._userId != PlayerProfileData()._userId;
  if (!isReadable) return OnRequestGetUserProfileFailed({reply.Status, {}, true, "no profile came"});
  PlayerProfile& profile = Profile();
  Unbuilt("StarSystem.InitialiseStarCount");
  // The steps below read the profile (its user id for the file, reportedStatus and LoginType), so
  // it has to be filled first.
  profile.SetPlayerProfileData(sent.data);
  ChangedataOnDailyfreshlogin();
  fetchingDone = true;
  Files::Write(Of<Device>().DataFolder() + "/userdata.txt", ToJson(SetUserIds{profile.UserId()}));
  LogManager::Instance()->StartWritingLogs();
  CheckReportPlayerStatus();
  EventManager::Instance()->ExecuteEvent(EMenuUI::UPDATEKILLCOUNT);
  AppManager::Instance()->afterCollectingFreeEnergy();
  // The queue is tested first: without one the flag isn't touched and waits for a later profile.
  // With one the flag is cleared, so the next profile doesn't add the popups again by itself.
  if (auto queue = PopupOrderManager::Instance(); queue && std::exchange(addPopupsToList, false))
    queue->AddPopupsToList();
  if (std::exchange(startFTUE, false)) Unbuilt("FTUEManagerNew.CheckstartFTUE");
  if (Includes(profile.LoginType, ELoginType::APPLE)) AppManager::Instance()->appleName = profile.appleName;
}

void LoginManager::OnRequestGetUserProfileFailed(const CRestErrorResponse& reply) {
  Log::Warning("no profile: {} {}", reply.Status, reply.Problem);
  OfferRetry(reply);
  Unbuilt("PopupOrderManager.DisableUserMask");
}

// Nobody answered, and the server can't be reached.
void LoginManager::OfferRetry(const CRestErrorResponse& reply) {
  auto flow = ScreenFlow::Instance();
  bool isShown =
      flow->IsCurrentActivePop(EPopup::NOINTERNET) || flow->IsCurrentActivePop(EPopup::NoInternetRetry);
  // Status 0 also stands for an answer that couldn't be read, so the connection itself has to be
  // down as well.
  if (reply.Status == 0 && !isShown && !InternetReachability::Instance()->IsAvailable())
    flow->ShowPopup(EPopup::NOINTERNET);
}

// The server has booked today's reward already. Once there is a calendar to collect it from, it is held until
// then.
void LoginManager::ChangedataOnDailyfreshlogin() {
  if (AppManager::Instance()->DailyFreshLogin) Unbuilt("DailyRewardsManager");
}

void LoginManager::CheckReportPlayerStatus() {
  if (Profile().reportedStatus != kReported) return;
  // RestAPI counts this GET among the calls that change something and gives it a request number,
  // so that asking again after a lost answer is no second claim.
  RestAPI::Call(NetworkConstant::report_popup, "GET", KeepReply(this, &AppManager::reportedPlayerData),
                Handler(this, &LoginManager::Ignored));
}

// `done` runs only when the server has accepted the data; after a failure LoginChanged stays as it
// was.
void LoginManager::UpdateProfileOnServer(std::function<void()> done) {
  auto app = AppManager::Instance();
  PlayerProfile& profile = Profile();
  CPlayerProfileData data;
  data.name = profile.Name;
  data.image = std::to_string(profile.PhotoId());
  data.pImg = profile.ProfileImageData();
  data.country = StoredCountry();
  data.currentFrame = profile.currentFrame;
  // Apple's players go by the name that Apple has told, unless they have chosen one here.
  bool isChosen = std::exchange(app->isManualUpdateProfile, false);
  // With "P1" in the profile and "P2" from Apple, a name that wasn't chosen goes out as "P2" with
  // customName false, a chosen one as "P1" with customName true. The flag is used up by now, so
  // the next update counts as not chosen unless it is set again.
  if (Includes(profile.LoginType, ELoginType::APPLE)) {
    data.customName = isChosen;
    if (!isChosen && !app->appleName.empty()) data.name = app->appleName;
  }
  auto updated = [done = std::move(done)](const CRestResponse&) {
    AppManager::Instance()->PlayerOriginContry = StoredCountry();
    EventManager::Instance()->ExecuteEvent(EMenuUI::SETPROFILEPIC);
    EventManager::Instance()->ExecuteEvent(EMenuUI::SETFRAME);
    Of<Device>().Protected().Set(NameOf(EKey::COMP_PLAYER_1), Profile().Name.Get());
    Profile().LoginChanged = false;
    if (done) done();
  };
  RestAPI::Call(NetworkConstant::updateProfile, "POST", data, {this, updated},
                Handler(this, &LoginManager::OfferRetry));
}

void LoginManager::InteractWithDailyLoginReward() {
  CPlayerProfileData data;
  data.logRewPopUp = true;
  RestAPI::Call(NetworkConstant::updateProfile, "POST", data, Handler(this, &LoginManager::Ignore),
                Handler(this, &LoginManager::OfferRetry));
}

void LoginManager::GetIpCountryData() {
  std::string country = StoredCountry();
  // Both mean that no country is known: "null" is what StoredCountry gives for a missing entry. A
  // known country spares the lookup.
  if (!country.empty() && country != "null") {
    AppManager::Instance()->PlayerOriginContry = Profile().country = country;
    return UpdateCountryOnServer();
  }
  const std::string& address = AppManager::Instance()->GameConfigRef().start.ipCountryUrl;
  if (address.empty()) return UpdateCountryOnServer();
  // EAuthType::None keeps the session token away from this address, and the false at the end keeps
  // the address out of the log.
  RestAPI::CallWithFinalPath(address, "GET", {}, EAuthType::None, Handler(this, &LoginManager::OnCountry),
                             Handler(this, &LoginManager::Ignored), false);
}

void LoginManager::OnCountry(const CRestResponse& reply) {
  IPCountryData found;
  ReadJson(reply.Data, found);
  AppManager::Instance()->PlayerOriginContry = Profile().country = found.countryCode;
  // Has to be stored before UpdateCountryOnServer, which reads the country from storage and not
  // from the profile.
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
  // The deletion state comes with the login streak; without that there is nothing to check.
  if (!app->loginStreak) return;
  auto deletion = AccountDeleteHandler::Instance();
  deletion->IsAccountRevoked = false;
  deletion->Chek_AccountStatus(ACCOUNT_STATE(app->loginStreak->data.accDelState), true);
}

int LoginManager::GetCountryIndex(const std::string& code) const {
  auto& countries = AppManager::Instance()->Countrys.CountryDetails;
  auto found = std::ranges::find(countries, code, &CountryDetail::CountryCode);
  // 0 is both the first country and an unknown code: with IN and US in the list, "US" gives 1,
  // while "IN" and "XX" give 0.
  return found == countries.end() ? 0 : int(found - countries.begin());
}

std::string LoginManager::GetCountryCode(int index, const std::string& name) const {
  auto& countries = AppManager::Instance()->Countrys.CountryDetails;
  // An index counts only above 0; otherwise the name decides. In a list of two, index 1 gives the
  // second code and index 5 an empty text.
  if (index > 0) return size_t(index) < countries.size() ? countries[size_t(index)].CountryCode : "";
  if (name.empty()) return "null";
  auto found = std::ranges::find(countries, name, &CountryDetail::CountryName);
  return found == countries.end() ? "" : found->CountryCode;
}
