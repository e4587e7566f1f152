/*
 * Builds the body of a login request from the profile, the session, the device and the
 * preferences. Asking for it also uses up marks: ComingFromSwitchLogin is cleared each time, and
 * IsLoginSettings once it has been followed. A second call can therefore give a body without the
 * user id, so build it once for each login and keep it.
 */
#include "account/AccountNotices.h"
#include "account/SocialSignIn.h"
#include "app/OfPlayer.h"
#include "app/Utils.h"
#include "engine/Device.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/PlayerSession.h"

CPlayerLoginData PlayerProfile::GetPlayerLoginData() const {
  auto& session = OfPlayer<PlayerSession>();
  auto login = LoginManager::Instance();
  auto& store = Of<Device>().Protected();
  CPlayerLoginData body;
  body.name = Name;
  body.deviceId = Utils::GetDeviceID() + "0";
  body.appleName = session.appleNameFromSDK;
  body.buildVersion = Of<Device>().version;
  body.deviceType = Utils::GetPlatfromCode();
  body.fcmToken = store.GetText("fcmtoken", "Test");
  body.RC = login->referalId;
  body.deviceInfo = {Utils::GetDeviceModel(), Utils::GetDeviceRAM(), Utils::GetDeviceOS(),
                     Utils::GetDeviceGPUName()};
  // Whoever changes over to another account takes no picture along.
  if (!Of<AccountNotices>().isSwitchLogin)
    body.pImg = LoginType == ELoginType::APPLE ? std::to_string(PhotoId()) : ProfileImageData();

  // At most one provider's id and token are filled in, even if the account is bound to two.
  switch (LoginProviderOf(*this)) {
    case ELoginType::FACEBOOK:
      body.facebookId = FacebookID;
      body.fbToken = facebookToken;
      break;
    case ELoginType::GOOGLE:
      body.googleId = googleID;
      body.googleToken = googleToken;
      break;
    case ELoginType::APPLE:
      // Apple's case alone replaces an empty name, with a random id.
      if (body.name.empty()) body.name = login->GetRandomUserId();
      body.appleId = appleID;
      body.appleToken = appleToken;
      break;
    default:
      break;
  }
  // A sign-in from the settings goes on with the player's own id, except after a change of accounts.
  bool hasChanged = store.GetInt("ComingFromSwitchLogin") == 1;
  // Cleared only after it was read above, so a change of accounts holds back the user id for one
  // body and not for the next.
  store.Set("ComingFromSwitchLogin", 0);
  bool isFromSettings = !hasChanged && session.IsLoginSettings;
  if (isFromSettings) body.userId = UserId();
  if (isFromSettings) session.IsLoginSettings = false;
  return body;
}
