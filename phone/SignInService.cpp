/*
 * Plays the part of the sign-in services with a fixed list of people. SignIn opens a SignInPage,
 * whose Ask makes a row for each person; pressing one builds the account with AccountOf and passes
 * it to End, which closes the page and answers. Cancelling, failing and the back key all answer
 * with no account. SignInAgain, FriendsOf and Shown work from the same list without a page.
 */
#include "phone/SignInService.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/SignInPicture.h"
#include "base/SignInToken.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "phone/BackKey.h"

COMPONENT(SignInPage);

namespace {

std::string TitleOf(const std::string& provider) {
  // Whatever is neither Facebook nor Google gets Apple's title.
  return provider == "facebook" ? "Facebook" : provider == "google" ? "Google" : "Apple";
}

}  // namespace

const std::vector<SignInService::Person>& SignInService::People() {
  // Made once and kept until the program ends, so pointers and references to a person stay valid;
  // Shown and the rows of the page rely on that.
  static const std::vector<Person> people = {
      {"Amira Haddad", "100200300401", "amira.7f21", 3},
      {"Diego Ramos", "100200300402", "diego.9c44", 8},
      {"Yuki Tanaka", "100200300403", "yuki.1b80", 13},
      {"Noah Berg", "100200300404", "noah.5e63", 18},
  };
  return people;
}

SocialAccount SignInService::AccountOf(const Person& person, const std::string& provider) const {
  // Google and Apple share one id, so the provider has to go into the token to tell their accounts
  // apart.
  std::string id = provider == "facebook" ? person.facebook : person.other;
  // Facebook's pictures go by their owner's id, and Apple has none.
  std::string picture = provider == "facebook" ? id : "";
  if (provider == "google") picture = std::string(kSignInPictures) + id;
  return {id, person.name, picture, SignInToken(provider, id, secret)};
}

std::vector<std::string> SignInService::FriendsOf(const std::string& facebookId) {
  std::vector<std::string> friends;
  // Without this an empty id would match nobody below and get everybody as a friend.
  if (facebookId.empty()) return friends;
  for (auto& person : People())
    if (person.facebook != facebookId) friends.push_back(person.facebook);
  return friends;
}

const SignInService::Person* SignInService::Shown(const std::string& picture) {
  // The two forms that AccountOf gives out: the bare id for Facebook, the prefix with the id for
  // Google. An empty picture, as with Apple, matches neither.
  for (auto& person : People())
    if (picture == person.facebook || picture == std::string(kSignInPictures) + person.other) return &person;
  return nullptr;
}

void SignInService::SignIn(const std::string& provider, Done done) {
  if (auto page = Of<Templates>().Copy<SignInPage>("SignInPage", Of<Stage>().Kept()))
    return page->Ask(provider, std::move(done));
  // No page could be made, so the caller hears at once that nobody signed in.
  done({});
}

std::optional<SocialAccount> SignInService::SignInAgain(const std::string& provider,
                                                        const std::string& id) const {
  // Compares the id that this provider would give, so a Facebook id finds nobody under "google".
  // The account is built anew, token included.
  for (auto& person : People())
    if (auto account = AccountOf(person, provider); account.id == id) return account;
  return std::nullopt;
}

void SignInPage::Ask(const std::string& provider, SignInService::Done answer) {
  done = std::move(answer);
  heading->Set(TitleOf(provider));
  btnCancel->onClick += Handler(this, &SignInPage::EndWithNobody);
  btnFail->onClick += Handler(this, &SignInPage::EndWithNobody);
  Of<BackKey>().KeepFor(*this, [this] { EndWithNobody(); });
  for (auto& someone : SignInService::People()) {
    SceneObject& row = *Of<Templates>().Copy(person, *people);
    // The row is named by the first word of the name, or by all of it when there is no space.
    row.SetName(someone.name.substr(0, someone.name.find(' ')));
    row.GetBelow<::Text>()->Set(someone.name);
    // Two digits, as the pictures are named: face 3 is "people/03".
    row.FindBelow("face")->Get<Image>()->SetArt(fmt::format("people/{:02}", someone.face));
    // The person is held by reference, as the list outlives the page; the provider is copied, as
    // the caller's text may be gone by the time of the press.
    row.Get<Button>()->onClick += HandlerOf<>(
        this, [this, &someone, provider] { End(Of<SignInService>().AccountOf(someone, provider)); });
  }
}

void SignInPage::End(const std::optional<SocialAccount>& account) {
  // Emptied before the answer is given, so that pressing two rows, or a row and the back key,
  // answers once.
  auto answer = std::exchange(done, {});
  Object().Destroy();
  if (answer) answer(account);
}
