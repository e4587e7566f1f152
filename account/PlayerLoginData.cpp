// What LoginManager sends with a login.

#include "account/AccountNotices.h"
#include "account/LoginManager.h"
#include "account/LoginRecords.h"
#include "account/PlayerSession.h"
#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "app/Utils.h"
#include "engine/Device.h"
#include "net/PlayerProfile.h"

namespace {

// A sign-in from the settings goes on with the player's own id, except after a change of accounts.
bool KeepsAccount() {
  auto& store = Of<Device>().Protected();
  bool hasChanged = store.GetInt(kChangesAccount) == 1;
  store.Set(kChangesAccount, 0);
  return !hasChanged && std::exchange(OfPlayer<PlayerSession>().IsLoginSettings, false);
}

}  // namespace

CPlayerLoginData LoginManager::GetPlayerLoginData() {
  const PlayerProfile& profile = ThePlayer();
  auto& session = OfPlayer<PlayerSession>();
  auto& store = Of<Device>().Protected();
  CPlayerLoginData body;
  body.name = profile.Name;
  body.deviceId = Utils::GetDeviceID() + "0";
  body.appleName = session.appleNameFromSDK;
  body.buildVersion = Of<Device>().version;
  body.deviceType = Utils::GetPlatfromCode();
  body.fcmToken = store.GetText("fcmtoken", "Test");
  body.RC = referalId;
  body.lastSession = profile.AuthToken;
  body.deviceInfo = {Utils::GetDeviceModel(), Utils::GetDeviceRAM(), Utils::GetDeviceOS(),
                     Utils::GetDeviceGPUName()};
  // Whoever changes over to another account takes no picture along.
  if (!Of<AccountNotices>().isSwitchLogin)
    body.pImg = profile.LoginType == ELoginType::APPLE ? std::to_string(profile.PhotoId())
                                                       : profile.ProfileImageData();

  switch (LoginProviderOf(profile)) {
    case ELoginType::FACEBOOK:
      body.facebookId = profile.FacebookID;
      body.fbToken = profile.facebookToken;
      break;
    case ELoginType::GOOGLE:
      body.googleId = profile.googleID;
      body.googleToken = profile.googleToken;
      break;
    case ELoginType::APPLE:
      if (body.name.empty()) body.name = GetRandomUserId();
      body.appleId = profile.appleID;
      body.appleToken = profile.appleToken;
      break;
    default:
      break;
  }
  auto signIn = SocialSignIn::With(LoginProviderOf(profile));
  body.isSilent = signIn && !std::exchange(signIn->isChosen, false);
  if (KeepsAccount()) body.userId = profile.UserId();
  return body;
}
