/*
 * Shows the strip of balances and keeps track of which strip is in use. A strip takes the shared
 * place when enabled and gives it back to its predecessor when destroyed. The setters store a
 * choice and call Arrange, which works out from all the choices, and from the flights under way,
 * what is shown. A flight calls BeginCollecting, then Landed for its items, then EndCollecting;
 * every begin needs its end, or the strip stays as it is for collecting.
 */
#include "app/GenericEconomyHeaderController.h"

#include "app/GameConfig.h"
#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Layout.h"

COMPONENT(GenericEconomyHeaderController);

namespace {

constexpr int kBehind = 0, kInFront = 600;  // of popups and screens, but behind clouds and toasts
constexpr double kDiscardShows = 2;

}  // namespace

Ref<GenericEconomyHeaderController> GenericEconomyHeaderController::Instance() {
  return Of<SharedInstance<GenericEconomyHeaderController>>().instance;
}

void GenericEconomyHeaderController::OnEnable() {
  auto& last = Of<SharedInstance<GenericEconomyHeaderController>>().instance;
  // A strip enabled again while it is the last must not become its own predecessor, or it would
  // hand the place to itself when destroyed.
  if (last != this) before = std::exchange(last, this);
  Arrange();
}

void GenericEconomyHeaderController::OnDestroy() {
  auto& last = Of<SharedInstance<GenericEconomyHeaderController>>().instance;
  // One that a newer strip has replaced leaves the place alone.
  if (last == this) last = before;
}

void GenericEconomyHeaderController::SetHeaderType(HeaderType type) {
  headerType = type;
  Arrange();
}

void GenericEconomyHeaderController::SetHUD(VisiblityType type) {
  visiblityType = type;
  Arrange();
}

void GenericEconomyHeaderController::SetTopHudSmall(SmallVisibilityType type) {
  smallType = type;
  Arrange();
}

void GenericEconomyHeaderController::ToggleBuyBtns(bool shown) {
  canBuy = shown;
  Arrange();
}

// Everything is derived anew from the stored state, so the setters can be called in any order, and
// what a flight changed goes back once `collecting` is 0.
void GenericEconomyHeaderController::Arrange() {
  bool isFull = headerType == HeaderType::Full, isCollecting = collecting > 0;
  top->SetShown(headerType != HeaderType::None);
  headerFullBg->SetShown(isFull && !isCovered);
  bool hasStar = visiblityType == VisiblityType::All || visiblityType == VisiblityType::NoSetting;
  bool hasSetting = visiblityType == VisiblityType::All || visiblityType == VisiblityType::NoStar;
  // What flies may be of any kind.
  bool hasAll = isFull || isCollecting;
  starObj->Object().SetShown(hasAll && hasStar);
  btn_Setting->Object().SetShown(isFull && hasSetting && !isCollecting);
  // In the small strip, Bricks hides the energy, Energy hides the bricks, and All keeps both.
  energyObj->Object().SetShown(hasAll || smallType != SmallVisibilityType::Bricks);
  bricksObj->Object().SetShown(hasAll || smallType != SmallVisibilityType::Energy);

  bool buys = canBuy && !isCollecting;
  btn_CoinsBuy->Object().SetShown(buys);
  btn_GemsBuy->Object().SetShown(buys);
  btn_EnergyBuy->Object().SetShown(buys && TheConfig().start.isIAPEnergy);
  // Where nothing covers it, what stands in it beside the counters stays in sight.
  Get<DrawingOrder>()->SetOrder(isCovered ? kInFront : kBehind);
}

BalanceCounter* GenericEconomyHeaderController::CounterOf(EItemCollectAnimation type) const {
  switch (type) {
    case EItemCollectAnimation::Coins:
      return coinsObj.get();
    case EItemCollectAnimation::Gems:
      return gemsObj.get();
    case EItemCollectAnimation::Bricks:
      return bricksObj.get();
    case EItemCollectAnimation::Stars:
      return starObj.get();
    case EItemCollectAnimation::Energy:
      return energyObj.get();
    case EItemCollectAnimation::Keys:
    case EItemCollectAnimation::Shield:
      break;
  }
  // Keys and shields end here: PlaceOf then finds no place for them, and Landed does nothing.
  return nullptr;
}

std::optional<Vec2> GenericEconomyHeaderController::PlaceOf(EItemCollectAnimation type) const {
  auto counter = CounterOf(type);
  if (!counter || !counter->IsActive()) return std::nullopt;
  return counter->IconPlace();
}

void GenericEconomyHeaderController::ShowBalancesOnly() {
  SetHUD(VisiblityType::NoSetting);
  ToggleBuyBtns(false);
}

// The end is another one once the language has changed its direction.
void GenericEconomyHeaderController::StandInMiddle(bool inMiddle) {
  Placement place = top->Place();
  // In the middle x is 0, so the distance is noted only while it isn't. From x = -24 it notes 24;
  // back from the middle, x is -24 again, or 24 if the end is now on the left.
  if (place.position.x != 0) fromTheEnd = std::abs(place.position.x);
  bool endsLeft = Of<Templates>().Turns(*top);
  // Both anchors and the pivot move together, so that the offset counts from the same edge: 0 is
  // left, 1 right.
  place.anchorMin.x = place.anchorMax.x = place.pivot.x = inMiddle ? 0.5f : endsLeft ? 0 : 1;
  place.position.x = inMiddle ? 0 : endsLeft ? fromTheEnd : -fromTheEnd;
  top->SetPlace(place);
  top->Get<Stack>()->align = inMiddle ? Align::Center : Align::End;
}

void GenericEconomyHeaderController::BeginCollecting(bool covered) {
  ++collecting;
  // Flights may overlap: once one finds the strip covered, it stays in front until the last has
  // ended.
  isCovered |= covered;
  Arrange();
}

void GenericEconomyHeaderController::Landed(EItemCollectAnimation type, bool isDiscarded) {
  auto counter = CounterOf(type);
  if (!counter || !counter->IsActive()) return;
  counter->Jump();
  // While the sign is up, further discarded items neither repeat the sound nor queue another
  // hiding.
  if (!isDiscarded || discardEnergy->IsShown()) return;
  discardEnergy->Show();
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::ENERGY_DISCARD);
  CallLater(kDiscardShows, &GenericEconomyHeaderController::DisableDiscardEnergyHUD);
}

void GenericEconomyHeaderController::EndCollecting() {
  // An end without a begin is ignored, so the count can't fall below 0. Of two flights, the first
  // to end changes nothing.
  if (collecting == 0 || --collecting > 0) return;
  isCovered = false;
  Arrange();
}
