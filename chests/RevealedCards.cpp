/*
 * Lays out the cards of a chest through three stages. Add makes them hidden, TakeOut brings up one
 * at a time and pushes the one before aside, and ShowAll spreads them as a hand or in rows and
 * tells what becomes of the chest. Positions are worked out from the index in the list, so the
 * order of adding is the order on the screen.
 */
#include "chests/RevealedCards.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(RevealedCards);

namespace {

constexpr Vec2 kCell{336, 436};  // a card with the room around it
constexpr Vec2 kInFront{0, 210}, kAside{404, 60};
constexpr float kLarge = 1.62f, kSmall = 0.62f, kLeans = 7;
constexpr size_t kInHand = 3;
constexpr float kLargestInRows = 1.15f;
constexpr float kChestHeight = 300;  // of one that makes room
constexpr float kWorthTheChest = 0.9f;

// In which direction they are read.
float Sign() {
  // Factor for horizontal offsets: -1 mirrors the layout.
  return Of<Templates>().IsRightToLeft() ? -1 : 1;
}

}  // namespace

// So many equal cells fit into that room when they are so large.
struct RevealedCards::Rows {
  int columns = 1, rows = 1;
  float scale = 0;

  // Tries each number of columns and keeps the one with the largest cells; on a tie, the fewer
  // columns. 5 cards in a room of 1008 by 872 get 0.4 in one column, 0.67 in two, 1 in three and
  // 0.75 in four, so it is 3 columns and 2 rows.
  Rows(int count, Vec2 room) {
    for (int across = 1; across <= count; ++across) {
      // Rounded up, so that a last row that isn't full counts: 5 cards in 3 columns need 2.
      int down = (count + across - 1) / across;
      float fits =
          std::min({kLargestInRows, room.x / (float(across) * kCell.x), room.y / (float(down) * kCell.y)});
      if (fits > scale) *this = Rows(across, down, fits);
    }
  }

 private:
  Rows(int columns, int rows, float scale) : columns(columns), rows(rows), scale(scale) {}
};

struct RevealedCards::Place {
  Vec2 position;
  float scale = 1, turn = 0;
};

void RevealedCards::Clear() {
  for (auto& old : std::exchange(cards, {})) old->Object().Destroy();
}

CardReward& RevealedCards::Add() {
  cards.push_back(Of<Templates>().Copy<CardReward>(card, Object()));
  cards.back()->Object().Hide();
  return *cards.back();
}

CardReward* RevealedCards::FindMystery() {
  auto found = std::ranges::find_if(cards, [](auto& one) { return one->IsMystery(); });
  return found == cards.end() ? nullptr : found->get();
}

void RevealedCards::Move(size_t index, const Place& to) {
  SceneObject& object = cards[index]->Object();
  MoveTo(object, to.position, kMoves).With(Ease::OutBack, 1);
  ScaleTo(object, to.scale, kMoves).With(Ease::OutBack, 1);
  TurnTo(object, to.turn, kMoves);
}

void RevealedCards::TakeOut(size_t index, Vec2 from) {
  if (index > 0) {
    // They pile up on both sides of the one in front, the first where one begins to read.
    float side = index % 2 ? -Sign() : Sign(), lean = float(index / 2 % 3) - 1;
    // Read from the left, card 0 goes to x -404, y 74, unturned, and card 1 to x 404, y 60, turned
    // by -7. The lean repeats after three cards on a side.
    Move(index - 1, {{side * kAside.x, kAside.y - 14 * lean}, kSmall, kLeans * (lean - side)});
  }
  SceneObject& object = cards[index]->Object();
  object.Show();
  object.SetWorldPosition(from);
  object.SetScale(0.2f);
  MoveTo(object, kInFront, kComesOut).With(Ease::OutBack, 1.2f);
  ScaleTo(object, kLarge, kComesOut).With(Ease::OutBack);
  cards[index]->TurnOver();
}

RevealedCards::Chest RevealedCards::ShowAll() {
  if (cards.size() <= kInHand) {
    ShowHand();
    return Chest::Stays;
  }
  Vec2 room = Object().Size();
  // Tried first with 300 less in height. 5 cards in 1008 by 1172 still reach 1 there, and the
  // chest shrinks; in 1008 by 1000 they reach only 0.8, below 0.9, so the chest goes and the cards
  // get the whole room.
  Rows aboveChest(int(cards.size()), room - Vec2{0, kChestHeight});
  bool hasChest = aboveChest.scale >= kWorthTheChest;
  ShowRows(hasChest ? aboveChest : Rows(int(cards.size()), room), hasChest ? kChestHeight / 2 : 0);
  return hasChest ? Chest::Shrinks : Chest::Goes;
}

void RevealedCards::ShowHand() {
  // Indexed by the number of cards, so a larger kInHand needs more entries here.
  constexpr float scales[] = {0, 1.35f, 1.14f, 1};
  float scale = scales[cards.size()];
  for (size_t i = 0; i < cards.size(); ++i) {
    // Steps from the middle: -1, 0, 1 for three cards, -0.5 and 0.5 for two. The outer ones sit
    // lower and are tilted.
    float aside = Sign() * (float(i) - float(cards.size() - 1) / 2);
    Move(i, {kInFront + Vec2{aside * kCell.x * scale, -24 * aside * aside}, scale, -kLeans * aside});
  }
}

void RevealedCards::ShowRows(const Rows& in, float middle) {
  Vec2 cell = kCell * in.scale;
  for (int i = 0, count = int(cards.size()); i < count; ++i) {
    // A short last row is centred by its own count: 2 cards below 3 stand at -0.5 and 0.5.
    int row = i / in.columns, here = std::min(in.columns, count - row * in.columns);
    float aside = float(i % in.columns) - float(here - 1) / 2, down = float(row) - float(in.rows - 1) / 2;
    Move(size_t(i), {{Sign() * aside * cell.x, middle - down * cell.y}, in.scale, 0});
  }
}

bool RevealedCards::MergeCards() {
  size_t before = cards.size();
  for (size_t i = 1; i < cards.size(); ++i) {
    // Only earlier cards are asked, so the first of its item stays. TakeIn also does the merging,
    // and must not be called just to test.
    auto first = std::ranges::find_if(cards.begin(), cards.begin() + long(i),
                                      [&](auto& kept) { return kept->TakeIn(*cards[i]); });
    if (first == cards.begin() + long(i)) continue;
    SceneObject& repeated = cards[i]->Object();
    MoveTo(repeated, (*first)->Object().Position(), kMoves).With(Ease::InQuad);
    repeated.Destroy(kMoves);
    // The next card slides into this index, so it is visited again. The object outlives its entry
    // until its move is over. The gap stays until the cards are laid out anew.
    cards.erase(cards.begin() + long(i--));
  }
  return cards.size() < before;
}

void RevealedCards::OfferUpgrades() {
  for (auto& one : cards) one->OfferUpgrade();
}

// Only shrinks them; they stay in the list until Clear.
void RevealedCards::PutAway() {
  for (auto& one : cards) ScaleTo(one->Object(), 0, kMoves).With(Ease::InBack);
}
