#include "match/board/TokenStack.h"

#include <algorithm>
#include <utility>

namespace {

// Where the slots lie across a cell, for two tokens up to eight. More use the eight again.
constexpr int kMost = 8;
constexpr float kSlots[kMost - 1][kMost] = {{10, -10},
                                            {10, -10, 0},
                                            {10, -10, -3.3f, 3.3f},
                                            {10, -10, -5, 0, 5},
                                            {10, -6, -10, -2, 2, 6},
                                            {10, -3.3f, -10, -6.6f, 0, 3.3f, 6.6f},
                                            {10, 0, -10, -7, -3.5f, 2.5f, 5, 7.5f}};
constexpr float kWidth = 1.45f, kBehind = 15;

TokenStack::Slot SlotOf(int slot, int count) {
  auto& places = kSlots[std::min(count, kMost) - 2];
  slot %= std::min(count, kMost);
  // In a crowd every other one stands a step behind, so that its head shows.
  auto before =
      std::count_if(places, places + std::min(count, kMost), [&](float x) { return x < places[slot]; });
  return {{places[slot] * kWidth, count > 2 && before % 2 ? kBehind
                                  : count > 2             ? -4.f
                                                          : 0.f},
          TokenStack::kStacked};
}

}  // namespace

std::vector<TokenStack::Slot> TokenStack::OnCell(const std::vector<EColor>& tokens, EColor inTurn) {
  int count = int(tokens.size());
  if (count == 1) return {{{}, kOnPath}};
  std::vector<Slot> slots(tokens.size());
  int first = 0, last = count - 1;
  for (int step = 0; step < 4; ++step) {
    EColor color = EColor((int(inTurn) + step) % 4);
    bool isFirst = true;
    for (size_t i = 0; i < tokens.size(); ++i)
      if (tokens[i] == color) slots[i] = SlotOf(std::exchange(isFirst, false) ? first++ : last--, count);
  }
  return slots;
}

TokenStack::Slot TokenStack::AtHome(int i, int count, int side) {
  constexpr float scales[] = {0.7f, 0.6f, 0.5f, 0.5f};
  constexpr Vec2 one[] = {{0, -64}}, two[] = {{-26, -70}, {26, -70}},
                 four[] = {{0, -76}, {-42, -76}, {42, -76}, {0, -33}};
  const Vec2* places = count == 1 ? one : count == 2 ? two : four;
  Vec2 place = places[std::min(i, 3)];
  for (; side > 0; --side) place = {place.y, -place.x};
  float scale = scales[std::clamp(count, 1, 4) - 1];
  // A token stands on its foot: its middle belongs there.
  constexpr float kHalf = 20;
  return {place - Vec2{0, kHalf * scale}, scale};
}
