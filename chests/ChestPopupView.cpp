/*
 * Runs the popup for one chest that sleeps or hatches. Open finds or creates it, and Init sets the
 * chest's id and starts a repeating SetPopupData, which also runs when ChestRequests reports the
 * slots. Each run looks the chest up anew by its id, so no record is held between runs, and closes
 * the popup once the chest is gone or ready. The buttons send their requests through Ask, which
 * remembers the tapped one so that later runs can keep it waiting.
 */
#include "chests/ChestPopupView.h"

#include <algorithm>

#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/Price.h"
#include "app/ScreenFlow.h"
#include "app/TimerUtility.h"
#include "app/ToastManager.h"
#include "base/Milliseconds.h"
#include "chests/ChestLook.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(ChestPopupView);

namespace {

using GACHA::ChestState, GACHA::Slot;

constexpr double kComesDown = 0.3;

ChestSlots& Slots() {
  return OfPlayer<ChestSlots>();
}

bool IsFirstOne() {
  // The state is a text, and only exactly "false" counts; an empty one does not.
  return ThePlayer().gachaFTUECompletionState == "false";
}

int64_t SecondsLeft(const Slot& chest) {
  return Milliseconds::InSeconds(Slots().RemainingHatchTime(chest));
}

}  // namespace

void ChestPopupView::Open(const std::string& chestId) {
  auto flow = ScreenFlow::Instance();
  // An open popup is used again, so Init can run several times on the same object, while
  // OnCreate's handlers are added once.
  auto open = flow->Find(EPopup::CHEST);
  auto popup = open ? open->Get<ChestPopupView>() : flow->ShowPopup<ChestPopupView>(EPopup::CHEST);
  if (popup) popup->Init(chestId);
}

void ChestPopupView::OnCreate() {
  closeBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  HatchButton->onClick += {this, [this] { Ask(*HatchButton, &ChestRequests::UnlockChest); }};
  WatchAD->onClick += {this, [this] { Ask(*WatchAD, &ChestRequests::AskToReduceTimeOfSlotChest); }};
  ParallelUnlockBtn->onClick +=
      {this, [this] { Ask(*ParallelUnlockBtn, &ChestRequests::WatchAdForParallelUnlock); }};
  OpenNow->onClick += Handler(this, &ChestPopupView::OnOpenNow);
  ChestRequests::Instance()->onSlots += Handler(this, &ChestPopupView::SetPopupData);

  // The place from the template is where it ends: the root is moved away by the popup's own height
  // and then eased back.
  Vec2 rest = Root->Position();
  Root->SetPosition(rest + Vec2{0, Object().Size().y});
  MoveTo(*Root, rest, kComesDown).With(Ease::OutBack, 1);
}

void ChestPopupView::Init(const std::string& id) {
  chestId = id;
  // Must come before asked is cleared, or the button of the former chest would go on waiting with
  // nobody left to stop it.
  if (asked) asked->SetWaiting(false);  // for the one before
  asked = {};
  slots->Choose(id);
  // Without this, each change of chest would add one more repeat beside the running one.
  CancelCalls(&ChestPopupView::SetPopupData);
  CallEvery(0, 1, &ChestPopupView::SetPopupData);
}

void ChestPopupView::SetPopupData() {
  auto chest = Slots().GetChestInSlot(chestId);
  // The chest may vanish or become ready between two runs. All that follows relies on having one.
  if (!chest || Slots().StateOf(*chest) == ChestState::READY) return Get<PopupLinker>()->PopupClose();
  bool isHatching = Slots().StateOf(*chest) == ChestState::HATCHING;
  // Only x follows the slot; the arrow keeps its own height.
  m_DownArrow->SetWorldPosition({slots->PlaceOf(chest->I).x, m_DownArrow->WorldPosition().y});
  ChestIcon->SetArt("chests/" + ChestLook(chest->CHT));
  title->SetTerm(ChestName(chest->CHT));
  lobbyName->Set(NumberText(chest->bet));
  contents->SetUI(chest->SPS);
  m_UnlockTimerObject->SetShown(isHatching);
  if (isHatching) ChestDescription->Set(TimerUtility::GetFormattedTime(SecondsLeft(*chest)));
  SetPopupDataButtonState(*chest);
  // This runs again and again, so the hint is started only while it is hidden.
  if (isHatching && IsFirstOne() && !gemUsePopup->Object().IsShown()) {
    gemUsePopup->Object().Show();
    gemUsePopup->Say("guide.gems");
  }
}

void ChestPopupView::SetPopupDataButtonState(const Slot& chest) {
  // A sleeping chest gets the hatch button when no other hatches, and the video for hatching
  // beside others when some do and one more may. If no more may hatch, the clock is shown.
  bool isAsleep = Slots().StateOf(chest) == ChestState::LOCKED, isFirst = Slots().GetHachingChestCount() == 0;
  bool mayHatch = Slots().MayHatchMore();
  HatchButton->Object().SetShown(isAsleep && isFirst);
  HatchTime->Set(TimerUtility::GetDuration(chest.SPS.UA / 1000));
  ParallelUnlockBtn->Object().SetShown(isAsleep && !isFirst && mayHatch);
  // With 3 videos allowed and 1 watched, 2 are left. The video is offered only for a chest that no
  // longer sleeps, and not for one with IF set.
  int left = chest.SPS.WA.AC - chest.WAC;
  bool hasVideo = !isAsleep && left > 0 && !chest.IF;
  // What costs gems never comes where the player has just unlocked it: a clock stands there, if nothing else.
  bool hasClock = isAsleep ? !mayHatch : !hasVideo;
  m_NoUnlockOption->SetShown(hasClock);
  if (hasClock) ShowWhoHatches();

  WatchAD->Object().SetShown(hasVideo);
  videosLeft->Set(std::to_string(left));
  SetWatchButtonTime(chest);

  int price = Slots().OpeningCost(chest);
  CostOfOpening->Set(std::to_string(price));
  CostOfOpening->SetTint(PriceTint({.gems = price}, true));
  // The one thing to do here; a sleeping chest is to be unlocked first.
  OpenNow->Get<Image>()->SetArt(isAsleep ? "ui/button-calm" : "ui/button-go");
  // The wait ends once the id is no longer among those asked for, whether that came with an answer
  // or otherwise.
  if (asked) asked->SetWaiting(Slots().asked.contains(chestId));
}

void ChestPopupView::SetWatchButtonTime(const Slot& chest) {
  int64_t less = chest.SPS.WA.RT, minutes = less / Milliseconds::kMinute;
  // A video that takes off at least all the time left has a text of its own, without a number.
  // Otherwise up to 60 minutes are told as minutes, and more as hours with one decimal: 90 minutes
  // give 1.5.
  if (less >= Slots().RemainingHatchTime(chest)) return timeText->SetTerm("312");
  if (minutes <= 60) return timeText->SetTerm("990", {minutes});
  timeText->SetTerm("989", {RoundEven(double(minutes) / 60, 1)});
}

// This one itself, or the one that is ready first, for which it has to wait.
void ChestPopupView::ShowWhoHatches() {
  const Slot* first = nullptr;
  // Pairs compare their first part first, and false comes before true, so this chest wins whatever
  // its time. Among others the smallest UAT wins: 500 before 700.
  auto rank = [this](const Slot& chest) { return std::pair(chest._id != chestId, chest.UAT); };
  for (auto& other : Slots().told.SS.S)
    if (Slots().StateOf(other) == ChestState::HATCHING && (!first || rank(other) < rank(*first)))
      first = &other;
  // With none hatching, the picture and the time stay as they were.
  if (!first) return;
  busyChest->SetArt("chests/" + ChestLook(first->CHT));
  busyTime->Set(TimerUtility::GetTimeFormat(SecondsLeft(*first)));
}

void ChestPopupView::Ask(Button& button, void (ChestRequests::*request)(const std::string&)) {
  // Set before the request, so that a SetPopupData that comes with the answer finds the right
  // button.
  asked = button.Get<WaitingButton>();
  (ChestRequests::Instance().get()->*request)(chestId);
}

// Whoever has too few gems is led to more, away from here; but not from the first chest of all.
void ChestPopupView::OnOpenNow() {
  auto chest = Slots().GetChestInSlot(chestId);
  // A chest that is gone counts as one that cannot be paid, without its price being asked.
  bool canPay = chest && Of<Purse>().CanPay({.gems = Slots().OpeningCost(*chest)});
  if (chest && !canPay && IsFirstOne())
    return ToastManager::Instance()->ShowToast("Not enough gems to open!");
  // The request below goes out even without enough gems; the popup only closes first. The first
  // chest has returned above with a toast, and its popup stays open.
  if (!canPay) Get<PopupLinker>()->PopupClose();
  Ask(*OpenNow, &ChestRequests::OpenChest);
}
