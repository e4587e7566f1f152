#pragma once

#include "base/Record.h"
#include "city/StructureController.h"
#include "engine/StoredValue.h"
#include "net/LoginTypes.h"

// How the bank is, and so what its pig does.
enum class BankState { None, Earning, Full, Damaged };
ENUM_NAMES(BankState, None, Earning, Full, Damaged)

// The bank on the map: ruins, which are cleared away at the first visit, its plot until the player builds it,
// then a house that grows with its city. A pig before it tells how it is, and a bubble when there is
// something to do.
class BankController : public StructureController {
 public:
  void Init();
  void OnClickStructure() override;

  StoredValue<bool> IsDisplayedClearGroundAnimation{"IsDisplayedClearGroundAnimationForBank"};
  Routine ClearGround();
  // It has just been bought.
  Routine PlayBankBuildingAnimation();
  // The pig has come along to a new city.
  Routine PlayPiggyLandBankAnimation();
  // New shields guard it.
  Routine PlayShieldVfx();

 private:
  void OnPause(bool paused) override;
  void OnSocket(SOCKET_STATE state);
  void Refresh();
  void ShowBank();
  void StandBank();
  void ShowHoldings();
  void SetBankState();
  void ShowPiggyBankAnimation();
  void ShowNotificationIconIfBankIsInteractable();

  BankState bankState = BankState::None, curShowingPiggyAnimation = BankState::None;
  bool isBeingBuilt = false;
  Ref<SceneObject> nameSign, sign, curPiggyAnimation, notificationIcon;
};
