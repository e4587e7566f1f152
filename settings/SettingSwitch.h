#pragma once

#include "app/PreferenceKeys.h"
#include "engine/ui/Button.h"

// A button that switches one setting, in the menu and during a match: green while it is on, with a stroke
// through it while it is off.
class SettingSwitch : public Component {
 public:
  EKey key = EKey::MUSIC;
  TEMPLATE_FIELDS(key, stroke)

 private:
  void OnCreate() override;
  void OnEnable() override { Show(); }
  void Toggle();
  void Show();
  Ref<SceneObject> stroke;
};
