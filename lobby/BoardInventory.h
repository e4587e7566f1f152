#pragma once

#include "engine/ui/Scroll.h"
#include "items/CardCell.h"
#include "menu/MenuPage.h"

// Chooses the board, the tokens, the dice and the own frame of matches that are passed from hand to hand.
class BoardInventory : public MenuPage {
 public:
  void Open();
  TEMPLATE_FIELDS(tabButtons, cells, list)

 private:
  void OnCreate() override;
  void OnBack() override { Object().Hide(); }
  void ShowTab(size_t tab);
  void Select(int id);
  void ShowChoice();

  size_t shownTab = 0;
  std::vector<Ref<Button>> tabButtons;
  std::vector<Ref<CardCell>> cards;
  Ref<SceneObject> cells;
  Ref<Scroll> list;
};
