#pragma once

#include <string>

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

// Every popup has one; it is how a popup closes itself.
class PopupLinker : public AnimatedPanel {
 public:
  Routine PlayInAnim();
  Routine PlayOutAnim(Ref<SceneObject> popup);
  // Closes this popup with its animation.
  void PopupClose();
  // Closes that popup, normally this one's own object, wherever it lies in the stack.
  void CurrentPopupClose(SceneObject& popup);
  // The back key, for a popup that sees to it itself.
  Event<> onBack;

 private:
  void OnEnable() override;
  void Close(SceneObject& popup);
  Routine closing;
};
