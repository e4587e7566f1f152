#pragma once

#include <vector>

#include "chests/CardReward.h"

// The cards that came out of a chest. The next one comes up large, those before it lie aside, and at the end
// all of them are side by side, as large as there is room.
class RevealedCards : public Component {
 public:
  static constexpr double kComesOut = 0.42, kMoves = 0.3;

  void Clear();
  CardReward& Add();
  size_t Count() const { return cards.size(); }
  CardReward& operator[](size_t index) { return *cards[index]; }
  CardReward* FindMystery();

  // From that place on the screen.
  void TakeOut(size_t index, Vec2 from);
  // What becomes of the chest: it stays below a few cards, makes room for more, and goes when there are many.
  enum class Chest { Stays, Shrinks, Goes };
  Chest ShowAll();
  // Cards of one item that came apart become one. False when there are none.
  bool MergeCards();
  void OfferUpgrades();
  void PutAway();
  TEMPLATE_FIELDS(card)

 private:
  struct Place;
  struct Rows;
  void ShowHand();
  void ShowRows(const Rows& in, float middle);
  void Move(size_t index, const Place& to);

  std::string card;  // the template of one
  std::vector<Ref<CardReward>> cards;
};
