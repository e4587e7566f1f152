#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// What has changed in the city, told once to players who knew it before. They are led to it from home, and
// there through a few pages; whoever leaves before the last one sees them again at the next visit.

// At home: darkens all but the way to the city.
class IntroduceNewChanges : public Component {
 public:
  TEMPLATE_FIELDS(hand, tapToskipTextBtn)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OnLateFrame() override;
  // The way to the city; none while home isn't there.
  SceneObject* BuildButton() const;

  Ref<SceneObject> hand;
  Ref<Button> tapToskipTextBtn;
};

// On the map: the greeting before the pages.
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
