#pragma once

#include <optional>

#include "app/BalanceCounter.h"
#include "app/ItemCollectAnimationManager.h"
#include "engine/ui/Button.h"

enum class VisiblityType { All, NoSetting, NoStar, NoStarAndNoSetting };
enum class HeaderType { None, Full, Small };
enum class SmallVisibilityType { All, Bricks, Energy };

// The strip at the top with what the player has, the same on every screen: <use template="EconomyHeader"/>.
// Its counters follow the purse by themselves, and whatever is won flies to them (see
// ItemCollectAnimationManager).
class GenericEconomyHeaderController : public Component {
 public:
  // The one that was shown last, or the one before when that has gone; none where no screen has one.
  static Ref<GenericEconomyHeaderController> Instance();

  // All counters with the way to the settings, or few: coins, gems, and either bricks or energy.
  void SetHeaderType(HeaderType type);
  void SetHUD(VisiblityType type);
  void SetTopHudSmall(SmallVisibilityType type);
  bool IsTopHUDVisible() const { return top->IsActive(); }
  void ToggleBuyBtns(bool shown);
  // In the city: no way to the settings, nothing to buy.
  void ShowBalancesOnly();
  // Where nothing else stands in the strip; otherwise at its end.
  void StandInMiddle(bool inMiddle = true);

  // Where a kind has its counter now; none for what has no counter.
  std::optional<Vec2> PlaceOf(EItemCollectAnimation type) const;
  // For what flies: the counters can't be tapped meanwhile. Where something covers the strip, they alone come
  // to the front.
  void BeginCollecting(bool isCovered);
  void Landed(EItemCollectAnimation type, bool isDiscarded);
  void EndCollecting();

  TEMPLATE_FIELDS(top, headerFullBg, energyObj, bricksObj, starObj, gemsObj, coinsObj, btn_EnergyBuy,
                  btn_GemsBuy, btn_CoinsBuy, btn_Setting, discardEnergy)

 private:
  void OnEnable() override;
  void OnDestroy() override;
  void Arrange();
  void DisableDiscardEnergyHUD() { discardEnergy->Hide(); }
  BalanceCounter* CounterOf(EItemCollectAnimation type) const;

  HeaderType headerType = HeaderType::Full;
  VisiblityType visiblityType = VisiblityType::All;
  SmallVisibilityType smallType = SmallVisibilityType::Energy;
  bool canBuy = true, isCovered = false;
  int collecting = 0;
  float fromTheEnd = 0;                        // how far the counters stand
  Ref<GenericEconomyHeaderController> before;  // whose place this one has taken

  Ref<SceneObject> top, headerFullBg, discardEnergy;
  Ref<BalanceCounter> energyObj, bricksObj, starObj, gemsObj, coinsObj;
  Ref<Button> btn_EnergyBuy, btn_GemsBuy, btn_CoinsBuy, btn_Setting;
};
