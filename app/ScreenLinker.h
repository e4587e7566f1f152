#pragma once

#include <string>

#include "app/EPopup.h"
#include "engine/core/Component.h"
#include "engine/ui/Animator.h"

// An opening and a closing animation: what screens and popups have in common.
class AnimatedPanel : public Component {
 public:
  Ref<Animator> animator;
  std::string inAnimTrigger, outAnimTrigger;  // empty for none
  bool InAnimExists() const { return animator && !inAnimTrigger.empty(); }
  bool OutAnimExists() const { return animator && !outAnimTrigger.empty(); }
  OPTIONAL_FIELDS(animator, inAnimTrigger, outAnimTrigger)

 protected:
  // Sets the trigger and waits until the state that follows has run once.
  Routine PlayAnim(std::string trigger, std::string logLine);
};

// Every screen has one.
class ScreenLinker : public AnimatedPanel {
 public:
  Ref<ScreenLinker> prevScreen;  // what was shown when this one came
  Routine PlayInAnim();
  Routine PlayOutAnim();
};

// What the back key does while a popup is on top: closes it, leaves it to the popup's `onBack`, or only says
// in a toast that it does nothing.
enum class BackKey { Close, Own, Toast };
ENUM_NAMES(BackKey, Close, Own, Toast)

// Every popup has one; it is how a popup closes itself. A popup is a template, a class, and its texts in one
// table:
//
//   <template name="RefundPopup">
//     <popup id="REFUNDPOPUP" size="860 640" title="menu.refund">
//       <component type="CRefundPopup"/>
//       <text term="menu.refund-text" size="720 190"/>
//       <button name="OkayBtn" mood="go" term="ui.ok" size="380 140" anchor="bottom" pos="0 60"/>
//     </popup>
//   </template>
//
//   class CRefundPopup : public Component {
//    public:
//     Ref<Button> OkayBtn;
//     TEMPLATE_FIELDS(OkayBtn)
//
//    private:
//     void OnCreate() override { OkayBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose); }
//   };
//
// ScreenFlow::Instance()->ShowPopup(EPopup::REFUNDPOPUP) opens it. One that should open by itself when the
// player comes to the menu says so next to its COMPONENT: see InPopupOrder.
class PopupLinker : public AnimatedPanel {
 public:
  EPopup id = EPopup(-1);  // under which anybody can open it
  BackKey back = BackKey::Close;
  bool stays = false;  // others can't close it: the player must read it
  OPTIONAL_FIELDS_BESIDE(AnimatedPanel, id, back, stays)

  Routine PlayInAnim();
  Routine PlayOutAnim(Ref<SceneObject> popup);
  // Closes this popup with its animation.
  void PopupClose();
  // Closes that popup, normally this one's own object, wherever it lies in the stack.
  void CurrentPopupClose(SceneObject& popup);
  // On its way out, where it neither begins anew nor hears the back key.
  bool IsClosing() const { return closing.IsRunning(); }
  // The back key, for a popup that sees to it itself.
  Event<> onBack;
  // It is gone, however that came about.
  Event<EPopup> onClosed;

 private:
  void OnEnable() override;
  void OnDestroy() override { onClosed(id); }
  void Close(SceneObject& popup);
  Routine closing;
};
