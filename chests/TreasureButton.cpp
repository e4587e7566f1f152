/*
 * Shows the way to the treasure event at home, with the time left as its label, and opens the
 * popup on a tap if there is a connection.
 */
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/TimerUtility.h"
#include "base/Milliseconds.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "chests/TreasurePictures.h"
#include "engine/template/Templates.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"

// Leads to the treasure event as long as it lasts.
class TreasureButton : public HomeFeature {
 public:
  void Open() override {
    if (MayOpen(Needs::Connection)) ScreenFlow::Instance()->ShowPopup(EPopup::IAP_TREASURE_POPUP);
  }
  void AskForNews() override { ChestRequests::Instance()->GetTreasureIAPData(); }

 private:
  void ShowNews() override {
    auto& offer = OfPlayer<TreasureOffer>();
    // Left is 0 for an inactive event as well, so one test hides the button in both cases.
    Own().Object().SetShown(offer.Left() > 0);
    Own().SetLabel(TimerUtility::GetFormattedTimeForIapEvent(Milliseconds::InSeconds(offer.Left())));
    // The time is tested first, so that the flag isn't used up before the event runs. After that
    // the picture is asked for once per button.
    if (offer.Left() > 0 && !std::exchange(hasIcon, true))
      ShowTreasurePicture(TheConfig().IapTreasure.IAPTreasure_Icon,
                          *Object().FindBelow("icon")->Get<Image>());
  }
  bool hasIcon = false;  // the event's own is asked for
};
COMPONENT(TreasureButton);
