#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "settings/MenuPage.h"

// The rules of the game, and the ways to the pages about doubles and chests.
class howToPlayRules : public MenuPage {
 public:
  TEMPLATE_FIELDS(BtnMoreDOublingRules, BtnMoreChesrRules, RectContent)

 private:
  void OnCreate() override;
  void OnEnable() override { RectContent->SetPosition(0); }
  Ref<Button> BtnMoreDOublingRules, BtnMoreChesrRules;
  Ref<Scroll> RectContent;
};

// These only show their rules.
class DoubingRules : public MenuPage {};
class ChestRuleScreen : public MenuPage {};
