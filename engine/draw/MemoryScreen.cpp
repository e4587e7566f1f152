/*
 * Redraws only what differs between two pictures. `Show` lets the caller draw into notes, compares
 * their hashes with those of the last picture, and joins the places that differ into a few boxes
 * that don't overlap. Within each box it fills the noted shapes again, starting from the last one
 * that covers the box entirely. The notes then become the ones to compare with.
 */
#include "engine/draw/MemoryScreen.h"

#include <bit>
#include <cmath>

namespace {

constexpr size_t kMostParts = 6;

void Mix(uint64_t& hash, uint64_t with) {
  hash = (hash ^ with) * 0x9E3779B97F4A7C15u;
  hash ^= hash >> 29;
}
void Mix(uint64_t& hash, float a, float b) {
  Mix(hash, uint64_t(std::bit_cast<uint32_t>(a)) << 32 | std::bit_cast<uint32_t>(b));
}
void Mix(uint64_t& hash, int a, int b) {
  Mix(hash, uint64_t(uint32_t(a)) << 32 | uint32_t(b));
}

// Takes one more part in. Those that it meets become one with it, and the two that lie nearest do when there
// are too many.
void Add(std::vector<Box>& parts, Box part) {
  // A box that has grown may meet others, so the search starts again until it meets none and there
  // are at most six.
  for (;;) {
    auto met = std::find_if(parts.begin(), parts.end(), [&](Box& p) { return !p.Common(part).IsEmpty(); });
    if (met == parts.end()) {
      parts.push_back(part);
      if (parts.size() <= kMostParts) return;
      // The pair to join is the one that adds the least area: two boxes of 10 by 10, side by side
      // with a gap of 10, cover 300 together, 100 more than their own.
      long least = INT64_MAX;
      auto other = met = parts.begin();
      for (auto a = parts.begin(); a != parts.end(); ++a)
        for (auto b = a + 1; b != parts.end(); ++b)
          if (long more = a->With(*b).Area() - a->Area() - b->Area(); more < least)
            least = more, met = a, other = b;
      part = *other;
      parts.erase(other);  // the later one first
    }
    part = part.With(*met);
    parts.erase(met);
  }
}

}  // namespace

void MemoryScreen::Notes::Fill(const Texture* texture, const Corner* shape, int count, Color tint) {
  if (count < 3) return;
  Box where = Box::Around(shape, count).Common(clip);
  if (where.IsEmpty()) return;
  uint64_t what = texture ? texture->id : 0;
  for (int i = 0; i < count; ++i) {
    Mix(what, shape[i].at.x, shape[i].at.y);
    Mix(what, shape[i].texel.x, shape[i].texel.y);
  }
  Mix(what, tint.r, tint.g);
  Mix(what, tint.b, tint.a);
  // The clipped box counts too, so a shape that keeps its corners but is cut elsewhere is drawn
  // again.
  Mix(what, where.left, where.top);
  Mix(what, where.right, where.bottom);
  shapes.push_back({what, where, texture, tint, corners.size(), count});
  corners.insert(corners.end(), shape, shape + count);
}

// What stands in both pictures, in the same order, hasn't changed.
std::vector<Box> MemoryScreen::FindChanges() const {
  auto& now = noted.shapes;
  std::vector<Box> changed;
  size_t same = 0;
  while (same < std::min(now.size(), before.size()) && now[same].what == before[same].what) ++same;
  std::unordered_multimap<uint64_t, size_t> places;
  for (size_t i = before.size(); i-- > same;) places.emplace(before[i].what, i);
  size_t old = same;
  for (size_t i = same; i < now.size(); ++i) {
    // `old` only moves forward, which keeps the order: after A B C, the picture A C B matches C,
    // marks the old B as it is passed over, and then takes B as new.
    size_t found = before.size();
    for (auto [at, end] = places.equal_range(now[i].what); at != end; ++at)
      if (at->second >= old) found = std::min(found, at->second);
    if (found == before.size()) {
      Add(changed, now[i].where);
    } else {
      for (; old < found; ++old) Add(changed, before[old].where);
      ++old;
    }
  }
  for (; old < before.size(); ++old) Add(changed, before[old].where);
  return changed;
}

size_t MemoryScreen::FirstSeen(const Box& part) {
  for (size_t i = noted.shapes.size(); i-- > 0;)
    if (Hides(noted.shapes[i], part)) return i;
  return 0;
}

bool MemoryScreen::Hides(const Shape& shape, const Box& part) {
  if (shape.count != 4 || shape.tint.a < 1 || shape.where.Common(part) != part) return false;
  const Corner* c = &noted.corners[shape.first];
  Vec2 a = c[0].at, b = c[1].at, d = c[2].at;
  bool isUpright = (a.x == b.x && b.y == d.y) || (a.y == b.y && b.x == d.x);
  // After (0,0), (10,0), (10,5) the fourth must be (0,5), which closes the rectangle.
  if (!isUpright || c[3].at != a + d - b) return false;
  // A pixel belongs to it when its middle does.
  if (float(part.left) + 0.5f < std::min(a.x, d.x) || float(part.right) - 0.5f >= std::max(a.x, d.x) ||
      float(part.top) + 0.5f < std::min(a.y, d.y) || float(part.bottom) - 0.5f >= std::max(a.y, d.y))
    return false;
  if (!shape.texture) return true;
  // With the texels beside it, which are mixed in at its edges.
  Vec2 from = c[0].texel, to = c[2].texel;
  // Texels 4 to 8 become 3 to 9, the end not included: smooth drawing at 4 mixes in texel 3, and
  // at 8 texel 8.
  Box texels{int(std::floor(std::min(from.x, to.x) - 0.5f)), int(std::floor(std::min(from.y, to.y) - 0.5f)),
             int(std::floor(std::max(from.x, to.x) + 1.5f)), int(std::floor(std::max(from.y, to.y) + 1.5f))};
  return IsOpaque(*shape.texture, texels.Common({0, 0, shape.texture->width, shape.texture->height}));
}

bool MemoryScreen::IsOpaque(const Texture& texture, const Box& texels) {
  constexpr size_t kMost = 4096;
  uint64_t key = texture.id;
  Mix(key, texels.left, texels.top);
  Mix(key, texels.right, texels.bottom);
  if (auto known = opaque.find(key); known != opaque.end()) return known->second;
  // Emptied before the insertion, as `isOpaque` below refers to an entry in the map.
  if (opaque.size() >= kMost) opaque.clear();
  bool& isOpaque = opaque[key] = !texels.IsEmpty();
  for (int y = texels.top; y < texels.bottom && isOpaque; ++y) {
    const uint32_t* row = texture.Pixels() + size_t(y) * size_t(texture.width);
    isOpaque = std::all_of(row + texels.left, row + texels.right, [](uint32_t c) { return c >> 24 == 255; });
  }
  return isOpaque;
}

std::vector<Box> MemoryScreen::Show(const std::function<void(DrawTarget&)>& draw) {
  noted.shapes.clear();
  noted.corners.clear();
  // Only pointers to textures are noted, so the textures must outlive the call to `draw`, until
  // the filling below is done.
  draw(noted);
  auto changed = FindChanges();
  for (auto& part : changed)
    for (size_t i = FirstSeen(part); i < noted.shapes.size(); ++i) {
      auto& shape = noted.shapes[i];
      Box seen = shape.where.Common(part);
      if (seen.IsEmpty()) continue;
      target.SetClip(seen.left, seen.top, seen.right, seen.bottom);
      target.Fill(shape.texture, &noted.corners[shape.first], shape.count, shape.tint);
    }
  // Replaced only after the comparison. The corners aren't kept, since `FindChanges` needs just
  // the hash and box of old shapes.
  before = noted.shapes;
  return changed;
}
