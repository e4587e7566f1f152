/*
 * Shows won chests one at a time in a popup and sends what they hold to the counters. Show finds
 * or opens the popup and Add queues the reveal. Play then takes out card after card, each step
 * waiting for isTapped, which a finger or a timer sets. ShowAll lays the cards out and brings up
 * the buttons, and from then on active buttons mean a chest that is seen but not yet claimed.
 * ClaimReward starts the flights, and GoOn drops the next chest or closes the popup.
 */
#include "chests/ChestRevealScreen.h"

#include "app/GenericEconomyHeaderController.h"
#include "app/NumberText.h"
#include "app/RefuseBackKey.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "items/ItemRecords.h"
#include "menu/PopupOrderManager.h"

COMPONENT(ChestRevealScreen);

namespace {

constexpr double kDrops = 0.7, kOpens = 0.3;
constexpr double kShowsLastCard = 1.1, kShowsNewItem = 0.9, kGreets = 0.5, kHintsAfter = 1.5, kIsSeen = 1,
                 kMoves = RevealedCards::kMoves;
constexpr Vec2 kInChest{0, 60};  // where its cards come from
struct ChestPlace {
  Vec2 position;
  float scale;
};
// Arrange picks a row by the number that cards->ShowAll() returns, so the rows must keep the order
// of that enum. Scale 0 in the last makes the chest vanish.
constexpr ChestPlace kChestPlaces[] = {
    {{0, 290}, 1}, {{0, 262}, 0.52f}, {{0, 262}, 0}};  // RevealedCards::Chest
constexpr Vec2 kClaim{600, 190}, kClaimBesideMore{484, 190};

// Fill adds the money cards in this order and ClaimReward counts through them in the same one, so
// that gems rise from the gem card and not from the coins.
constexpr GACHA::CurrencyType kOrder[] = {GACHA::CurrencyType::COIN, GACHA::CurrencyType::GEMS,
                                          GACHA::CurrencyType::BRICKS, GACHA::CurrencyType::ENERGY};

// A calendar above it would hide what it brings itself: no tap would lead on.
const KeepsPopupsBack whileOneIsRevealed([] {
  auto flow = ScreenFlow::Instance();
  return flow && flow->Find(EPopup::CHEST_REVEAL);
});

// Coins that come with the card of an item, since nobody needs more of it.
std::optional<ExtraCurrency> SpareOf(const std::optional<CardData>& card) {
  bool isItem = card && card->RC != CardRewardCategory::Currency;
  return isItem && card->CU && card->CU->A > 0 ? card->CU : std::nullopt;
}

}  // namespace

void ChestReveal::Show() const {
  if (won == Money() && opened.CA.empty()) return then();
  auto flow = ScreenFlow::Instance();
  auto open = flow ? flow->Find(EPopup::CHEST_REVEAL) : nullptr;
  ChestRevealScreen* screen = open ? open->Get<ChestRevealScreen>() : nullptr;
  // A screen with an empty queue is closing already, so the reveal gets a new popup instead.
  if (flow && (!screen || screen->IsClosing()))
    screen = flow->ShowPopup<ChestRevealScreen>(EPopup::CHEST_REVEAL);
  if (screen) return screen->Add(*this);
  Of<Purse>().Release(held);
  then();
}

void ChestRevealScreen::OnCreate() {
  touch->onClick += Handler(this, &ChestRevealScreen::Tap);
  newItem->onClick += Handler(this, &ChestRevealScreen::Tap);
  claimBtn->onClick += Handler(this, &ChestRevealScreen::ClaimReward);
  offers->onLeave += Handler(this, &ChestRevealScreen::ClaimReward);
  Get<PopupLinker>()->onBack += Handler(this, &ChestRevealScreen::OnBack);
  header = GenericEconomyHeaderController::Instance();
  if (header) header->BeginCollecting(true);
}

void ChestRevealScreen::OnDestroy() {
  if (header) header->EndCollecting();
  // What flies already arrives without it.
  for (size_t i = isClaimed ? 1 : 0; i < reveals.size(); ++i) Of<Purse>().Release(reveals[i].held);
}

// Nobody leaves before they have seen all of it.
void ChestRevealScreen::OnBack() {
  // A mystery card can bring the greeting of a new item while the buttons are already there, hence
  // the second check.
  bool isSeen = buttons->IsActive() && !newItem->Object().IsActive();
  isSeen ? ClaimReward() : RefuseBackKey();
}

void ChestRevealScreen::Add(const ChestReveal& reveal) {
  if (TakeMysteryCard(reveal)) return;
  reveals.push_back(reveal);
  if (reveals.size() == 1)
    Play();
  else if (buttons->IsActive() && offers->IsMoreAsked())  // not while the next one plays already
    ClaimReward();
}

void ChestRevealScreen::Fill() {
  title->SetTerm(Current().title, Current().titleValues);
  closed->SetArt("chests/" + Current().chest);
  open->SetArt("chests/" + Current().chest + "-open");
  light->SetOpacity(0);
  stand->SetPosition(kChestPlaces[0].position);
  stand->SetScale(1);
  isClaimed = false;
  offers->HideVideo();
  buttons->Hide();
  fireworks->Hide();

  cards->Clear();
  still = Current().won;
  // Spare coins get no money card of their own. With 250 coins won, 50 of them spare, the coin
  // card says 200, while `still` stays at 250 until the item's card is out and SetAdditionalReward
  // sends off the 50.
  Money onCards = still;
  for (auto& card : Current().opened.CA)
    if (auto spare = SpareOf(card)) onCards += -Money::Of(spare->CUT, spare->A);
  for (auto currency : kOrder)
    if (onCards[currency] > 0) cards->Add().SetInfo(currency, onCards[currency]);
  for (auto& card : Current().opened.CA)
    if (card.RC != CardRewardCategory::Currency) cards->Add().SetInfo(card);
}

Routine ChestRevealScreen::Play() {
  isTapped = false;
  Fill();
  hint->SetTerm("rewards.tap");
  chest->Play("Drops");
  PlaySound(EGameSfx::CHEST_DROP);
  co_await Seconds(kDrops);
  info->SetShown(!isTapped);
  co_await Tapped();
  info->Hide();
  chest->Play("Opens");
  PlaySound(Current().opens);
  FadeTo(*light, 1, kOpens * 2).After(kOpens);
  co_await Seconds(kOpens);
  hint->SetTerm("rewards.tap-next");
  for (size_t i = 0; i < cards->Count(); ++i) {
    TakeOut(i);
    co_await Seconds(RevealedCards::kComesOut);
    SetAdditionalReward(i);
    bool isNew = (*cards)[i].IsNew(), isLast = i + 1 == cards->Count();
    // A new item or the last card moves on by itself, as the timer calls Tap: after 0.9 seconds if
    // it is new, else after 1.1. Any other card waits for the player, with a hint after 1.5.
    if (isNew || isLast)
      CallLater(isNew ? kShowsNewItem : kShowsLastCard, &ChestRevealScreen::Tap);
    else
      CallLater(kHintsAfter, &ChestRevealScreen::ShowTapInfo);
    co_await Tapped();
    // When the player was faster, the timer's own tap is still to come and would skip the next
    // card.
    CancelCalls();
    info->Hide();
    extra->Hide();
    if (isNew) co_await GreetNewItem(&(*cards)[i]);
  }
  ShowAll();
}

// A tap that came a little early counts as well, so that nobody has to wait for the motion.
Routine ChestRevealScreen::Tapped() {
  co_await Until([this] { return isTapped; });
  isTapped = false;
}

// --- One card after the other ---

void ChestRevealScreen::TakeOut(size_t card) {
  if (card > 0) chest->Play("Gives");
  cards->TakeOut(card, stand->ToWorld(kInChest));
  starEffect->Restart();
  PlaySound(EGameSfx::CARD_REVEAL);
  ShowLeft(cards->Count() - card - 1);
}

// How many cards are still in the chest.
void ChestRevealScreen::ShowLeft(size_t count) {
  left->SetShown(count > 0);
  leftCount->Set(std::to_string(count));
}

void ChestRevealScreen::SetAdditionalReward(size_t card) {
  auto spare = SpareOf((*cards)[card].Card());
  if (!spare) return;
  extra->Show();
  extraIcon->SetArt(ArtOf(spare->CUT));
  extraAmount->Set("+" + NumberText(spare->A));
  // Taken off here, or ClaimReward would let the same coins fly a second time.
  still += -Money::Of(spare->CUT, spare->A);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation({.type = CollectAnimationOf(spare->CUT),
                                                                    .amount = spare->A,
                                                                    .origin = MiddleOf(extraIcon->Object()),
                                                                    .held = Current().held});
}

Routine ChestRevealScreen::GreetNewItem(Ref<CardReward> card) {
  auto& won = *card->Card();
  newItem->Greet(won.INT, CardReward::ItemOf(won));
  co_await Seconds(kGreets);  // a tap before that was meant for the cards
  isTapped = false;
  co_await Tapped();
  newItem->Object().Hide();
}

// --- All of them ---

void ChestRevealScreen::ShowAll() {
  Arrange();
  fireworks->Show();
  offers->ShowMore(Current().opened);
  claimBtn->Object().SetSize(Current().opened.oneMore > 0 ? kClaimBesideMore : kClaim);
  buttons->Show();
  buttons->SetScale(0);
  ScaleTo(*buttons, 1, kMoves).With(Ease::OutBack);
  CallLater(kMoves, &ChestRevealScreen::MergeCards);
}

void ChestRevealScreen::Arrange() {
  auto& place = kChestPlaces[int(cards->ShowAll())];
  MoveTo(*stand, place.position, kMoves);
  ScaleTo(*stand, place.scale, kMoves);
}

void ChestRevealScreen::MergeCards() {
  // The player may have claimed the chest during the delay, which hides the buttons and puts the
  // cards away. ShowOffers and OfferUpgrades check for the same reason.
  if (!buttons->IsActive()) return;
  if (!cards->MergeCards()) return ShowOffers();
  CallLater(kMoves, &ChestRevealScreen::Arrange);
  CallLater(kMoves * 2, &ChestRevealScreen::ShowOffers);
}

// What can be done with single cards.
void ChestRevealScreen::ShowOffers() {
  if (!buttons->IsActive()) return;
  if (CardReward* mystery = cards->FindMystery()) offers->ShowVideo(*mystery);
  CallLater(kIsSeen, &ChestRevealScreen::OfferUpgrades);
}

// Not at once: a tap that was still meant for the next card would pay.
void ChestRevealScreen::OfferUpgrades() {
  if (!buttons->IsActive()) return;
  cards->OfferUpgrades();
  // From here on no tap on it is needed; ClaimReward brings it back for the next chest.
  touch->Object().Hide();
}

// False when that isn't what is under the mystery card here.
bool ChestRevealScreen::TakeMysteryCard(const ChestReveal& found) {
  // Only a chest whose cards all lie open can take it, and only with the same CID. Otherwise Add
  // queues the reveal as a chest of its own.
  bool isHere = buttons->IsActive() && Current().opened.CID == found.opened.CID;
  CardReward* mystery = isHere ? cards->FindMystery() : nullptr;
  if (!mystery || found.opened.CA.empty()) return false;
  offers->HideVideo();
  mystery->SetInfo(found.opened.CA.front());
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(found.held, found.won,
                                                                   MiddleOf(mystery->Object()));
  TurnMysteryCard(mystery);
  found.then();
  return true;
}

Routine ChestRevealScreen::TurnMysteryCard(Ref<CardReward> mystery) {
  mystery->TurnOver();
  PlaySound(EGameSfx::CARD_REVEAL);
  co_await Seconds(kShowsNewItem);
  // In the meantime the chest may have been claimed, so the card and the buttons are checked
  // again.
  if (mystery && mystery->IsNew() && buttons->IsActive()) co_await GreetNewItem(mystery);
  MergeCards();
}

struct ChestRevealScreen::Claimed {
  ChestReveal reveal;
  bool isShown = true;  // not yet the next one
  int inTheAir = 1;     // one more than there are, so that it can't be over before the last has begun
};

void ChestRevealScreen::ClaimReward() {
  // The button, the back key, the offers and Add can all lead here. Only the first call counts,
  // until GoOn clears isClaimed.
  if (reveals.empty() || std::exchange(isClaimed, true)) return;
  PlaySound(EGameSfx::COLLECT_BUTTON);
  buttons->Hide();
  touch->Object().Show();
  offers->HideVideo();
  // A copy that all the flights share, since GoOn may erase the front reveal while its money is
  // still in the air.
  auto claimed = std::make_shared<Claimed>(Claimed{Current()});
  size_t next = 0;
  for (auto currency : kOrder) {
    if (still[currency] <= 0) continue;
    // With coins and gems the count goes from 1 to 3. OnPutAway takes one off, each landing
    // another, and at 0 OnLanded settles the chest.
    ++claimed->inTheAir;
    ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
        {.type = CollectAnimationOf(currency),
         .amount = still[currency],
         .origin = MiddleOf((*cards)[next++].Object()),
         .held = Current().held,
         .callback = {this, [this, claimed] { OnLanded(*claimed); }},
         .isDiscarded = currency == GACHA::CurrencyType::ENERGY && Current().isEnergyDiscarded});
  }
  cards->PutAway();
  CallLater(kMoves, &ChestRevealScreen::OnPutAway, claimed);
}

// The next one drops while all of that still flies.
void ChestRevealScreen::OnPutAway(std::shared_ptr<Claimed> claimed) {
  // With nothing waiting, isShown stays true and the popup stays open until the last flight has
  // landed, when OnLanded calls GoOn. The exchange keeps one chest from erasing two reveals.
  if (reveals.size() > 1 && std::exchange(claimed->isShown, false)) GoOn();
  OnLanded(*claimed);
}

void ChestRevealScreen::OnLanded(Claimed& claimed) {
  if (--claimed.inTheAir > 0) return;
  Of<Purse>().Release(claimed.reveal.held);
  if (claimed.isShown) GoOn();
  // Comes last, so that a chest shown by `then` finds the queue already moved on.
  claimed.reveal.then();
}

void ChestRevealScreen::GoOn() {
  reveals.erase(reveals.begin());
  // The reveal that is now in front isn't claimed, and OnDestroy would otherwise leave its money
  // held.
  isClaimed = false;
  if (reveals.empty())
    Get<PopupLinker>()->PopupClose();
  else
    Play();
}
