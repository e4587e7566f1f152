#pragma once

#include "engine/ui/Button.h"

// A picture or a frame to choose in the profile's editor.
class ProfileChoice : public Component {
 public:
  void ShowPicture(const std::string& pImg);
  void ShowFramed(const std::string& pImg, int frameId);
  void SetChosen(bool on);
  Ref<Button> button;
  TEMPLATE_FIELDS(button, glow, picture, rim, tick)

 private:
  Ref<SceneObject> glow, tick;
  Ref<Image> picture, rim;
};
