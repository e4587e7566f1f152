#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// The reward of a video that was watched while the server couldn't be reached has been granted now, and the
// player is still to hear of it.
struct PendingVideoReward {
  bool showRewardVideoPopup = false;
};

// Tells them, once.
class CPendingRewaredVideoPopUp : public Component {
 public:
  TEMPLATE_FIELDS(okayBtn, closeBtn)

 private:
  void OnStart() override;
  void OnDisable() override;
  void closePopup();

  Ref<Button> okayBtn, closeBtn;
};
