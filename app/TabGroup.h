#pragma once

#include <string>
#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Switches between the pages of a panel: the tabs stand under one parent in the order of their pages. What is
// called "chosen" in a tab shows while it is the open one. A panel may also fill one page anew.
class TabGroup : public Component {
 public:
  // Without a sound.
  void SetTab(int position);
  void OnTabSelected(SceneObject& tab);
  SceneObject* SelectedTab() const { return selectedTab.get(); }
  Event<int> onTab;  // the page that is open now

  int defaultTab = 0;  // which one the caller opened
  std::vector<Ref<SceneObject>> tabButtons, tabPages;
  std::string tabIdle, tabActive;                      // the art of a tab
  std::string txtIdle = "faint", txtActive = "label";  // the style of its text
  TEMPLATE_FIELDS(tabButtons)
  OPTIONAL_FIELDS(tabPages, defaultTab, tabIdle, tabActive, txtIdle, txtActive)

 private:
  void OnCreate() override;
  Ref<SceneObject> selectedTab;
};
