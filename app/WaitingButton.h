#pragma once

#include "engine/core/Component.h"
#include "engine/template/Fields.h"

// On a button that asks the server: what stands in its `content` makes room for a spinner when the answer
// takes longer than one notices.
class WaitingButton : public Component {
 public:
  void SetWaiting(bool isWaiting);
  bool IsWaiting() const { return waits; }
  TEMPLATE_FIELDS(content, spinner)

 private:
  void ShowSpinner();
  Ref<SceneObject> content, spinner;
  bool waits = false;
};
