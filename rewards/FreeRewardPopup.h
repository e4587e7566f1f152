/*
 * Declares a popup that shows an amount of coins with a button to claim them, where the server's
 * answer to the claim arrives in one of two handlers, granted or failed.
 */
#pragma once

#include "app/ScreenLinker.h"
#include "engine/ui/Button.h"

struct CRestErrorResponse;
struct CRestResponse;

// Coins that somebody has given to the player.
class FreeRewardPopup : public Component {
 public:
  void OnClickClaimButton();
  TEMPLATE_FIELDS(coinIcon, coinAmountLabel, claimButton)

 private:
  void OnCreate() override;
  void OnBack();
  void OnClaimedFreeCoins(const CRestResponse& reply);
  void OnFailedToClaimFreeCoins(const CRestErrorResponse& reply);
  void LogEarnedFreeCoinsEvent(int coins);
  void ClosePopup();

  Ref<SceneObject> coinIcon;
  Ref<::Text> coinAmountLabel;
  Ref<Button> claimButton;
};
