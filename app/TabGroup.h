#pragma once

#include <string>
#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Switches between the pages of a panel: the tabs stand under one parent in the order of their pages.
class TabGroup : public Component {
 public:
  // Without a sound.
  void SetTab(int position);
  void OnTabSelected(SceneObject& tab);
  SceneObject* SelectedTab() const { return selectedTab.get(); }

  int defaultTab = 0;  // which one the caller opened
  std::vector<Ref<SceneObject>> tabButtons, tabPages;
  std::string tabIdle, tabActive;                      // the art of a tab
  std::string txtIdle = "faint", txtActive = "label";  // the style of its text
  TEMPLATE_FIELDS(tabButtons, tabPages)
  OPTIONAL_FIELDS(defaultTab, tabIdle, tabActive, txtIdle, txtActive)

 private:
  void OnCreate() override;
  Ref<SceneObject> selectedTab;
};
