/*
 * Turns pictures, rectangles and texts into convex polygons in target pixels and hands them to the
 * DrawTarget, with colors already multiplied by their alpha. Places come in with y up; toPixels,
 * applied after the caller's own transform, turns them to y down. Picture works out which shapes
 * of its rectangle show and passes them to Copy, through Cells when the picture is sliced or
 * tiled. Text draws pieces whose letters Write keeps in static tables. The clip is held here, to
 * skip what is unseen, and in the target, where Clear opens it to the full size until the next
 * SetClip.
 */
#include "engine/draw/Canvas.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/draw/DrawTarget.h"
#include "engine/draw/FontFiles.h"

namespace {

Color Multiplied(Color c, bool light) {
  return {c.r * c.a, c.g * c.a, c.b * c.a, light ? 0 : c.a};
}

// The root of how much an area grows, so one number stands for an uneven scale: 2 across and 8
// down give 4. A mirrored transform has a negative determinant, hence the inner abs.
float Stretch(const Affine& t) {
  return std::sqrt(std::abs(t.a * t.d - t.b * t.c));
}

// A convex shape, its corners in the order of the clock.
using Shape = std::vector<Vec2>;

// A rectangle, round corners as several.
Shape Outline(Rect r, float corner) {
  corner = std::min({corner, r.w / 2, r.h / 2});
  if (corner <= 0) return {{r.x, r.y + r.h}, {r.x + r.w, r.y + r.h}, {r.x + r.w, r.y}, {r.x, r.y}};
  Shape all;
  const Vec2 middles[] = {{r.x + r.w - corner, r.y + r.h - corner},
                          {r.x + r.w - corner, r.y + corner},
                          {r.x + corner, r.y + corner},
                          {r.x + corner, r.y + r.h - corner}};
  constexpr int kSteps = 8;
  // Each quarter turns with the clock, the first from the top of the upper right corner. Where the
  // corner is half a side, one quarter ends where the next begins, and that point is kept once: a
  // circle has 32 points, not 36.
  for (int quarter = 0; quarter < 4; ++quarter)
    for (int i = 0; i <= kSteps; ++i) {
      float angle = 3.14159265f / 2 * (1 - float(quarter) - float(i) / kSteps);
      Vec2 p = middles[quarter] + Vec2{std::cos(angle), std::sin(angle)} * corner;
      if (all.empty() || (p - all.back()).Length() > corner * 0.01f) all.push_back(p);
    }
  if ((all.back() - all.front()).Length() <= corner * 0.01f) all.pop_back();
  return all;
}

// A white rectangle whose round corners have soft edges.
constexpr int kRound = 64;
const Art& RoundRectangle() {
  static const auto art = [] {
    constexpr int kSide = 3 * kRound;
    auto drawn = std::make_shared<Texture>(kSide, kSide);
    auto beyond = [](int at) {  // the straight middle
      float place = float(at) + 0.5f;
      return place - std::clamp(place, float(kRound), float(2 * kRound));
    };
    // The distance to the round edge in pixels, positive within it; one pixel across the edge
    // makes the soft step. The factor puts the same value into all four bytes, which is white
    // multiplied by its alpha.
    for (int i = 0; i < kSide * kSide; ++i) {
      float inside = kRound - Vec2{beyond(i % kSide), beyond(i / kSide)}.Length();
      drawn->Own()[i] = uint32_t(std::lround(std::clamp(inside + 0.5f, 0.f, 1.f) * 255)) * 0x01010101u;
    }
    auto made = Art::From(drawn, "round rectangle");
    // Rectangle scales these 64 by its sliceScale: a corner of 16 gives 0.25, and 64 * 0.25 = 16.
    std::ranges::fill(made->slice, float(kRound));
    return made;
  }();
  return *art;
}

// What two shapes share.
Shape Common(Shape shape, const Shape& with) {
  // Cuts the shape along one edge of `with` after the other. That needs `with` convex and in clock
  // order, as only then is the inner side where the product is positive. Corners on the edge are
  // kept without a crossing. With a = 3 and b = -1 the crossing lies at 3/4 of the way to q.
  for (size_t i = 0; i < with.size() && !shape.empty(); ++i) {
    Vec2 from = with[i], along = with[(i + 1) % with.size()] - from;
    auto inside = [&](Vec2 p) { return along.y * (p.x - from.x) - along.x * (p.y - from.y); };
    Shape kept;
    for (size_t k = 0; k < shape.size(); ++k) {
      Vec2 p = shape[k], q = shape[(k + 1) % shape.size()];
      float a = inside(p), b = inside(q);
      if (a >= 0) kept.push_back(p);
      if ((a > 0 && b < 0) || (a < 0 && b > 0)) kept.push_back(Between(p, q, a / (a - b)));
    }
    shape = std::move(kept);
  }
  return shape;
}

// The part of a rectangle that a hand has passed which runs with the clock from the top: a piece of each
// quarter.
std::vector<Shape> Passed(Rect r, float amount) {
  // One piece for each quarter keeps every piece convex, which a single shape of more than half a
  // turn would not be. An amount of 0.6 is 2.4 quarters: two full pieces and one from 2 to 2.4.
  std::vector<Shape> pieces;
  Vec2 middle = r.Center();
  for (int quarter = 0; float(quarter) < amount * 4; ++quarter) {
    // Far beyond the rectangle, which cuts the piece to size.
    auto hand = [&](float quarters) {
      float angle = quarters * 3.14159265f / 2;
      return middle + Vec2{std::sin(angle), std::cos(angle)} * (r.w + r.h) * 2;
    };
    float from = float(quarter), to = std::min(amount * 4, from + 1);
    pieces.push_back(Common({middle, hand(from), hand((from + to) / 2), hand(to)}, Outline(r, 0)));
  }
  return pieces;
}

// A run of letters as a texture, white, with an outline or without.
struct Written {
  std::shared_ptr<const Texture> texture;
  float ascent = 0;
  bool colored = false;
};

// Words that weren't drawn for long are forgotten, but never within the frame that draws them: what was kept
// is put aside when there is much of it, and taken back from there.
const Written& Write(const TextLayout::Piece& piece, int pixels, int outline) {
  static std::unordered_map<std::string, Written> kept, older;
  static size_t bytes = 0;
  constexpr size_t kMost = 24 << 20;
  std::string key = piece.text;
  for (int part : {piece.font * 2 + piece.rightToLeft, pixels, outline}) key += {char(part), char(part >> 8)};
  auto found = kept.find(key);
  if (found != kept.end()) return found->second;
  if (bytes > kMost) {
    older = std::exchange(kept, {});
    bytes = 0;
  }
  // The entry stays even when the font can't be opened or the rendering fails. It then has no
  // texture, Text skips it, and the attempt isn't repeated while it is kept.
  Written& written = kept[key];
  if (auto old = older.find(key); old != older.end()) {
    written = std::move(old->second);
    older.erase(old);
  } else if (TTF_Font* font = FontFiles::Open(piece.font, pixels, outline)) {
    FontFiles::Direct(font, piece.rightToLeft, piece.script);
    written.ascent = float(TTF_FontAscent(font) - 2 * outline);  // which counts the outline on both sides
    written.colored = FontFiles::IsEmoji(piece.font);
    if (SDL_Surface* s = TTF_RenderUTF8_Blended(font, piece.text.c_str(), {255, 255, 255, 255})) {
      auto texture = std::make_shared<Texture>(s->w, s->h);
      for (int y = 0; y < s->h; ++y) {
        auto row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(s->pixels) + y * s->pitch);
        for (int x = 0; x < s->w; ++x) {
          // SDL gives alpha in the top byte, then red, green and blue. Red and blue change places
          // for the texture, and each is multiplied by alpha. Plain letters need alpha alone: 128
          // becomes 0x80808080.
          uint32_t c = row[x], a = c >> 24;
          auto part = [&](int from) { return (c >> from & 255) * a / 255; };
          texture->Own()[y * s->w + x] =
              written.colored ? part(16) | part(8) << 8 | part(0) << 16 | a << 24 : a * 0x01010101u;
        }
      }
      SDL_FreeSurface(s);
      written.texture = std::move(texture);
    }
  }
  if (written.texture) bytes += size_t(written.texture->width) * size_t(written.texture->height) * 4;
  return written;
}

}  // namespace

// The smaller scale lets both sides fit. For 1600 x 900 units on 1920 x 1200 pixels it is 1.2, and
// the shift down is (1200 + 1080) / 2 = 1140. So y = 0 lands on 1140 and y = 900 on 60, with 60
// pixels free above and below.
Affine Canvas::ToPixels(Vec2 pixels, Vec2 reference) {
  float scale = std::min(pixels.x / reference.x, pixels.y / reference.y);
  return {scale,
          0,
          0,
          -scale,
          std::round((pixels.x - reference.x * scale) / 2),
          std::round((pixels.y + reference.y * scale) / 2)};
}

// The target's size is read once, so a canvas fits only while that size stays. toPixels must be
// set before SetClip, which uses it.
Canvas::Canvas(DrawTarget& target, Vec2 reference) : target(target), reference(reference) {
  toPixels = ToPixels({float(target.Width()), float(target.Height())}, reference);
  scale = toPixels.a;
  SetClip(std::nullopt);
}

void Canvas::Clear(Color color) {
  target.SetClip(0, 0, target.Width(), target.Height());
  float w = float(target.Width()), h = float(target.Height());
  const Corner all[] = {{{0, 0}, {}}, {{w, 0}, {}}, {{w, h}, {}}, {{0, h}, {}}};
  target.Fill(nullptr, all, 4, Multiplied(color, false));
}

// Without a rectangle the clip is the reference area, not the whole target. The edges are rounded,
// not the size, so rectangles with a common edge meet at the same pixel.
void Canvas::SetClip(std::optional<Rect> screen) {
  if (!screen) screen = Rect{0, 0, reference.x, reference.y};
  Vec2 low = toPixels * Vec2{screen->x, screen->y},
       high = toPixels * Vec2{screen->x + screen->w, screen->y + screen->h};
  clip = {std::round(low.x), std::round(high.y), std::round(high.x) - std::round(low.x),
          std::round(low.y) - std::round(high.y)};
  target.SetClip(int(clip.x), int(clip.y), int(clip.x + clip.w), int(clip.y + clip.h));
}

// Tests the circle around the rectangle, so rotation doesn't matter, and may let through something
// just outside. A rectangle of 30 x 40 at scale 2 reaches 25 * 2 = 50 pixels from its middle.
bool Canvas::IsSeen(const Affine& t, Rect place) const {
  Vec2 middle = t * place.Center();
  float reach = Vec2{place.w, place.h}.Length() / 2 * std::max(std::hypot(t.a, t.b), std::hypot(t.c, t.d));
  return middle.x + reach >= clip.x && middle.x - reach <= clip.x + clip.w && middle.y + reach >= clip.y &&
         middle.y - reach <= clip.y + clip.h;
}

const Art::Copy& Canvas::Best(const Art& art, const Affine& t, Vec2 stretch) const {
  float wanted = ::Stretch(t) * std::sqrt(std::abs(stretch.x * stretch.y));
  const Art::Copy* best = &art.Copies()[0];
  for (auto& copy : art.Copies())
    if (copy.scale >= wanted * 0.8f) best = &copy;
  return *best;
}

// Draws the part of a picture, given from 0 to 1 with y down, that belongs into a rectangle; of that only
// what lies in the shapes, when there are any.
void Canvas::Copy(const Art::Copy& copy, Vec2 artSize, const Affine& t, Rect place, Rect part, Color tint,
                  const std::vector<Shape>& shapes) {
  // Of a picture 100 pixels wide with 10 left out at the left and 80 kept, only 0.1 to 0.9 is
  // drawn; on a place 200 wide that is 20 to 180.
  Vec2 full = artSize * copy.scale;
  // What was left out of the copy isn't drawn either.
  float left = std::max(part.x, copy.left.x / full.x),
        right = std::min(part.x + part.w, (copy.left.x + copy.size.x) / full.x);
  float top = std::max(part.y, copy.left.y / full.y),
        bottom = std::min(part.y + part.h, (copy.left.y + copy.size.y) / full.y);
  if (left >= right || top >= bottom) return;
  Vec2 grow{place.w / part.w, place.h / part.h};
  auto fill = [&](const Shape& shape) {
    std::vector<Corner> corners;
    for (Vec2 in : shape) {
      // Goes back from the place to the part of the picture, turning y over. In the example 0.1 *
      // 100 - 10 = 0 is the copy's first column in the page.
      Vec2 at{part.x + (in.x - place.x) / grow.x, part.y + (place.y + place.h - in.y) / grow.y};
      corners.push_back({t * in, copy.corner + at * full - copy.left});
    }
    target.Fill(copy.page.get(), corners.data(), int(corners.size()), tint);
  };
  Shape whole = Outline({place.x + (left - part.x) * grow.x, place.y + place.h - (bottom - part.y) * grow.y,
                         (right - left) * grow.x, (bottom - top) * grow.y},
                        0);
  // No shapes means that nothing is cut off, not that nothing shows.
  if (shapes.empty()) return fill(whole);
  for (auto& shape : shapes) fill(Common(shape, whole));
}

void Canvas::Picture(const Art& art, const Affine& toScreen, Rect place, const PictureLook& look) {
  float amount = std::clamp(look.amount, 0.f, 1.f);
  if (place.w <= 0 || place.h <= 0 || look.tint.a <= 0 || amount <= 0) return;
  Affine t = toPixels * toScreen;
  Vec2 rim{art.rim / art.size.x, art.rim / art.size.y};  // as a part of the picture
  Rect around{place.x - rim.x * place.w, place.y - rim.y * place.h, place.w * (1 + 2 * rim.x),
              place.h * (1 + 2 * rim.y)};
  if (!IsSeen(t, around) || art.Copies().empty()) return;

  // What shows of it.
  std::vector<Shape> shapes;
  bool across = look.fill == FillKind::FromLeft || look.fill == FillKind::FromRight;
  if (look.fill == FillKind::Ring && amount < 1) {
    shapes = Passed(place, amount);
  } else if (look.fill != FillKind::Whole && amount < 1) {
    Rect shown = place;
    (across ? shown.w : shown.h) *= amount;
    if (art.IsSliced() && !look.tiled) {
      // A bar that fills keeps its round ends, so it gets shorter instead of being cut.
      float ends = across ? art.slice[0] + art.slice[2] : art.slice[1] + art.slice[3];
      float& length = across ? shown.w : shown.h;
      // At 200 wide with ends of 20 and 20 and a sliceScale of 1, an amount of 0.05 would leave
      // 10. It is raised to 40 * 0.8 = 32, but not beyond the full length.
      length = std::max(length, std::min(across ? place.w : place.h, ends * look.sliceScale * 0.8f));
    }
    if (look.fill == FillKind::FromRight) shown.x += place.w - shown.w;
    if (look.fill == FillKind::FromTop) shown.y += place.h - shown.h;
    if (art.IsSliced() && !look.tiled)
      place = shown;
    else
      shapes.push_back(Outline(shown, 0));
  }
  if (look.corner > 0) {
    Shape round = Outline(place, look.corner);
    if (shapes.empty()) shapes.push_back(round);
    for (auto& shape : shapes) shape = Common(shape, round);
  }

  Color tint = Multiplied(look.tint, look.light);
  if (look.tiled || art.IsSliced()) return Cells(art, t, place, look, tint, shapes);
  auto& copy = Best(art, t, {place.w / art.size.x, place.h / art.size.y});
  // A cut picture is drawn from 0 to 1 only. An uncut one gets the wider rectangle and a part that
  // goes below 0 and above 1, which brings in the rim.
  if (!shapes.empty()) return Copy(copy, art.size, t, place, {0, 0, 1, 1}, tint, shapes);
  Copy(copy, art.size, t, around, {-rim.x, -rim.y, 1 + 2 * rim.x, 1 + 2 * rim.y}, tint, {});
}

// Nine parts whose corners keep their size, or the picture again and again.
void Canvas::Cells(const Art& art, const Affine& t, Rect place, const PictureLook& look, Color tint,
                   const std::vector<Shape>& shapes) {
  struct Strip {
    float at, size, from, length;
  };
  auto strips = [&](float whole, float artSize, float first, float last) {
    std::vector<Strip> all;
    if (look.tiled) {
      float step = std::max(artSize * look.sliceScale, 1.f);  // no tile is too small to be seen
      for (float at = 0; at < whole; at += step) {
        float size = std::min(step, whole - at);
        all.push_back({at, size, 0, size / step});
      }
      return all;
    }
    // When both ends don't fit they shrink together: 20 and 20 in a length of 30 become 15 and 15,
    // and the middle, left with nothing, is skipped below.
    float shrink = std::min(look.sliceScale, first + last > 0 ? whole / (first + last) : 1);
    float a = first * shrink, b = last * shrink;
    all.push_back({0, a, 0, first / artSize});
    all.push_back({a, whole - a - b, first / artSize, 1 - (first + last) / artSize});
    all.push_back({whole - b, b, 1 - last / artSize, last / artSize});
    return all;
  };
  auto& copy = Best(art, t, {look.sliceScale, look.sliceScale});
  auto columns = strips(place.w, art.size.x, art.slice[0], art.slice[2]),
       rows = strips(place.h, art.size.y, art.slice[1], art.slice[3]);
  // Whole pixels between the parts, so that no seam shows.
  bool straight =
      std::abs(t.b) < 1e-5f && std::abs(t.c) < 1e-5f && std::abs(t.a) > 1e-5f && std::abs(t.d) > 1e-5f;
  // Goes to pixels, rounds there and comes back, as Copy still applies t. Neighbours share an edge
  // and so round to the same pixel. A rotated picture has no edges along the pixels and stays as
  // it is.
  auto snap = [&](float v, float scale, float shift) {
    return straight ? (std::round(v * scale + shift) - shift) / scale : v;
  };
  for (auto& row : rows)
    for (auto& column : columns) {
      if (column.size <= 0 || row.size <= 0) continue;
      float x0 = snap(place.x + column.at, t.a, t.tx),
            x1 = snap(place.x + column.at + column.size, t.a, t.tx);
      float y1 = snap(place.y + place.h - row.at, t.d, t.ty),
            y0 = snap(place.y + place.h - row.at - row.size, t.d, t.ty);
      if (x0 == x1 || y0 == y1) continue;  // less than half a pixel
      Copy(copy, art.size, t, {x0, y0, x1 - x0, y1 - y0}, {column.from, row.from, column.length, row.length},
           tint, shapes);
    }
}

void Canvas::Rectangle(const Affine& toScreen, Rect place, Color color, float corner) {
  corner = std::min({corner, place.w / 2, place.h / 2});
  if (corner > 0)
    return Picture(RoundRectangle(), toScreen, place, {.tint = color, .sliceScale = corner / kRound});
  Affine t = toPixels * toScreen;
  std::vector<Corner> shape;
  for (Vec2 p : Outline(place, 0)) shape.push_back({t * p, {}});
  target.Fill(nullptr, shape.data(), int(shape.size()), Multiplied(color, false));
}

void Canvas::Text(const TextLayout& text, const TextStyle& style, const Affine& toScreen, Vec2 corner,
                  float opacity, int shown) {
  Affine t = toPixels * toScreen;
  float stretch = ::Stretch(t), exact = text.fontSize * stretch;
  if (exact < 1 || opacity <= 0) return;
  // Letters are written anew for a new size, but not for every step of one that grows.
  bool still = std::abs(stretch / scale - 1) < 0.01f;
  // At the canvas's own scale letters get their rounded size, otherwise the next multiple of 8: 33
  // to 40 all use 40, and `unit` shrinks them to fit. Beyond 400 the letters are enlarged instead.
  int pixels = std::clamp(still ? int(std::round(exact)) : int(std::ceil(exact / 8)) * 8, 4, 400);
  float unit = text.fontSize / float(pixels);  // reference units for each pixel of the letters
  int outline = style.outline.a > 0 ? int(std::round(style.outlineWidth * float(pixels))) : 0;

  // One pass over the text. Only the pass with `own` uses the colors of the pieces and draws
  // emoji, which have no shadow or outline.
  auto write = [&](int width, Color color, Vec2 shift, bool own) {
    for (auto& piece : text.pieces) {
      if (shown >= 0 && piece.first >= shown) continue;
      Vec2 place = corner + Vec2{piece.place.x, -piece.place.y} + shift;  // of the baseline
      float around = text.fontSize;
      if (!IsSeen(t, {place.x - around, place.y - around, piece.width + 2 * around, 3 * around})) continue;
      const Written& written = Write(piece, pixels, FontFiles::IsEmoji(piece.font) ? 0 : width);
      if (!written.texture || (written.colored && !own)) continue;
      const Texture& letters = *written.texture;
      float w = float(letters.width) * unit, h = float(letters.height) * unit;
      // An outline adds `width` pixels on each side of the texture, so the box starts further left
      // and higher by as much, and the letters of all passes lie on each other.
      Rect box{place.x - float(width) * unit, place.y + written.ascent * unit + float(width) * unit - h, w,
               h};
      if (written.colored) {
        float high = piece.width / float(letters.width) * float(letters.height);
        box = {place.x, place.y - high * 0.22f, piece.width, high};
      }
      // A text that is being typed ends in the middle of a word.
      float seen = shown >= 0 && piece.first + piece.count > shown
                       ? float(shown - piece.first) / float(piece.count)
                       : 1;
      Color tint =
          written.colored ? Color{1, 1, 1, color.a * opacity} : (own ? piece.color : color).Faded(opacity);
      Affine placed = t;
      bool straight = std::abs(t.b) < 1e-5f && std::abs(t.c) < 1e-5f;
      // Moves the upper left corner to the nearest whole pixel. A text that grows would jump from
      // step to step, so it is left alone.
      if (straight && still) {  // on whole pixels letters are sharp
        Vec2 at = t * Vec2{box.x, box.y + box.h};
        placed.tx += std::round(at.x) - at.x;
        placed.ty += std::round(at.y) - at.y;
      }
      // For a piece that begins at 10 and has 4 characters, 12 shown make half of it seen; right
      // to left that is 0.5 to 1.
      float from = piece.rightToLeft ? 1 - seen : 0, to = piece.rightToLeft ? 1 : seen;
      auto at = [&](float x, float y) {
        return Corner{placed * Vec2{box.x + box.w * x, box.y + box.h * (1 - y)},
                      {float(letters.width) * x, float(letters.height) * y}};
      };
      const Corner corners[] = {at(from, 0), at(to, 0), at(to, 1), at(from, 1)};
      target.Fill(&letters, corners, 4, Multiplied(tint, false));
    }
  };
  // Each pass covers the whole text before the next begins, so no piece's outline lies over a
  // neighbour's letters. The shadow is as wide as the outline.
  if (style.shadow.a > 0) write(outline, style.shadow, {0, -style.drop * text.fontSize}, false);
  if (outline) write(outline, style.outline, {}, false);
  write(0, style.color, {}, true);
}
