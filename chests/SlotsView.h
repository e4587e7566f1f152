#pragma once

#include "chests/ChestElement.h"

// The row of chests that the player has won. It stands at home, and below the popup that tells of one of
// them.
class SlotsView : public Component {
 public:
  // The popup is about this chest.
  void Choose(const std::string& chestId);
  Vec2 PlaceOf(int slot) const { return ChestInSlot.at(size_t(slot))->Object().WorldPosition(); }
  TEMPLATE_FIELDS(ChestInSlot)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnPause(bool paused) override;
  void ShowSlots();
  void Greet();
  static void OnTap(int place);

  std::vector<Ref<ChestElement>> ChestInSlot;
  std::string chosen;
};
