#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/Button.h"

// An account that a player has elsewhere, as the service that keeps it tells after a sign-in.
struct SocialAccount {
  std::string id, name, picture, token;
};

// Signs in with accounts from elsewhere: "facebook", "google" or "apple". On a phone each service shows a
// page of its own; here the game draws one, with a few people to choose from.
class SignInService {
 public:
  // None when the player went back, or when it failed.
  using Done = std::function<void(const std::optional<SocialAccount>&)>;
  void SignIn(const std::string& provider, Done done);
  // Without a page, for somebody who signed in here before.
  std::optional<SocialAccount> SignInAgain(const std::string& provider, const std::string& id) const;

  std::string secret;  // proves to the game server that the service has seen its user

  struct Person {
    std::string name, facebook, other;
    int face;
  };
  static const std::vector<Person>& People();
  // The ids at Facebook of whoever is a friend there: all of them know each other. Nobody's without an id.
  static std::vector<std::string> FriendsOf(const std::string& facebookId);
  // Whose picture that is, as SocialAccount names it; null for anything else.
  static const Person* Shown(const std::string& picture);
  SocialAccount AccountOf(const Person& person, const std::string& provider) const;
};

// The page itself.
class SignInPage : public Component {
 public:
  void Ask(const std::string& provider, SignInService::Done done);
  TEMPLATE_FIELDS(heading, people, btnCancel, btnFail, person)

 private:
  void End(const std::optional<SocialAccount>& account);
  void EndWithNobody() { End({}); }

  Ref<::Text> heading;
  Ref<SceneObject> people;
  Ref<Button> btnCancel, btnFail;
  std::string person;  // the template of one row
  SignInService::Done done;
};
