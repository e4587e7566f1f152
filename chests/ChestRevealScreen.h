/*
 * Declares the popup component that plays queued reveals one after another. Add puts them in, the
 * coroutine Play leads through the cards of the first, and the claiming methods send off its money
 * and move on to the next. The steps hang on isTapped: Tap sets it, and Tapped waits for it and
 * clears it.
 */
#pragma once

#include <vector>

#include "chests/ChestReveal.h"
#include "chests/RevealOffers.h"
#include "chests/RevealedCards.h"
#include "engine/ui/Particles.h"
#include "items/NewItem.h"

class GenericEconomyHeaderController;

// The screen behind ChestReveal.
class ChestRevealScreen : public Component {
 public:
  void Add(const ChestReveal& reveal);
  // GoOn empties the queue just before it closes the popup.
  bool IsClosing() const { return reveals.empty(); }
  TEMPLATE_FIELDS(title, stand, chest, closed, open, light, starEffect, fireworks, cards, extra, extraIcon,
                  extraAmount, info, hint, left, leftCount, touch, newItem, offers, buttons, claimBtn)

 private:
  void OnCreate() override;
  void OnDestroy() override;
  void OnBack();
  Routine Play();
  Routine Tapped();
  void Tap() { isTapped = true; }
  void Fill();

  // One card after the other.
  void TakeOut(size_t card);
  void ShowLeft(size_t count);
  void SetAdditionalReward(size_t card);
  Routine GreetNewItem(Ref<CardReward> card);
  void ShowTapInfo() { info->Show(); }

  // All of them.
  void ShowAll();
  void Arrange();
  void MergeCards();
  void ShowOffers();
  void OfferUpgrades();
  bool TakeMysteryCard(const ChestReveal& found);
  Routine TurnMysteryCard(Ref<CardReward> mystery);
  void ClaimReward();
  struct Claimed;
  void OnPutAway(std::shared_ptr<Claimed> claimed);
  void OnLanded(Claimed& claimed);
  void GoOn();

  // Needs a reveal in the queue. GoOn erases the first, so a reference from here must not be kept
  // beyond that.
  const ChestReveal& Current() const { return reveals.front(); }
  std::vector<ChestReveal> reveals;  // the first is the one that is shown
  Money still;                       // what of the first hasn't begun to fly
  bool isTapped = false, isClaimed = false;
  // May be null, so it is checked before each use.
  Ref<GenericEconomyHeaderController> header;

  Ref<::Text> title, hint, leftCount, extraAmount;
  Ref<Animator> chest;
  Ref<Image> closed, open, extraIcon;
  Ref<Fader> light;
  Ref<Particles> starEffect;
  Ref<RevealedCards> cards;
  Ref<NewItem> newItem;
  Ref<RevealOffers> offers;
  Ref<SceneObject> stand, info, left, fireworks, extra, buttons;
  Ref<Button> touch, claimBtn;
};
