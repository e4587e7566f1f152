#pragma once

#include "app/Singleton.h"
#include "engine/StoredValue.h"
#include "net/LoginTypes.h"
#include "net/RestAPI.h"
#include "phone/SignInService.h"

struct PlayerProfile;

// Whether a login type includes a provider: FACEBOOK_AND_GOOGLE both of them.
bool Includes(ELoginType type, ELoginType provider);
// The provider whose account the player logs in with: one of the two that an account may have.
ELoginType LoginProviderOf(const PlayerProfile& profile);

// Signing in with an account from elsewhere. All providers go the same way: the service says who it is, the
// game server whether that account may be used here, and then the login follows.
class SocialSignIn : public Component {
 public:
  static Ref<SocialSignIn> With(ELoginType provider);

  // Shows the service's page; an account that the player already uses here signs in silently.
  void Login();
  void LoginSilently();
  // Forgets the account on this device.
  void Logout();
  // Leaves the other of two providers as the player's only one.
  void BindAccountLogout();

  const ELoginType provider;
  StoredValue<bool> isLoggedIn;
  bool isWorking = false;  // the page is open, or the server is being asked

 protected:
  SocialSignIn(ELoginType provider, const char* isLoggedInKey, const char* service)
      : provider(provider), isLoggedIn(isLoggedInKey), service(service) {}

 private:
  // What the player had before, in case that the server refuses the account.
  struct Before {
    ELoginType type = ELoginType::NONE;
    std::string id, token;
    bool isLoggedIn = false;
  };
  void OnAnswer(const std::optional<SocialAccount>& account, bool failed);
  void Validate();
  void OnValidated(const CRestResponse& reply);
  void OnRefused(const CRestErrorResponse& reply);
  void Fail();
  StoredValue<std::string>& Id() const;
  StoredValue<std::string>& Token() const;

  const char* service;
  Before before;
};

class FacebookHandler : public SocialSignIn {
 public:
  FacebookHandler() : SocialSignIn(ELoginType::FACEBOOK, "IsFbLoggedIn", "facebook") {}
};
class GoogleSignInManager : public SocialSignIn {
 public:
  GoogleSignInManager() : SocialSignIn(ELoginType::GOOGLE, "IsGoogleLoggedIn", "google") {}
};
class AppleSignInManager : public SocialSignIn {
 public:
  AppleSignInManager() : SocialSignIn(ELoginType::APPLE, "IsAppleLoggedIn", "apple") {}
};
