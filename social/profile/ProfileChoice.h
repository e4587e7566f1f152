#pragma once

#include "engine/ui/Button.h"

// A picture or a frame to choose in the profile's editor.
class ProfileChoice : public Component {
 public:
  // One that came with a sign-in tells from where once it is chosen.
  void ShowPicture(const std::string& pImg, const char* from = nullptr);
  void ShowFramed(const std::string& pImg, int frameId);
  void SetChosen(bool on);
  Ref<Button> button;
  TEMPLATE_FIELDS(button, glow, picture, rim, tick, source)

 private:
  Ref<SceneObject> glow, tick;
  Ref<Image> picture, rim, source;
};
