#pragma once

#include "app/GenericEconomyHeaderController.h"
#include "app/Speech.h"
#include "engine/ui/Button.h"
#include "match_ui/ResultStage.h"

// The end of the practice match. The first time it brings the player some bricks for their city.
class FtueResultScreen : public Component {
 public:
  TEMPLATE_FIELDS(stage, header, speech, obj2pButtonsHolder, Menu_Btn, btnRematch, btnShare)

 private:
  void OnCreate() override;
  void OnEnable() override;
  // The ways on, when all have seen who has won.
  void ShowButtons();

  Ref<ResultStage> stage;
  Ref<GenericEconomyHeaderController> header;
  Ref<Speech> speech;
  Ref<SceneObject> obj2pButtonsHolder;
  Ref<Button> Menu_Btn, btnRematch, btnShare;
};
