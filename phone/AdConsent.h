#pragma once

#include <functional>

#include "engine/StoredValue.h"
#include "engine/ui/Button.h"

enum class ConsentAnswer { None, Personal, General };
ENUM_NAMES(ConsentAnswer, None, Personal, General)

// Asks the player, on behalf of all ad networks, what ads may know of them, and keeps the answer on the
// device. Here the game draws the page that such a service would show.
class AdConsent {
 public:
  // Whether nobody has answered yet, so that the page has to be shown.
  bool IsDue() const { return answer == ConsentAnswer::None; }
  // Shows the page; again for whoever wants to change their mind.
  void Ask(std::function<void()> done);

  // Ads may be asked for: after an answer, whatever it is.
  bool AllowsAds() const { return !isForbidden && !IsDue(); }
  bool AllowsPersonal() const { return answer == ConsentAnswer::Personal; }

  StoredValue<ConsentAnswer> answer{"AdConsent"};
  bool isForbidden = false;  // no ads at all, whatever the player says
};

// The page itself. It goes only with an answer.
class ConsentPage : public Component {
 public:
  std::function<void()> done;
  Ref<Button> btnPersonal, btnGeneral;
  TEMPLATE_FIELDS(btnPersonal, btnGeneral)

 private:
  void OnStart() override;
  Routine WaitUntilSeen();
  void AnswerPersonal() { End(ConsentAnswer::Personal); }
  void AnswerGeneral() { End(ConsentAnswer::General); }
  void End(ConsentAnswer answer);
};
