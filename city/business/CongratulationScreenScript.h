/*
 * Declares a screen that starts its sounds on enable and ends their loop on disable, and that gets
 * its button, text and images from a template.
 */
#pragma once

#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// A finished business is celebrated until the player taps.
class CongratulationScreenScript : public Component {
 public:
  TEMPLATE_FIELDS(BtnTapToStart, businessIcon, businessName, people)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void PlayOn();
  void ReadyForNextIsland();

  Ref<Button> BtnTapToStart;
  Ref<Image> businessIcon;
  Ref<::Text> businessName;
  std::vector<Ref<Image>> people;
};
