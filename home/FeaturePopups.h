#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "home/FeaturePrompts.h"

// Steers the player from the home screen to what wants attention: a full bank, a raid, a way to coins. Each
// prompt rests for a day after it was shown. Some open as the last of the menu's queue of popups; others
// wait until the player has played, comes from the city, or does nothing for a while.
class FeaturePopupManager : public Singleton<FeaturePopupManager> {
 public:
  // The queue's turn. True when one shall open now: it is `Shown()`.
  bool CheckForOpen();
  const FeaturePrompt* Shown() const { return shown; }

  int idleTime = 20;  // seconds without a touch; 0: that alone brings none
  OPTIONAL_FIELDS(idleTime)

 private:
  void OnStart() override { CallEvery(1, 1, &FeaturePopupManager::Look); }
  void OnFrame() override;
  void Look();
  void Choose(const FeaturePrompt& prompt);
  void OfferRevenge();

  const FeaturePrompt* shown = nullptr;
  std::vector<const FeaturePrompt*> waiting;  // for their moment
  int currentIdleTime = 0;
};

// Shows the manager's prompt.
class GenericFeaturePopup : public Component {
 public:
  TEMPLATE_FIELDS(panel, title, contentText, iconImg, button1, button2)

 private:
  void OnCreate() override;
  void SetButton(Button& button, const FeatureWay& way);

  Ref<SceneObject> panel;
  Ref<::Text> title, contentText;
  Ref<Image> iconImg;
  Ref<Button> button1, button2;
};
