#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

struct CityData;

// The letter of thanks from a finished city: it flies out of the book and opens.
class EnvelopeFliesOut : public Component {
 public:
  void EnvelopMovingAnim(const SceneObject& from, const CityData& city);
  void HideEnvelopMsg();
  bool IsOpen() const { return EnvelopMoving->IsShown() || EnvelopeReceiveMgs->IsShown(); }
  TEMPLATE_FIELDS(EnvelopMoving, envelopImage, goTo, EnvelopeReceiveMgs, letter, TextHelpMsg, TextYourTruly,
                  HelpButton)

 private:
  void OnCreate() override;
  void OnEnable() override { HideEnvelopMsg(); }
  void ShowEnvelopMsg();

  Ref<SceneObject> EnvelopMoving, goTo, EnvelopeReceiveMgs, letter;
  Ref<Image> envelopImage;
  Ref<::Text> TextHelpMsg, TextYourTruly;
  Ref<Button> HelpButton;
};
