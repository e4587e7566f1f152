#pragma once

#include "engine/ui/Button.h"

// One of the five places in the menu's footer; its number is that of its screen. The open one is golden and
// stands out.
class ButtonUIEffect : public Component {
 public:
  void SetSelected(bool selected);
  Event<>& OnClick() { return Get<Button>()->onClick; }

  int index = 0;
  TEMPLATE_FIELDS(index, chosen, icon)

 private:
  bool isSelected = false;
  Ref<SceneObject> chosen, icon;
};
