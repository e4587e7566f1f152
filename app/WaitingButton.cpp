/*
 * Swaps a button's content for a spinner once a wait has lasted half a second; a shorter wait
 * cancels the pending call and shows none.
 */
#include "app/WaitingButton.h"

#include "engine/template/Templates.h"

COMPONENT(WaitingButton);

void WaitingButton::SetWaiting(bool isWaiting) {
  constexpr double kNoticed = 0.5;
  if (std::exchange(waits, isWaiting) == isWaiting) return;
  CancelCalls(&WaitingButton::ShowSpinner);
  if (isWaiting) return CallLater(kNoticed, &WaitingButton::ShowSpinner);
  content->Show();
  spinner->Hide();
}

void WaitingButton::ShowSpinner() {
  content->Hide();
  spinner->Show();
}
