#pragma once

#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// What the game is about, on a few pages before anything else at the very first start. The last one tells of
// the player's data.
class FtueCutscenes : public Component {
 public:
  TEMPLATE_FIELDS(pages, checkPoin1Btn, consent, privacyBtn, signInBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void ShowNextinCheckPoint1(int page);
  void ShowWayOn(bool on);
  void AddListenerForCheckpoint();

  std::vector<Ref<SceneObject>> pages;
  Ref<SceneObject> consent;
  Ref<Button> checkPoin1Btn, privacyBtn;
  Ref<Button> signInBtn;  // for whoever plays already, on another phone
  int shown = 0;
};
