#include "match/board/TokenStack.h"

#include <algorithm>
#include <utility>

namespace {

// How a crowd of up to so many stands: in rows, the more the smaller.
struct Crowd {
  int most, columns;
  float scale, apart, behind;
};
constexpr Crowd kCrowds[] = {{2, 2, TokenStack::kStacked, 29, 0},
                             {4, 2, 0.58f, 28, 22},
                             {9, 3, 0.44f, 21, 17},
                             {16, 4, 0.35f, 17, 13}};

// From the front row to the back, each from the right.
TokenStack::Slot SlotOf(int slot, int count) {
  constexpr float kFoot = 34, kFrontFoot = -27;  // of a token as it is drawn, and of the front row
  const Crowd& crowd = *std::ranges::find_if(kCrowds, [&](auto& c) { return count <= c.most; });
  int row = slot / crowd.columns, inRow = std::min(crowd.columns, count - row * crowd.columns);
  float x = (float(inRow - 1) / 2 - float(slot % crowd.columns)) * crowd.apart;
  return {{x, kFrontFoot + float(row) * crowd.behind + kFoot * crowd.scale}, crowd.scale};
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
