/*
 * Keeps one tab open: a click or SetTab leads to OnTabSelected, which restyles the tabs, switches
 * the pages and then fires onTab.
 */
#include "app/TabGroup.h"

#include "engine/template/Templates.h"

COMPONENT(TabGroup);

void TabGroup::OnCreate() {
  for (auto& tab : tabButtons)
    if (auto button = tab->Get<Button>()) button->onClick += {this, [this, tab] { OnTabSelected(*tab); }};
}

void TabGroup::SetTab(int position) {
  // A position outside the list changes nothing.
  if (position >= 0 && position < int(tabButtons.size())) OnTabSelected(*tabButtons[size_t(position)]);
}

void TabGroup::OnTabSelected(SceneObject& selected) {
  selectedTab = &selected;
  for (auto& tab : tabButtons) {
    bool isActive = tab == selectedTab;
    auto& art = isActive ? tabActive : tabIdle;
    if (auto face = tab->Get<Image>(); face && !art.empty()) face->SetArt(art);
    if (auto chosen = tab->FindBelow("chosen")) chosen->SetShown(isActive);
    if (auto label = tab->GetBelow<Text>()) label->SetStyle(isActive ? txtActive : txtIdle);
  }
  // With the tab at index 2 selected, tabPages[2] shows and the other pages hide.
  for (size_t i = 0; i < tabPages.size(); ++i) tabPages[i]->SetShown(int(i) == selected.Index());
  onTab(selected.Index());
}
