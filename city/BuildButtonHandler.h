#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// On the button that leads to the city: what is being built there, how far it has come, and for how many
// reasons it is worth going.
class BuildButtonHandler : public Component {
 public:
  TEMPLATE_FIELDS(Obj_Notification, Text_Count, buildBtnGlowEffect, imgCityBuild, business, progress,
                  progressText)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Show();
  void ShowPicture(int businessSequence);

  Ref<SceneObject> Obj_Notification, buildBtnGlowEffect, business;
  Ref<::Text> Text_Count, progressText;
  Ref<Image> imgCityBuild, progress;
  int pictured = -1;
};
