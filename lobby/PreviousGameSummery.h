#pragma once

#include "engine/ui/Button.h"
#include "match/PlayerJoinedData.h"

// Tells the player, back in the menu, how a match ended that went on without them: like its result would
// have, with everybody's place.
class PreviousGameSummery : public Component {
 public:
  std::string seat;  // the template of one who sat there
  TEMPLATE_FIELDS(seat, rays, profilePic, frame, crown, medal, result, seats, prizes, BricksWon, energyIcon,
                  Text_Energy, shieldIcon, Text_Shield, OkBtn)

 private:
  void OnCreate() override;
  void ShowOwn(const PlayerJoinedData& own, EModeType mode);
  void ShowSeats(std::vector<PlayerJoinedData> players, EModeType mode);

  Ref<SceneObject> rays, crown, seats, prizes, energyIcon, shieldIcon;
  Ref<Image> profilePic, frame, medal;
  Ref<::Text> result, BricksWon, Text_Energy, Text_Shield;
  Ref<Button> OkBtn;
};

// Somebody who sat at that table.
class PreviousGameSeat : public Component {
 public:
  TEMPLATE_FIELDS(profilePic, frame, badge, playerName)
  Ref<Image> profilePic, frame, badge;
  Ref<::Text> playerName;
};
