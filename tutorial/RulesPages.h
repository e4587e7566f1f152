#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "menu/MenuPage.h"

// The rules of the game, and the ways to those about doubles, chests and each other.
class howToPlayRules : public MenuPage {
 public:
  TEMPLATE_FIELDS(BtnMoreDOublingRules, BtnMoreChesrRules, BtnFairPlay, BtnShowMe, RectContent)

 private:
  void OnCreate() override;
  void OnEnable() override { RectContent->SetPosition(0); }
  Ref<Button> BtnMoreDOublingRules, BtnMoreChesrRules, BtnFairPlay, BtnShowMe;
  Ref<Scroll> RectContent;
};

// These only show their rules.
class DoubingRules : public MenuPage {};
class ChestRuleScreen : public MenuPage {};
