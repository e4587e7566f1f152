#include "app/ScreenLinker.h"

#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "engine/ui/Visual.h"

COMPONENT(ScreenLinker);
COMPONENT(PopupLinker);

Routine AnimatedPanel::PlayAnim(std::string trigger, std::string logLine) {
  animator->SetTrigger(trigger);
  // A hidden one would stand still for ever.
  co_await Until(
      [this] { return !animator || !animator->Object().IsActive() || animator->NormalizedTime() >= 1; });
  Log::Info("{}", logLine);
}

Routine ScreenLinker::PlayInAnim() {
  if (InAnimExists()) co_await PlayAnim(inAnimTrigger, "In Over");
}
Routine ScreenLinker::PlayOutAnim() {
  if (OutAnimExists()) co_await PlayAnim(outAnimTrigger, "Out Over");
}
// One that is a part of a screen comes in with it; the others are brought in by whoever opens them.
void PopupLinker::OnEnable() {
  if (InAnimExists() && Object().GetAbove<ScreenLinker>()) animator->SetTrigger(inAnimTrigger);
}

Routine PopupLinker::PlayInAnim() {
  if (InAnimExists()) co_await PlayAnim(inAnimTrigger, "In Over");
}

// Whoever goes on to what it lay over needn't wait until it is gone.
Routine PopupLinker::PlayOutAnim(Ref<SceneObject> popup) {
  Input::Blocked aroundLastTap(0);
  if (auto fader = popup->Get<Fader>()) fader->touchable = false;
  if (OutAnimExists()) co_await PlayAnim(outAnimTrigger, "Out Over");
  co_await FrameEnd();
  auto flow = ScreenFlow::Instance();
  if (flow && popup) flow->PopupOutAnimCompleted(*popup);
}

void PopupLinker::Close(SceneObject& popup) {
  if (!IsClosing()) closing = PlayOutAnim(&popup);
}

void PopupLinker::PopupClose() {
  if (auto flow = ScreenFlow::Instance()) flow->ForgetCurrentPopup();
  if (Object().IsActive()) Close(Object());
  Log::Info("Closing Popup = {}", Object().Name());
}

void PopupLinker::CurrentPopupClose(SceneObject& popup) {
  auto flow = ScreenFlow::Instance();
  if (flow) flow->ForgetCurrentPopup();
  if (popup.IsActive())
    Close(popup);
  else if (flow)
    flow->PopupOutAnimCompleted(popup);
}
