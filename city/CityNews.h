#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// What has changed in the city, told once to players who knew it before. They are led to it from home
// (`IntroduceNewChanges`), and here through a few pages; whoever leaves before the last one sees them again
// at the next visit.

// The greeting before the pages.
class MigrationMapChanges : public Component {
 public:
  TEMPLATE_FIELDS(tapToskipTextBtn)

 private:
  void OnCreate() override;
  Ref<Button> tapToskipTextBtn;
};

class MigrationMapPages : public Component {
 public:
  TEMPLATE_FIELDS(listPages, textTapToContinue, TextPage, btnLeftArrow, btnRightArrow, btnContinueToCity,
                  btnTapToContinue)

 private:
  void OnCreate() override;
  void OnEnable() override { Show(0); }
  void Show(int page);
  void TapToContinueOnTap();
  void ContinueToCityOnTap();

  int _PageIndex = 0;
  std::vector<Ref<SceneObject>> listPages;
  Ref<SceneObject> textTapToContinue;
  Ref<::Text> TextPage;
  Ref<Button> btnLeftArrow, btnRightArrow, btnContinueToCity, btnTapToContinue;
};
