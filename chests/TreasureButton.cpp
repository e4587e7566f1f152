#include "app/OfPlayer.h"
#include "app/TimerUtility.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "engine/template/Templates.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"

// Leads to the treasure event as long as it lasts.
class TreasureButton : public HomeFeature {
 public:
  void Open() override {
    if (MayOpen(Needs::Connection, "treasure")) OpenMenuPopup(EPopup::IAP_TREASURE_POPUP);
  }
  void AskForNews() override { ChestRequests::Instance()->GetTreasureIAPData(); }

 private:
  void ShowNews() override {
    auto& offer = OfPlayer<TreasureOffer>();
    int64_t left = offer.iapTreasureIsActive ? offer.sinceTold.Left(offer.treasureIAPData.data.EET) : 0;
    Own().Object().SetShown(left > 0);
    Own().SetLabel(TimerUtility::GetFormattedTimeForIapEvent(left / 1000));
  }
};
COMPONENT(TreasureButton);
