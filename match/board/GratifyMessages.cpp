/*
 * Runs each banner as a timed routine of its own; with the default delays it takes 0.2 + 0.2 + 1 +
 * 0.2 = 1.6 seconds until `complete` is called.
 */
#include "match/board/GratifyMessages.h"

#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(GratifyMessages);

void GratifyMessages::OnInstance() {
  for (auto& banner : msg) banner->Hide();
}

void GratifyMessages::Show(EGratifyMsg message, std::function<void()> complete, double startDelay) {
  Pop(message, std::move(complete), startDelay);
}

Routine GratifyMessages::Pop(EGratifyMsg message, std::function<void()> complete, double startDelay) {
  constexpr double kChange = 0.2;
  // Counted before the delay, so IsShowing() is already true while the banner waits.
  ++showing;
  co_await Seconds(startDelay);
  SceneObject& banner = *msg.at(size_t(message));
  banner.Show();
  banner.SetScale(0);
  ScaleTo(banner, 1, kChange).With(Ease::OutBack);
  co_await Seconds(kChange + waitDelay);
  ScaleTo(banner, 0, kChange).With(Ease::InBack);
  co_await Seconds(kChange);
  banner.Hide();
  --showing;
  if (complete) complete();
}
