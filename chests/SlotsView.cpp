/*
 * Keeps the row of chests in step with ChestSlots and answers taps on it. ShowSlots redraws on
 * news from ChestRequests, on a choice and once a second, and calls Greet when home is in sight.
 * Greet plays the arrival after a match once, using up the two flags that asked for it.
 */
#include "chests/SlotsView.h"

#include "ads/mediation/AdController.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "chests/ChestPopupView.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/LastMatch.h"
#include "menu/MainMenuUI.h"
#include "menu/MenuTap.h"

COMPONENT(SlotsView);

namespace {

// A chest from the last match, which the player hasn't seen at home yet.
bool IsNewAwaited() {
  // Kept on the device, so a chest not yet greeted is still new after a restart.
  return Of<Device>().Protected().GetBool(kShowChestAppearVfx);
}

// Home stands, and nothing lies over it.
bool IsInSight() {
  auto home = MainMenuUI::Instance();
  return home && !home->IsMasked() && !ScreenFlow::Instance()->IsPopActive() && !AdController::CoversScreen();
}

}  // namespace

void SlotsView::OnCreate() {
  for (int place = 0; place < int(ChestInSlot.size()); ++place)
    ChestInSlot[size_t(place)]->OnTap() += {this, [place] { OnTap(place); }};
  ChestRequests::Instance()->onSlots += Handler(this, &SlotsView::ShowSlots);
  ShowSlots();
  // States can change with time alone, without news from the server. The repeat also retries a
  // greeting that something covered.
  CallEvery(1, 1, &SlotsView::ShowSlots);
}

void SlotsView::OnEnable() {
  ChestRequests::Instance()->FetchSlotData();
}

// The clocks of a phone may sleep with it.
void SlotsView::OnPause(bool paused) {
  if (!paused && IsActive()) ChestRequests::Instance()->FetchSlotData();
}

void SlotsView::Choose(const std::string& chestId) {
  chosen = chestId;
  ShowSlots();
}

void SlotsView::ShowSlots() {
  auto& slots = OfPlayer<ChestSlots>();
  const GACHA::Slot* latest = slots.Latest();
  for (int place = 0; place < int(ChestInSlot.size()); ++place) {
    auto chest = slots.GetChestInSlot(place);
    // Both pointers can be null, so the chest is tested first: otherwise an empty place would
    // count as the latest when there is none.
    ChestInSlot[size_t(place)]->SetUiState(place, chest && chest == latest && IsNewAwaited());
    ChestInSlot[size_t(place)]->SetChosen(chest && chest->_id == chosen);
  }
  if (latest && IsActive() && IsInSight()) Greet();
}

// After a match: the new one drops in, and those that sleep remind of themselves.
void SlotsView::Greet() {
  bool hasNew = IsNewAwaited(), isBack = std::exchange(TheLastMatch().isDisplayedResultScreen, false);
  if (!hasNew && !isBack) return;
  // Must come before ShowSlots, which calls Greet again. With both flags down that inner call
  // returns at once; otherwise the two would call each other without end.
  Of<Device>().Protected().Set(kShowChestAppearVfx, false);
  ShowSlots();
  auto& slots = OfPlayer<ChestSlots>();
  for (int place = 0; place < int(ChestInSlot.size()); ++place) {
    auto chest = slots.GetChestInSlot(place);
    // Only locked chests appear, and just the latest of them as new, provided that one was
    // awaited.
    if (chest && slots.StateOf(*chest) == GACHA::ChestState::LOCKED)
      ChestInSlot[size_t(place)]->Appear(hasNew && chest == slots.Latest());
  }
}

void SlotsView::OnTap(int place) {
  auto& slots = OfPlayer<ChestSlots>();
  // An empty place means something only once the slots are known; until then a tap does nothing
  // more.
  if (!MayOpen(Needs::Connection) || !slots.AreKnown()) return;
  auto chest = slots.GetChestInSlot(place);
  // Any chest that isn't ready leads to its popup, a ready one is opened at once, and only an
  // empty place gets as far as the rent or the toast.
  if (chest && slots.StateOf(*chest) != GACHA::ChestState::READY) return ChestPopupView::Open(chest->_id);
  if (chest) return ChestRequests::Instance()->OpenChest(chest->_id);
  if (slots.IsForRent(place)) return void(ScreenFlow::Instance()->ShowPopup(EPopup::CHEST_SLOT));
  ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("chests.empty"));
}
