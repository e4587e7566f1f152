#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/Board.h"

// One seat in the result.
class PlayerResultUi : public Component {
 public:
  void ShowResultData(const Player& player, const Seat& seat, const std::string& picture);
  TEMPLATE_FIELDS(panel, badge, profilePic, playerName, kills)

 private:
  Ref<Image> panel, badge, profilePic;
  Ref<::Text> playerName, kills;
};
