#include "engine/draw/MemoryScreen.h"

#include <bit>
#include <unordered_map>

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
  for (;;) {
    auto met = std::find_if(parts.begin(), parts.end(), [&](Box& p) { return !p.Common(part).IsEmpty(); });
    if (met == parts.end()) {
      parts.push_back(part);
      if (parts.size() <= kMostParts) return;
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

std::vector<Box> MemoryScreen::Show(const std::function<void(DrawTarget&)>& draw) {
  noted.shapes.clear();
  noted.corners.clear();
  draw(noted);
  auto changed = FindChanges();
  for (auto& part : changed)
    for (auto& shape : noted.shapes) {
      Box seen = shape.where.Common(part);
      if (seen.IsEmpty()) continue;
      target.SetClip(seen.left, seen.top, seen.right, seen.bottom);
      target.Fill(shape.texture, &noted.corners[shape.first], shape.count, shape.tint);
    }
  before = noted.shapes;
  return changed;
}
