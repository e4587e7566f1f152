#include "tutorial/FTUEFreeBricksPopup.h"

#include <utility>

#include "app/Fitting.h"
#include "app/GameConfig.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "tutorial/FTUEManager.h"

COMPONENT(FTUEFreeBricksPopup);

void FTUEFreeBricksPopup::OnCreate() {
  collectRewardBtn->onClick += Handler(this, &FTUEFreeBricksPopup::CollectReward);
}

void FTUEFreeBricksPopup::setRewardData(int extra) {
  constexpr int kBricksForEach = 2;
  extraBricks = extra;
  auto& start = TheConfig().start;
  freerewardValue->Set(std::to_string(start.ftueBrickReward + kBricksForEach * extraBricks));
  EnergyValue->Set(std::to_string(start.ftueEnergyReward));
  EnergyValue->Object().Parent()->SetShown(start.ftueEnergyReward > 0);
  collectRewardBtn->SetUsable(true);
}

void FTUEFreeBricksPopup::OnFrame() {
  if (!waitsForConnection || ScreenFlow::Instance()->IsPopActive()) return;
  waitsForConnection = false;
  // Whoever doesn't want to wait plays without one.
  if (!InternetReachability::Instance()->IsOnline()) onEnd(false);
}

void FTUEFreeBricksPopup::CollectReward() {
  waitsForConnection = WaitIfOffline();
  if (waitsForConnection) return;
  collectRewardBtn->SetUsable(false);
  FTUEManager::Instance()->CollectFirstBricks(extraBricks, Handler(this, &FTUEFreeBricksPopup::OnCollected));
}

void FTUEFreeBricksPopup::OnCollected(std::optional<int> bricks) {
  collectRewardBtn->SetUsable(true);
  if (!bricks) return;
  // From now on there is something to lose.
  if (ThePlayer().LoginType == ELoginType::GUEST)
    Of<Device>().Protected().Set(MyGamePrefs::ShowLoginAfterThis, "true");
  if (*bricks > 0) {  // else they came before, and the answer got lost
    constexpr const char* kHeld = "first bricks";
    Money won = Fitting({.bricks = *bricks, .energies = TheConfig().start.ftueEnergyReward});
    Of<Purse>().BookAndHold(kHeld, won);
    ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(kHeld, won, MiddleOf(Object()));
  }
  onEnd(true);
}
