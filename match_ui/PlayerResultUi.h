#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/Board.h"

// One seat in the result.
class PlayerResultUi : public Component {
 public:
  void ShowResultData(const Player& player, const Seat& seat);
  TEMPLATE_FIELDS(panel, badge, profilePic, playerName, kills, brickIcon, bricks, energyIcon, energies)

 private:
  // What was won shows with its picture, and only when there is any.
  static void ShowAmount(Image& icon, Text& text, int amount);

  Ref<Image> panel, badge, profilePic, brickIcon, energyIcon;
  Ref<::Text> playerName, kills, bricks, energies;
};
