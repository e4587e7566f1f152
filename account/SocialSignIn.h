#pragma once

#include <optional>

#include "engine/StoredValue.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"
#include "net/RestAPI.h"
#include "phone/SignInService.h"

struct PlayerProfile;

// Whether a login type includes a provider: FACEBOOK_AND_GOOGLE both of them.
bool Includes(ELoginType type, ELoginType provider);
// Whether the player has more than a guest's account.
bool IsSignedIn();
// Whether Facebook is one of their ways in.
bool IsOnFacebook();
// The provider whose account the player logs in with: one of the two that an account may have.
ELoginType LoginProviderOf(const PlayerProfile& profile);

// Signing in with an account from elsewhere. All providers go the same way: the service says who it is, the
// game server whether that account may be used here, and then the login follows.
class SocialSignIn : public Component {
  // What the phone's service, the preferences and the analytics call the provider.
  struct Names {
    const char *service, *isLoggedIn, *userName, *picture, *isCounted, *event;
  };

 public:
  static Ref<SocialSignIn> With(ELoginType provider);

  // Shows the service's page; an account that the player already uses here signs in silently.
  void Login();
  void LoginSilently();
  // The sign-in whose account waits until the player has said whether to play with it; null when none does.
  // Until then nothing of that account is kept on this device.
  static Ref<SocialSignIn> Offered();
  // The player plays with the offered account from the next login on.
  void AcceptOffer();
  // Forgets the accounts of the other providers: from now on this one is the player's only one.
  void LogoutOthers();
  // The player signed in with Facebook and with another provider: both now lead into the same account.
  static void CombineWithFacebook();
  void DropOffer();
  // The account turns out to be another player's: this one goes on by their other provider, or as a guest.
  void GoOnWithout();
  // Forgets the account on this device.
  void Logout();
  // The player leaves the account, by whatever way they came. From now on the start asks how to sign in.
  static void LogoutAll();
  // Leaves the other of two providers as the player's only one.
  void BindAccountLogout();
  // The picture that came with the account; empty without one.
  std::string Picture() const { return isLoggedIn ? picture.Get() : ""; }
  // From the opening of the page until the game server has let the player in.
  bool IsWorking() const;

  const ELoginType provider;
  StoredValue<bool> isLoggedIn;
  bool isChosen = false;  // the player has just signed in with it: the next login may change the account

 protected:
  SocialSignIn(ELoginType provider, const Names& names)
      : provider(provider),
        isLoggedIn(names.isLoggedIn),
        userName(names.userName),
        picture(names.picture),
        isCounted(names.isCounted),
        service(names.service),
        event(names.event) {}

 private:
  struct Offer {
    SocialAccount account;
    bool isSilent = false;
  };
  // Google's and Apple's accounts lie in one place of the profile: each takes the other's.
  Ref<SocialSignIn> Rival() const;
  void OnAnswer(const std::optional<SocialAccount>& account, bool isSilent);
  void ValidateOrLogIn();
  static SignInService& Service();
  void Validate();
  void OnValidated(const CRestResponse& reply);
  void OnRefused(const CRestErrorResponse& reply);
  void Fail();
  static void TakeNameAndPicture();
  StoredValue<std::string>& Id() const;
  StoredValue<std::string>& Token() const;

  StoredValue<std::string> userName, picture;
  StoredValue<bool> isCounted;  // the first sign-in was told to the analytics
  const char *service, *event;
  bool isAsking = false;  // the service, or the server about the account
  std::optional<Offer> offer;
};

class FacebookHandler : public SocialSignIn {
 public:
  FacebookHandler()
      : SocialSignIn(ELoginType::FACEBOOK, {"facebook", "IsFbLoggedIn", "FBProfileName", "FBPicture",
                                            "Ftue_FB_login", "ftue_login_facebook"}) {}
};
class GoogleSignInManager : public SocialSignIn {
 public:
  GoogleSignInManager()
      : SocialSignIn(ELoginType::GOOGLE, {"google", "IsGoogleLoggedIn", "GoogleProfileName", "GoogleImageURL",
                                          "Ftue_Google_login", "ftue_login_google"}) {}
};
class AppleSignInManager : public SocialSignIn {
 public:
  AppleSignInManager()
      : SocialSignIn(ELoginType::APPLE, {"apple", "IsAppleLoggedIn", "AppleName", "ApplePicture",
                                         "Ftue_Apple_login", "ftue_login_ios"}) {}
};
