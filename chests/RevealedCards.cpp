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

// So many equal cells fit into that room when they are so large.
struct Rows {
  int columns = 1, rows = 1;
  float scale = 0;

  Rows(int count, Vec2 room) {
    for (int across = 1; across <= count; ++across) {
      int down = (count + across - 1) / across;
      float fits =
          std::min({kLargestInRows, room.x / (float(across) * kCell.x), room.y / (float(down) * kCell.y)});
      if (fits > scale) *this = Rows(across, down, fits);
    }
  }

 private:
  Rows(int columns, int rows, float scale) : columns(columns), rows(rows), scale(scale) {}
};

}  // namespace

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
    // They pile up left and right of the one in front.
    float side = index % 2 ? -1 : 1, lean = float(index / 2 % 3) - 1;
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
  int count = int(cards.size());
  float sign = Of<Templates>().IsRightToLeft() ? -1 : 1;
  if (cards.size() <= kInHand) {
    static constexpr float scales[] = {1.35f, 1.14f, 1};
    float scale = scales[count - 1];
    for (int i = 0; i < count; ++i) {
      float aside = sign * (float(i) - float(count - 1) / 2);
      Move(size_t(i),
           {kInFront + Vec2{aside * kCell.x * scale, -24 * aside * aside}, scale, -kLeans * aside});
    }
    return Chest::Stays;
  }
  Vec2 room = Object().Size(), aboveChest = room - Vec2{0, kChestHeight};
  Rows rows(count, aboveChest);
  bool hasChest = rows.scale >= kWorthTheChest;
  if (!hasChest) rows = Rows(count, room);
  float middle = hasChest ? kChestHeight / 2 : 0;
  for (int i = 0; i < count; ++i) {
    int row = i / rows.columns, here = std::min(rows.columns, count - row * rows.columns);
    float aside = float(i % rows.columns) - float(here - 1) / 2, down = float(row) - float(rows.rows - 1) / 2;
    Move(size_t(i),
         {{sign * aside * kCell.x * rows.scale, middle - down * kCell.y * rows.scale}, rows.scale, 0});
  }
  return hasChest ? Chest::Shrinks : Chest::Goes;
}

bool RevealedCards::MergeCards() {
  size_t before = cards.size();
  for (size_t i = 1; i < cards.size(); ++i) {
    auto first = std::ranges::find_if(cards.begin(), cards.begin() + long(i),
                                      [&](auto& kept) { return kept->TakeIn(*cards[i]); });
    if (first == cards.begin() + long(i)) continue;
    SceneObject& repeated = cards[i]->Object();
    MoveTo(repeated, (*first)->Object().Position(), kMoves).With(Ease::InQuad);
    repeated.Destroy(kMoves);
    cards.erase(cards.begin() + long(i--));
  }
  return cards.size() < before;
}

void RevealedCards::PutAway() {
  for (auto& one : cards) ScaleTo(one->Object(), 0, kMoves).With(Ease::InBack);
}
