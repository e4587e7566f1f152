#pragma once

#include "app/ChestRewards.h"
#include "engine/ui/Button.h"

class CardReward;

// What can follow an opened chest: a video turns over its mystery card, and gems open one more of its kind.
class RevealOffers : public Component {
 public:
  void ShowMore(const OpenChestResponse& opened);
  void ShowVideo(CardReward& mysteryCard);
  void HideVideo() { watchBtn->Object().Hide(); }
  // One more is on its way, and has its turn after this one.
  bool IsMoreAsked() const { return isMoreAsked; }

  Event<> onLeave;  // the player is led away
  TEMPLATE_FIELDS(watchBtn, moreBtn, morePrice, priceBefore)

 private:
  void OnCreate() override;
  void WatchAdForMysteryCard();
  void OpenMoreChest();
  void SellMore();
  static void SetWaiting(Button& button, bool isWaiting);

  OpenChestResponse opened;
  bool isMoreAsked = false;
  Ref<Button> watchBtn, moreBtn;
  Ref<::Text> morePrice, priceBefore;
};
