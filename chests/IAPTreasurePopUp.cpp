/*
 * Shows the row of gifts and carries a claim from the tap until the gift has landed. FreeClaim and
 * Claim send the request, OnClaimed takes the answer, and after a success MoveSlots flies the gift
 * off, closes the gap and fills the end of the row. isBusy spans all of that and keeps
 * FetchSlotData from rebuilding the row under the animation. isAsked keeps a tap made during the
 * move, which MoveSlots turns into the next claim.
 */
#include "chests/IAPTreasurePopUp.h"

#include "app/GameConfig.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/TimerUtility.h"
#include "base/Milliseconds.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "chests/TreasurePictures.h"
#include "chests/TreasureSlot.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "net/Purse.h"

COMPONENT(IAPTreasurePopUp);

namespace {

// Seconds, in the order in which MoveSlots uses them.
constexpr double kIsSeen = 0.7, kShrinks = 0.2, kMoves = 0.3, kFollows = 0.06, kGrows = 0.25;

TreasureOffer& Offer() {
  return OfPlayer<TreasureOffer>();
}
const std::vector<ActiveSlot>& Gifts() {
  return Offer().treasureIAPData.data.AS;
}

const InPopupOrder treasure{{.kind = POPUPORDER::IAPTreasurePopup,
                             .popup = EPopup::IAP_TREASURE_POPUP,
                             .isDue =
                                 [](const PopupData&) {
                                   // With the default of 2, one online match is too few and the
                                   // second makes it due. OnCreate lowers the flag, so a popup
                                   // that has been open once, even by the button, isn't due again.
                                   return Offer().Left() > 0 && Offer().ShowIAPTreasurePopup &&
                                          TheLastMatch().onlineGamesPlayedCount >=
                                              Offer().gamesCountToShowIAPTreasure;
                                 },
                             .room = PopupKind::Room::AsPresent}};

}  // namespace

void IAPTreasurePopUp::OnCreate() {
  closeBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  Offer().ShowIAPTreasurePopup = false;
  ShowTreasurePicture(TheConfig().IapTreasure.IAPTreasure_Header, *Img_Header);
  ChestRequests::Instance()->onTreasure += Handler(this, &IAPTreasurePopUp::FetchSlotData);
  FetchSlotData();
  header = GenericEconomyHeaderController::Instance();
  // Paired with EndCollecting in OnDestroy; both are skipped when there is no header.
  if (header) header->BeginCollecting(true);
}

void IAPTreasurePopUp::OnDestroy() {
  if (header) header->EndCollecting();
  // Closed in the middle of a claim, the popup won't see the gift land, so the purse must let go
  // of it here.
  if (isBusy) Of<Purse>().Release(kTreasureHeld);
}

void IAPTreasurePopUp::OnFrame() {
  bool isOver = Offer().Left() == 0;
  endTimeText->Set(TimerUtility::GetFormattedTime(Milliseconds::InSeconds(Offer().Left())));
  // The end of the event waits for a running claim, or the row would vanish under the gift in
  // flight. The clock above goes on.
  if (isBusy || over->IsShown() == isOver) return;
  over->SetShown(isOver);
  for (auto& part : {slots, way}) part->SetShown(!isOver);
  speech->SetTerm(isOver ? "treasure.over" : "treasure.next");
}

void IAPTreasurePopUp::FetchSlotData() {
  if (isBusy) return;
  // The list is emptied before the objects go, so it never holds a slot that is being destroyed.
  for (auto& old : std::exchange(allTreasureSlots, {})) old->Object().Destroy();
  // The shorter list decides: 6 gifts on 4 poses make 4 slots.
  for (size_t place = 0; place < std::min(Gifts().size(), slotPoses.size()); ++place) CreateNewSlot(place);
}

// The place must lie within both Gifts and slotPoses, and be the next free index, since the slot
// is appended to the row.
TreasureSlot& IAPTreasurePopUp::CreateNewSlot(size_t place) {
  auto& made = *Of<Templates>().Copy<TreasureSlot>(slot, *slots);
  allTreasureSlots.push_back(&made);
  made.Object().SetWorldPosition(slotPoses[place]->WorldPosition());
  made.SetSlotData(Gifts()[place]);
  made.SetPlace(int(place));
  made.onFreeClaim += Handler(this, &IAPTreasurePopUp::FreeClaim);
  made.onLocked += Handler(this, &IAPTreasurePopUp::SayWhatComesFirst);
  return made;
}

void IAPTreasurePopUp::SayWhatComesFirst() {
  constexpr const char* kFirstTheOneBefore = "663";
  speech->SetTerm(kFirstTheOneBefore);
  PunchScale(*speech->Object().Parent(), 0.08f, 0.4);
}

void IAPTreasurePopUp::FreeClaim() {
  if (TellIfOffline()) return;
  // Noted even while busy: a tap during the move isn't lost, but claimed when MoveSlots ends.
  isAsked = true;
  allTreasureSlots.front()->SetWaiting(true);
  if (!isBusy) Claim();
}

void IAPTreasurePopUp::Claim() {
  isBusy = true;
  ChestRequests::Instance()->ClaimTreasure(Handler(this, &IAPTreasurePopUp::OnClaimed));
}

void IAPTreasurePopUp::OnClaimed(bool isClaimed) {
  isAsked = false;
  // The front is still the slot that was claimed, as the row isn't rebuilt while isBusy. After a
  // success isBusy stays up until MoveSlots has finished.
  allTreasureSlots.front()->SetWaiting(false);
  if (isClaimed) return void(Run(MoveSlots()));
  isBusy = false;
}

Routine IAPTreasurePopUp::MoveSlots() {
  TreasureSlot& first = *allTreasureSlots.front();
  SceneObject& taken = first.Object();
  first.SlotCollected();
  PlaySound(EGameSfx::COLLECT_BUTTON);
  // Lowered before the flight starts, or the landing of the gift before would end the wait below
  // at once.
  hasLanded = false;
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      kTreasureHeld, first.Gift(), MiddleOf(taken), Handler(this, &IAPTreasurePopUp::OnLanded));
  co_await Seconds(kIsSeen);
  PlaySound(EGameSfx::SLOTMOVEIAP);
  ScaleTo(taken, 0, kShrinks).With(Ease::InBack);
  co_await Seconds(kShrinks);
  taken.Destroy();
  allTreasureSlots.erase(allTreasureSlots.begin());
  // Each slot sets off 0.06 seconds after the one before it. With 3 left, that and the last move
  // take 3 * 0.06 + 0.3 = 0.48 seconds.
  for (size_t place = 0; place < allTreasureSlots.size(); ++place) {
    allTreasureSlots[place]->SetPlace(int(place));
    MoveWorldTo(allTreasureSlots[place]->Object(), slotPoses[place]->WorldPosition(), kMoves)
        .With(Ease::InOutQuad);
    co_await Seconds(kFollows);
  }
  co_await Seconds(kMoves);
  // With 3 slots left and 4 gifts known, the new one is made at place 3, which the move has freed.
  // With no further gift the row just gets shorter.
  if (allTreasureSlots.size() < Gifts().size()) {
    SceneObject& next = CreateNewSlot(allTreasureSlots.size()).Object();
    next.SetScale(0);
    ScaleTo(next, 1, kGrows).With(Ease::OutBack);
  }
  co_await Until([this] { return hasLanded; });
  isBusy = false;
  if (isAsked) Claim();
}
