#pragma once

#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "menu/MenuPage.h"

// What the lion makes of the stars; each is a trigger of its animator.
enum class ERateUsState { IDLE, ONESTAR, TWOSTAR, THREESTAR, FOURSTAR, FIVESTAR };
ENUM_NAMES(ERateUsState, IDLE, ONESTAR, TWOSTAR, THREESTAR, FOURSTAR, FIVESTAR)

// One to five stars. Who likes the game is led to its page in the store, who doesn't to a letter.
class RateUsScript : public MenuPage {
 public:
  // Victories lead to the question, once.
  static void CountWin();
  TEMPLATE_FIELDS(rateButton, submitBtn, characterAnimController, mood)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Rate(int stars);
  void Submit();

  std::vector<Ref<Button>> rateButton;  // in the order of the stars
  Ref<Button> submitBtn;
  Ref<Animator> characterAnimController;
  Ref<::Text> mood;
  int rateIndex = 0;  // stars chosen
  bool isWriting = false;
};
