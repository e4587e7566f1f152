#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

struct CityData;

// The letter of thanks from a finished city, with what it has brought: it flies out of the book and opens.
class EnvelopeFliesOut : public Component {
 public:
  void EnvelopMovingAnim(const SceneObject& from, const CityData& city);
  void HideEnvelopMsg();
  bool IsOpen() const { return EnvelopMoving->IsShown() || EnvelopeReceiveMgs->IsShown(); }
  TEMPLATE_FIELDS(EnvelopMoving, envelopImage, goTo, EnvelopeReceiveMgs, letter, TextHelpMsg, reward,
                  rewardIcon, TextRewardCount, TextYourTruly, HelpButton)

 private:
  void OnCreate() override;
  void OnEnable() override { HideEnvelopMsg(); }
  void ShowEnvelopMsg();

  Ref<SceneObject> EnvelopMoving, goTo, EnvelopeReceiveMgs, letter, reward;
  Ref<Image> envelopImage, rewardIcon;
  Ref<::Text> TextHelpMsg, TextRewardCount, TextYourTruly;
  Ref<Button> HelpButton;
};
