#include "phone/AdConsent.h"

#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "phone/BackKey.h"

COMPONENT(ConsentPage);

void AdConsent::Ask(std::function<void()> done) {
  if (auto page = Of<Templates>().Copy<ConsentPage>("ConsentPage", Of<Stage>().Kept()))
    page->done = std::move(done);
}

void ConsentPage::OnStart() {
  Of<BackKey>().KeepFor(*this, [] {});  // there is no way round an answer
  btnPersonal->onClick += Handler(this, &ConsentPage::AnswerPersonal);
  btnGeneral->onClick += Handler(this, &ConsentPage::AnswerGeneral);
  WaitUntilSeen();
}

// It comes by itself: whoever taps at that moment means what lay there before.
Routine ConsentPage::WaitUntilSeen() {
  constexpr double kSees = 0.5;
  Input::Blocked unseen;
  co_await Seconds(kSees);
}

void ConsentPage::End(ConsentAnswer answer) {
  Of<AdConsent>().answer = answer;
  Object().Destroy();
  if (auto tell = std::exchange(done, {})) tell();
}
