#include <algorithm>

#include "app/ToastManager.h"
#include "city/AreaReward.h"
#include "city/MapAPIController.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "net/Purse.h"

// Among the developers' tools: builds for the player's bricks, one level after the other.
class CityTools : public Component {
 public:
  Ref<Button> btnBusiness, btn16th;
  TEMPLATE_FIELDS(btnBusiness, btn16th)

 private:
  void OnStart() override {
    btnBusiness->onClick += Handler(this, &CityTools::UpgradeAllBuildingForTesting);
    btn16th->onClick += Handler(this, &CityTools::UpgradeTillLastBusinessForTesting);
  }
  void UpgradeAllBuildingForTesting() {
    if (auto business = MapAPIController::Instance()->CurBusinessData()) BuildUntil(business->sequence);
  }
  void UpgradeTillLastBusinessForTesting() { BuildUntil(16); }

  void BuildUntil(int last) {
    auto map = MapAPIController::Instance();
    auto business = map->GetCurOrMaxBusinessUserData();
    if (!business || business->sequence > last) return;
    auto next = std::ranges::find_if(business->allBuildingUserData,
                                     [](auto& building) { return building.curLevel < kTopLevel; });
    if (next == business->allBuildingUserData.end()) return;
    // A popup would open underneath this page.
    if (!Of<Purse>().CanPay({.bricks = next->bricksRequired}))
      return ToastManager::Instance()->ShowToast("Not Enough Bricks");
    auto built = [tools = Ref(this), last] {
      // Whoever doesn't stay for the chest of a finished city has it all the same.
      if (MapAPIController::Instance()->CurBusinessData()->sequence <= last) CountAreaReward();
      if (tools) tools->BuildUntil(last);
    };
    map->UpgradeBuidlingAPI(*next, built);
  }
};
COMPONENT(CityTools);
