#pragma once

#include <vector>

#include "chests/ChestReveal.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Particles.h"

class CardReward;
class GenericEconomyHeaderController;

// The screen behind ChestReveal.
class ChestRevealScreen : public Component {
 public:
  void Add(const ChestReveal& reveal);
  bool IsClosing() const { return reveals.empty(); }
  TEMPLATE_FIELDS(card, title, chest, closed, open, light, starEffect, fireworks, cards, info, hint, left,
                  leftCount, touch, claimBtn)

 private:
  void OnCreate() override;
  void OnDestroy() override;
  Routine Play();
  Routine Tapped();
  void Tap() { isTapped = true; }
  void Fill();
  void Reveal(CardReward& next);
  void ShowLeft(size_t count);
  void ShowTapInfo() { info->Show(); }
  void ShowAll();
  void ClaimReward();
  void OnLanded();
  void End();

  const ChestReveal& Current() const { return reveals.front(); }
  std::vector<ChestReveal> reveals;  // the first is the one that is shown
  std::vector<Ref<CardReward>> shown;
  bool isTapped = false, isClaimed = false;
  int inTheAir = 0;
  Ref<GenericEconomyHeaderController> header;

  std::string card;  // the template of a card
  Ref<::Text> title, hint, leftCount;
  Ref<Animator> chest;
  Ref<Image> closed, open;
  Ref<Fader> light;
  Ref<Particles> starEffect;
  Ref<SceneObject> cards, info, left, fireworks;
  Ref<Button> touch, claimBtn;
};
