#pragma once

#include "app/TabGroup.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Scroll.h"
#include "items/CardCell.h"

// The menu's place for items: a page for each kind, with a card for each item.
class PanelEquipment : public Singleton<PanelEquipment> {
 public:
  // Leads there from anywhere in the menu.
  static void Open(EquipmentItemType kind);
  TEMPLATE_FIELDS(tabs, title, list, cells)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnPause(bool paused) override;
  void OnTab(int tab);
  void SortByState();
  void RefreshCardData();
  void ShowBadges();
  void AddCell();
  void OnPurchased(EquipmentItemType kind, int id);
  void OnUpgraded(EquipmentItemType kind, int id);

  EquipmentItemType kind{};
  bool isNew = false;                // the first answer may still change the order
  std::vector<int> order;            // the items' ids, as they stand on the page
  std::vector<Ref<CardCell>> cards;  // in the same order
  Ref<TabGroup> tabs;
  Ref<Scroll> list;
  Ref<SceneObject> cells;
  Ref<::Text> title;
};
