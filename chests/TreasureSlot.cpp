/*
 * Draws one gift of the treasure event and passes on the taps on it. SetSlotData has to come
 * before SetPlace, because the chest's picture depends on the gift stored there. The slot claims
 * nothing itself: it raises onFreeClaim or onLocked, and SetWaiting and SlotCollected let its
 * owner show how the claim goes.
 */
#include "chests/TreasureSlot.h"

#include "app/AbbrevationUtility.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/WaitingButton.h"
#include "base/Text.h"
#include "chests/TreasurePictures.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(TreasureSlot);

namespace {

constexpr int kBoxes = 3;        // pictures of the event's own
constexpr int kLongest = 9'999;  // beside another reward

int KindsOf(const TreasureValue& gift) {
  return (gift.C > 0) + (gift.G > 0) + (gift.E > 0);
}

// The more kinds of rewards, the richer the chest.
const char* LookOf(const TreasureValue& gift) {
  // 500 coins with 2 gems are two kinds, so "crystal"; energy on top makes it "diamond". The
  // amounts themselves do not count.
  if (KindsOf(gift) > 1) return KindsOf(gift) == 2 ? "crystal" : "diamond";
  return gift.C ? "bronze" : gift.G ? "silver" : "gold";
}

}  // namespace

void TreasureSlot::OnCreate() {
  freeButton->onClick += {this, [this] { onFreeClaim(); }};
  lockedButton->onClick += Handler(this, &TreasureSlot::ShowLocked);
}

void TreasureSlot::SetSlotData(const ActiveSlot& slot) {
  gift = slot.V;
  // In the order of the rewards in the template, which may hold no more than these three.
  int amounts[] = {gift.C, gift.G, gift.E};
  for (size_t kind = 0; kind < rewards.size(); ++kind) {
    int amount = amounts[kind];
    rewards[kind]->SetShown(amount > 0);
    // A gift of one kind has room for its whole number. Beside another, 9'999 is still written out
    // and 10'000 is shortened.
    bool isShort = KindsOf(gift) == 1 || amount <= kLongest;
    rewards[kind]->GetBelow<::Text>()->Set(isShort ? NumberText(amount)
                                                   : AbbrevationUtility::AbbreviateNumber(amount));
  }
}

void TreasureSlot::SetPlace(int place) {
  bool isFirst = place == 0;
  number->Set(std::to_string(place + 1));
  tile->SetArt(isFirst ? "ui/tile-gold" : "ui/tile-cream");
  badge->SetTint(Color::Hex(isFirst ? 0x35B120 : 0x7A45E0));
  chest->SetArt(std::string("chests/") + LookOf(gift) + (isFirst ? "-open" : ""));
  rays->SetShown(isFirst);
  freeButton->Object().SetShown(isFirst);
  lockedButton->Object().SetShown(!isFirst);
  // The pictures repeat after three places: place 4 has number 1 again.
  ShowTreasurePicture(Fill("{0}{1}.png", TheConfig().IapTreasure.Box_, place % kBoxes), *box);
}

void TreasureSlot::SlotCollected() {
  freeButton->Object().Hide();
  collectedTickMarck->Show();
  collectedTickMarck->SetScale(0);
  ScaleTo(*collectedTickMarck, 1, 0.25).With(Ease::OutBack);
}

void TreasureSlot::SetWaiting(bool isWaiting) {
  freeButton->Get<WaitingButton>()->SetWaiting(isWaiting);
}

void TreasureSlot::ShowLocked() {
  PunchScale(*lockIcon, 0.3f, 0.4);
  onLocked();
}
