/*
 * Runs the two offers that can follow a chest. ShowMore keeps the opened chest, which both
 * requests later refer to, so it has to come before either button is tapped. A tap sets its button
 * waiting and hands over to ChestRequests; a failure makes it usable again.
 */
#include "chests/RevealOffers.h"

#include "app/Price.h"
#include "app/WaitingButton.h"
#include "chests/CardReward.h"
#include "chests/ChestRequests.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(RevealOffers);

namespace {
constexpr Vec2 kOnCard{0, -138};
constexpr float kSmallestButton = 0.9f;  // whatever the size of its card
constexpr double kComes = 0.3, kIsSeen = 0.7;
}  // namespace

void RevealOffers::OnCreate() {
  watchBtn->onClick += Handler(this, &RevealOffers::WatchAdForMysteryCard);
  moreBtn->onClick += Handler(this, &RevealOffers::OpenMoreChest);
}

void RevealOffers::ShowMore(const OpenChestResponse& chest) {
  opened = chest;
  isMoreAsked = false;
  moreBtn->Object().SetShown(opened.oneMore > 0);
  // This also turns taps on, so turning them off further down has to come later.
  SetWaiting(*moreBtn, false);
  morePrice->Set(std::to_string(opened.oneMore));
  morePrice->SetTint(PriceTint({.gems = opened.oneMore}, true));
  // The earlier price shows only beside a lower one: paid 100 and now 80 shows both, paid 80 and
  // now 80 shows one.
  bool isCheaper = !opened.sold.empty() && opened.paid > opened.oneMore;
  priceBefore->Object().SetShown(isCheaper);
  priceBefore->Set(std::to_string(opened.paid));
  // Whoever has tapped for one card after the other does so once more, wherever their thumb is.
  moreBtn->Get<Image>()->SetCatchesTaps(false);
  // A call left from the chest before would make the button tappable before its own 0.7 seconds
  // are over.
  CancelCalls(&RevealOffers::SellMore);
  CallLater(kIsSeen, &RevealOffers::SellMore);
}

void RevealOffers::SellMore() {
  moreBtn->Get<Image>()->SetCatchesTaps(true);
}

void RevealOffers::ShowVideo(CardReward& mysteryCard) {
  SceneObject &card = mysteryCard.Object(), &button = watchBtn->Object();
  button.Show();
  SetWaiting(*watchBtn, false);
  button.SetWorldPosition(card.ToWorld(kOnCard));
  button.SetRotation(card.Rotation());
  button.SetScale(0);
  // The button grows with its card, but not below 0.9: a card at 0.62 gets a button at 0.9, one at
  // 1.35 gets 1.35.
  ScaleTo(button, std::max(kSmallestButton, card.Scale().x), kComes).With(Ease::OutBack);
}

void RevealOffers::WatchAdForMysteryCard() {
  SetWaiting(*watchBtn, true);
  // Only a failure ends the waiting here; otherwise it lasts until ShowVideo is called again.
  ChestRequests::Instance()->WatchAdForMysteryCard(opened, {this, [this] { SetWaiting(*watchBtn, false); }});
}

void RevealOffers::OpenMoreChest() {
  SetWaiting(*moreBtn, true);
  // Stays false with too few gems, so IsMoreAsked promises no further chest, though the request
  // below is made either way.
  isMoreAsked = Of<Purse>().CanPay({.gems = opened.oneMore});
  // Whoever has too few gems is led to more, away from here.
  if (!isMoreAsked) onLeave();
  auto failed = [this] {
    isMoreAsked = false;
    SetWaiting(*moreBtn, false);
  };
  ChestRequests::Instance()->OpenOneMore(opened, {this, failed});
}

void RevealOffers::SetWaiting(Button& button, bool isWaiting) {
  button.Get<Image>()->SetCatchesTaps(!isWaiting);
  button.Get<WaitingButton>()->SetWaiting(isWaiting);
}
