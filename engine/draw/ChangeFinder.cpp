/*
 * Draws nothing but notes each filled shape as a hash and a box, and finds the boxes in which two
 * frames differ. All Fills of a frame come first, then one call of Changes, which keeps the marks
 * to compare with the next frame.
 */
#include <cmath>
#include <unordered_map>
#include <utility>

#include "engine/draw/Texture.h"

namespace {

constexpr size_t kMostParts = 6;

void Mix(uint64_t& hash, uint64_t with) {
  hash = (hash ^ with) * 0x9E3779B97F4A7C15u;
  hash ^= hash >> 29;
}
void Mix(uint64_t& hash, float a, float b) {
  uint32_t parts[2];
  static_assert(sizeof a == sizeof parts[0]);
  __builtin_memcpy(&parts[0], &a, 4);
  __builtin_memcpy(&parts[1], &b, 4);
  Mix(hash, uint64_t(parts[0]) << 32 | parts[1]);
}

}  // namespace

void ChangeFinder::Fill(const Texture* texture, const Corner* corners, int count, Color tint) {
  Vec2 low = corners[0].at, high = low;
  uint64_t what = texture ? texture->id : 0;
  for (int i = 0; i < count; ++i) {
    low = {std::min(low.x, corners[i].at.x), std::min(low.y, corners[i].at.y)};
    high = {std::max(high.x, corners[i].at.x), std::max(high.y, corners[i].at.y)};
    Mix(what, corners[i].at.x, corners[i].at.y);
    Mix(what, corners[i].texel.x, corners[i].texel.y);
  }
  auto whole = [](float f) { return int(std::clamp(f, -1e6f, 1e6f)); };
  Box where = Box{whole(std::floor(low.x)), whole(std::floor(low.y)), whole(std::ceil(high.x)), whole(std::ceil(high.y))}
                  .Common(clip);
  if (where.IsEmpty()) return;
  Mix(what, tint.r, tint.g);
  Mix(what, tint.b, tint.a);
  // The box counts too: the same shape under another clip shows another part of itself.
  Mix(what, uint64_t(where.left) << 32 | uint32_t(where.top));
  Mix(what, uint64_t(where.right) << 32 | uint32_t(where.bottom));
  marks.push_back({what, where});
}

std::vector<Box> ChangeFinder::Changes() {
  std::vector<Box> changed;
  // What stands in both, in the same order, hasn't changed.
  std::unordered_multimap<uint64_t, size_t> places;
  size_t same = 0, old = 0;
  while (same < std::min(marks.size(), before.size()) && marks[same].what == before[same].what) ++same;
  for (size_t i = before.size(); i-- > same;) places.emplace(before[i].what, i);
  old = same;
  // Pairs each mark with the first equal one left in the old list; old marks passed over are gone
  // or out of order. From A B C to A C D, C is found, B is passed over and D is new, so the boxes
  // of B and D have changed.
  for (size_t i = same; i < marks.size(); ++i) {
    size_t found = before.size();
    for (auto [at, end] = places.equal_range(marks[i].what); at != end; ++at)
      if (at->second >= old) found = std::min(found, at->second);
    if (found == before.size()) {
      changed.push_back(marks[i].where);
    } else {
      for (; old < found; ++old) changed.push_back(before[old].where);
      ++old;
    }
  }
  for (; old < before.size(); ++old) changed.push_back(before[old].where);
  before = std::exchange(marks, {});

  // Parts that overlap become one, and so do the nearest ones until there are few.
  for (;;) {
    // Up to six parts, only those that overlap are joined, as they count -1. With more, the pair
    // that adds the least area is joined: two boxes of 10 x 10 side by side with a gap of 10 add
    // 30 * 10 - 200 = 100. Each round removes one part, so the loop ends.
    long least = changed.size() > kMostParts ? 1L << 40 : 0;
    size_t a = 0, b = 0;
    for (size_t i = 0; i < changed.size(); ++i)
      for (size_t k = i + 1; k < changed.size(); ++k) {
        bool overlap = !changed[i].Common(changed[k]).IsEmpty();
        long more = overlap ? -1 : changed[i].Around(changed[k]).Area() - changed[i].Area() - changed[k].Area();
        if (more < least) least = more, a = i, b = k;
      }
    if (a == b) return changed;
    changed[a] = changed[a].Around(changed[b]);
    changed.erase(changed.begin() + long(b));
  }
}
