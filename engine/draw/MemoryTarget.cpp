#include "engine/draw/MemoryTarget.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace {

constexpr uint32_t kEven = 0x00FF00FF;

// All four parts of a colour times 0 to 256, two at a time.
inline uint32_t Times(uint32_t color, uint32_t by) {
  return ((color & kEven) * by >> 8 & kEven) | ((color >> 8 & kEven) * by & ~kEven);
}

inline uint32_t TimesEach(uint32_t color, const uint32_t* by) {
  return ((color & 255) * by[0] >> 8) | ((color >> 8 & 255) * by[1] >> 8) << 8 |
         ((color >> 16 & 255) * by[2] >> 8) << 16 | ((color >> 24) * by[3] >> 8) << 24;
}

// Both are multiplied by their opacity, so the sum can pass 255 only where light is added.
inline uint32_t Over(uint32_t above, uint32_t below) {
  uint32_t rest = Times(below, 256 - (above >> 24));
  uint32_t even = (above & kEven) + (rest & kEven), odd = (above >> 8 & kEven) + (rest >> 8 & kEven);
  even |= 0x01000100 - (even >> 8 & 0x00010001);
  odd |= 0x01000100 - (odd >> 8 & 0x00010001);
  return (even & kEven) | (odd & kEven) << 8;
}

// What a tint makes of colours.
struct Tinting {
  explicit Tinting(Color tint) : by{Whole(tint.r), Whole(tint.g), Whole(tint.b), Whole(tint.a)} {}
  uint32_t operator()(uint32_t color) const {
    if (isPlain) return color;
    return isFaded ? Times(color, by[0]) : TimesEach(color, by);
  }
  static uint32_t Whole(float part) { return uint32_t(std::clamp(part, 0.f, 1.f) * 256 + 0.5f); }

  uint32_t by[4];  // 256 changes nothing
  bool isFaded = by[0] == by[1] && by[1] == by[2] && by[2] == by[3], isPlain = isFaded && by[0] == 256;
};

// Where the pixels of a shape lie in its texture, which lies on it without a bend.
struct Mapping {
  Corner from;
  Vec2 perX, perY;           // texels for each pixel to the right, and down
  bool isExact = IsExact();  // each pixel is a texel

  // Three corners tell it: those that lie farthest apart. None for a shape without an area.
  static std::optional<Mapping> Of(const Corner* corners, int count) {
    const Corner &first = corners[0], *second = &corners[1], *third = nullptr;
    for (int i = 2; i < count; ++i)
      if ((corners[i].at - first.at).Length() > (second->at - first.at).Length()) second = &corners[i];
    Vec2 a = second->at - first.at, b;
    float det = 0;
    for (int i = 1; i < count; ++i) {
      Vec2 way = corners[i].at - first.at;
      if (float area = a.x * way.y - a.y * way.x; std::abs(area) > std::abs(det))
        det = area, b = way, third = &corners[i];
    }
    if (std::abs(det) < 1e-6f) return std::nullopt;
    Vec2 ta = second->texel - first.texel, tb = third->texel - first.texel;
    return Mapping{first, (ta * b.y - tb * a.y) * (1 / det), (tb * a.x - ta * b.x) * (1 / det)};
  }
  Vec2 At(Vec2 pixel) const {
    return from.texel + perX * (pixel.x - from.at.x) + perY * (pixel.y - from.at.y);
  }
  bool IsExact() const {
    auto onGrid = [](float f) { return std::abs(f - std::round(f)) < 0.01f; };
    return std::abs(perX.x - 1) < 1e-4f && std::abs(perY.y - 1) < 1e-4f && std::abs(perX.y) < 1e-5f &&
           std::abs(perY.x) < 1e-5f && onGrid(from.at.x - from.texel.x) && onGrid(from.at.y - from.texel.y);
  }
};

struct Sampler {
  const Texture& t;

  uint32_t Nearest(int u, int v) const {
    int x = std::clamp(u >> 16, 0, t.width - 1), y = std::clamp(v >> 16, 0, t.height - 1);
    return t.Pixels()[y * t.width + x];
  }
  // Between the four texels around a point; u and v in 1/65536.
  uint32_t Smooth(int u, int v) const {
    u -= 0x8000;
    v -= 0x8000;
    int x = u >> 16, y = v >> 16;
    uint32_t fx = uint32_t(u >> 8 & 255), fy = uint32_t(v >> 8 & 255);
    int x0 = std::clamp(x, 0, t.width - 1), x1 = std::clamp(x + 1, 0, t.width - 1);
    const uint32_t *row0 = t.Pixels() + std::clamp(y, 0, t.height - 1) * t.width,
                   *row1 = t.Pixels() + std::clamp(y + 1, 0, t.height - 1) * t.width;
    return Mix(Mix(row0[x0], row0[x1], fx), Mix(row1[x0], row1[x1], fx), fy);
  }
  static uint32_t Mix(uint32_t a, uint32_t b, uint32_t part) {
    uint32_t even = (a & kEven) * (256 - part) + (b & kEven) * part,
             odd = (a >> 8 & kEven) * (256 - part) + (b >> 8 & kEven) * part;
    return (even >> 8 & kEven) | (odd & ~kEven);
  }
};

#ifdef __SSE2__
// One number four times, then the other four times: for each part of two colours.
__m128i Pair(int first, int second) {
  __m128i both = _mm_cvtsi32_si128(first | second << 16);
  return _mm_shuffle_epi32(_mm_unpacklo_epi16(both, both), 0x50);
}

// The same as `Sampler::Smooth`, tinted and laid over what is there, two pixels at a time that all lie
// between four texels each: nearly all of a screen.
void SmoothPairs(const Texture& t, uint32_t* to, int count, int u, int v, int du, int dv,
                 const Tinting& tinting) {
  const uint32_t* by = tinting.by;
  const __m128i zero = _mm_setzero_si128(), full = _mm_set1_epi16(256);
  const __m128i tint = _mm_setr_epi16(short(by[0]), short(by[1]), short(by[2]), short(by[3]), short(by[0]),
                                      short(by[1]), short(by[2]), short(by[3]));
  const uint32_t* texels = t.Pixels();
  const ptrdiff_t width = t.width;
  auto two = [&](const uint32_t* at) {
    return _mm_unpacklo_epi8(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(at)), zero);
  };
  auto mix = [&](__m128i a, __m128i b, __m128i part) {
    return _mm_srli_epi16(
        _mm_add_epi16(_mm_mullo_epi16(a, _mm_sub_epi16(full, part)), _mm_mullo_epi16(b, part)), 8);
  };
  u -= 0x8000;
  v -= 0x8000;
  for (int i = 0; i < count; i += 2, u += 2 * du, v += 2 * dv) {
    int nextU = u + du, nextV = v + dv;
    const uint32_t *one = texels + (v >> 16) * width + (u >> 16),
                   *other = texels + (nextV >> 16) * width + (nextU >> 16);
    __m128i high = two(one), highOther = two(other), low = two(one + width), lowOther = two(other + width);
    __m128i any = _mm_or_si128(_mm_or_si128(high, highOther), _mm_or_si128(low, lowOther));
    if (_mm_movemask_epi8(_mm_cmpeq_epi8(any, zero)) == 0xFFFF) continue;
    __m128i fx = Pair(u >> 8 & 255, nextU >> 8 & 255), fy = Pair(v >> 8 & 255, nextV >> 8 & 255);
    __m128i above = mix(_mm_unpacklo_epi64(high, highOther), _mm_unpackhi_epi64(high, highOther), fx);
    __m128i beneath = mix(_mm_unpacklo_epi64(low, lowOther), _mm_unpackhi_epi64(low, lowOther), fx);
    __m128i color = mix(above, beneath, fy);
    if (!tinting.isPlain) color = _mm_srli_epi16(_mm_mullo_epi16(color, tint), 8);
    __m128i rest = _mm_sub_epi16(full, _mm_shufflehi_epi16(_mm_shufflelo_epi16(color, 0xFF), 0xFF));
    auto place = reinterpret_cast<__m128i*>(to + i);
    __m128i below = _mm_unpacklo_epi8(_mm_loadl_epi64(place), zero);
    __m128i sum = _mm_add_epi16(color, _mm_srli_epi16(_mm_mullo_epi16(below, rest), 8));
    _mm_storel_epi64(place, _mm_packus_epi16(sum, sum));
  }
}
#endif

// The part of a row at that height that lies in a convex shape; its ends are the wrong way round when none
// does.
std::pair<float, float> Across(const Corner* corners, int count, float y) {
  float left = HUGE_VALF, right = -HUGE_VALF;
  for (int i = 0; i < count; ++i) {
    Vec2 p = corners[i].at, q = corners[(i + 1) % count].at;
    if ((p.y <= y) == (q.y <= y)) continue;
    float x = p.x + (y - p.y) * (q.x - p.x) / (q.y - p.y);
    left = std::min(left, x);
    right = std::max(right, x);
  }
  return {left, right};
}

void FillRow(uint32_t* to, int first, int last, uint32_t color) {
  if (color >> 24 == 255) return void(std::fill(to + first, to + last, color));
  for (int x = first; x < last; ++x) to[x] = Over(color, to[x]);
}

// The pixels from `first` to `last` of a row; `from` is the texel of the pixel `begin`.
void FillRow(uint32_t* to, int first, int last, const Texture& texture, const Mapping& mapping,
             const Tinting& tint, int begin, Vec2 from) {
  int du = int(mapping.perX.x * 65536), dv = int(mapping.perX.y * 65536);
  auto uAt = [&, u = int(from.x * 65536)](int x) { return u + du * (x - begin); };
  auto vAt = [&, v = int(from.y * 65536)](int x) { return v + dv * (x - begin); };
  Sampler sampler{texture};
  auto draw = [&](int x, int end) {
    for (; x < end; ++x) {
      uint32_t color = mapping.isExact ? sampler.Nearest(uAt(x), vAt(x)) : sampler.Smooth(uAt(x), vAt(x));
      if (!color) continue;
      color = tint(color);
      to[x] = color >> 24 == 255 ? color : Over(color, to[x]);
    }
  };
  int safe = last, unsafe = last;  // between them no pixel needs texels beyond the edge
#ifdef __SSE2__
  auto inside = [&](int x) {
    int column = (uAt(x) - 0x8000) >> 16, line = (vAt(x) - 0x8000) >> 16;
    return column >= 0 && line >= 0 && column < texture.width - 1 && line < texture.height - 1;
  };
  if (!mapping.isExact) safe = first;
  while (safe < last && !inside(safe)) ++safe;
  while (unsafe > safe && !inside(unsafe - 1)) --unsafe;
  unsafe -= (unsafe - safe) % 2;
  SmoothPairs(texture, to + safe, unsafe - safe, uAt(safe), vAt(safe), du, dv, tint);
#endif
  draw(first, safe);
  draw(unsafe, last);
}

}  // namespace

Box Box::Around(const Corner* corners, int count) {
  Vec2 low = corners[0].at, high = low;
  for (int i = 0; i < count; ++i) {
    if (!std::isfinite(corners[i].at.x) || !std::isfinite(corners[i].at.y)) return {};
    low = {std::min(low.x, corners[i].at.x), std::min(low.y, corners[i].at.y)};
    high = {std::max(high.x, corners[i].at.x), std::max(high.y, corners[i].at.y)};
  }
  auto whole = [](float f) { return int(std::clamp(f, -1e6f, 1e6f)); };
  return {whole(std::floor(low.x)), whole(std::floor(low.y)), whole(std::ceil(high.x)),
          whole(std::ceil(high.y))};
}

void MemoryTarget::SetClip(int left, int top, int right, int bottom) {
  clip = Box{left, top, right, bottom}.Common({0, 0, Width(), Height()});
}

void MemoryTarget::Fill(const Texture* texture, const Corner* corners, int count, Color tint) {
  if (count < 3 || Box::Around(corners, count).Common(clip).IsEmpty()) return;
  auto mapping = Mapping::Of(corners, count);
  if (!mapping) return;
  Tinting tinting(tint);
  uint32_t flat = tinting(0xFFFFFFFF);
  auto [top, bottom] = std::minmax_element(corners, corners + count,
                                           [](auto& one, auto& other) { return one.at.y < other.at.y; });
  int firstRow = std::max(clip.top, int(std::ceil(top->at.y - 0.5f))),
      lastRow = std::min(clip.bottom, int(std::ceil(bottom->at.y - 0.5f)));
  for (int row = firstRow; row < lastRow; ++row) {
    float y = float(row) + 0.5f;
    auto [left, right] = Across(corners, count, y);
    if (left > right) continue;
    // Counted from where the shape begins, not the clip, so that a part looks as it does in the whole.
    int begin = int(std::ceil(std::max(left, 0.f) - 0.5f)), first = std::max(clip.left, begin);
    int last = std::min(clip.right, int(std::ceil(std::min(right, float(clip.right) + 1) - 0.5f)));
    if (first >= last) continue;
    uint32_t* to = picture->Own() + size_t(row) * size_t(Width());
    if (texture)
      FillRow(to, first, last, *texture, *mapping, tinting, begin, mapping->At({float(begin) + 0.5f, y}));
    else
      FillRow(to, first, last, flat);
  }
}
