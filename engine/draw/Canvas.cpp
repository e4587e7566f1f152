#include "engine/draw/Canvas.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/draw/FontFiles.h"

namespace {

Color Multiplied(Color c, bool light) {
  return {c.r * c.a, c.g * c.a, c.b * c.a, light ? 0 : c.a};
}

float Stretch(const Affine& t) {
  return std::sqrt(std::abs(t.a * t.d - t.b * t.c));
}

// The corners of a rectangle, round ones as several.
std::vector<Vec2> Outline(Rect r, float corner) {
  corner = std::min({corner, r.w / 2, r.h / 2});
  if (corner <= 0) return {{r.x, r.y + r.h}, {r.x + r.w, r.y + r.h}, {r.x + r.w, r.y}, {r.x, r.y}};
  std::vector<Vec2> all;
  const Vec2 middles[] = {{r.x + r.w - corner, r.y + r.h - corner},
                          {r.x + r.w - corner, r.y + corner},
                          {r.x + corner, r.y + corner},
                          {r.x + corner, r.y + r.h - corner}};
  constexpr int kSteps = 8;
  for (int quarter = 0; quarter < 4; ++quarter)
    for (int i = 0; i <= kSteps; ++i) {
      float angle = 3.14159265f / 2 * (1 - float(quarter) - float(i) / kSteps);
      all.push_back(middles[quarter] + Vec2{std::cos(angle), std::sin(angle)} * corner);
    }
  return all;
}

// A run of letters as a texture, white, with an outline or without.
struct Written {
  std::shared_ptr<const Texture> texture;
  float ascent = 0;
  bool colored = false;
};

Written Write(const TextLayout::Piece& piece, int pixels, int outline) {
  static std::unordered_map<std::string, Written> kept;
  static size_t bytes = 0;
  constexpr size_t kMost = 48 << 20;
  std::string key = piece.text + '\0' + char(piece.font) + char(piece.rightToLeft) + std::to_string(pixels) +
                    "," + std::to_string(outline);
  auto found = kept.find(key);
  if (found != kept.end()) return found->second;
  if (bytes > kMost) {
    kept.clear();
    bytes = 0;
  }
  Written written;
  if (TTF_Font* font = FontFiles::Open(piece.font, pixels, outline)) {
    FontFiles::Direct(font, piece.rightToLeft, piece.script);
    written.ascent = float(TTF_FontAscent(font) - 2 * outline);  // which counts the outline on both sides
    written.colored = FontFiles::IsEmoji(piece.font);
    if (SDL_Surface* s = TTF_RenderUTF8_Blended(font, piece.text.c_str(), {255, 255, 255, 255})) {
      auto texture = std::make_shared<Texture>(s->w, s->h);
      for (int y = 0; y < s->h; ++y) {
        auto row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(s->pixels) + y * s->pitch);
        for (int x = 0; x < s->w; ++x) {
          uint32_t c = row[x], a = c >> 24;
          auto part = [&](int from) { return (c >> from & 255) * a / 255; };
          texture->Own()[y * s->w + x] =
              written.colored ? part(16) | part(8) << 8 | part(0) << 16 | a << 24 : a * 0x01010101u;
        }
      }
      bytes += size_t(s->w) * size_t(s->h) * 4;
      SDL_FreeSurface(s);
      written.texture = std::move(texture);
    }
  }
  return kept[key] = written;
}

}  // namespace

Canvas::Canvas(DrawTarget& target, Vec2 reference) : target(target), reference(reference) {
  float width = float(target.Width()), height = float(target.Height());
  scale = std::min(width / reference.x, height / reference.y);
  toPixels = {scale,
              0,
              0,
              -scale,
              std::round((width - reference.x * scale) / 2),
              std::round((height + reference.y * scale) / 2)};
}

void Canvas::Clear(Color color) {
  target.SetClip(0, 0, target.Width(), target.Height());
  float w = float(target.Width()), h = float(target.Height());
  const Corner all[] = {{{0, 0}, {}}, {{w, 0}, {}}, {{w, h}, {}}, {{0, h}, {}}};
  target.Fill(nullptr, all, 4, Multiplied(color, false));
}

void Canvas::SetClip(std::optional<Rect> screen) {
  if (!screen) screen = Rect{0, 0, reference.x, reference.y};
  Vec2 low = toPixels * Vec2{screen->x, screen->y},
       high = toPixels * Vec2{screen->x + screen->w, screen->y + screen->h};
  target.SetClip(int(std::round(low.x)), int(std::round(high.y)), int(std::round(high.x)),
                 int(std::round(low.y)));
}

const Art::Copy& Canvas::Best(const Art& art, const Affine& t, Vec2 stretch) const {
  float wanted = ::Stretch(t) * std::sqrt(std::abs(stretch.x * stretch.y));
  const Art::Copy* best = &art.copies[0];
  for (auto& copy : art.copies)
    if (copy.scale >= wanted * 0.8f) best = &copy;
  return *best;
}

// Draws the part of a picture, given from 0 to 1 with y down, that belongs into a rectangle.
void Canvas::Copy(const Art::Copy& copy, Vec2 artSize, const Affine& t, Rect place, Rect part, Color tint) {
  Vec2 full = artSize * copy.scale;
  // What was left out of the copy isn't drawn either.
  float left = std::max(part.x, copy.left.x / full.x),
        right = std::min(part.x + part.w, (copy.left.x + copy.size.x) / full.x);
  float top = std::max(part.y, copy.left.y / full.y),
        bottom = std::min(part.y + part.h, (copy.left.y + copy.size.y) / full.y);
  if (left >= right || top >= bottom) return;
  auto corner = [&](float x, float y) {
    Vec2 in{place.x + (x - part.x) / part.w * place.w, place.y + place.h - (y - part.y) / part.h * place.h};
    return Corner{t * in, copy.corner + Vec2{x, y} * full - copy.left};
  };
  const Corner corners[] = {corner(left, top), corner(right, top), corner(right, bottom),
                            corner(left, bottom)};
  target.Fill(copy.page.get(), corners, 4, tint);
}

void Canvas::Picture(const Art& art, const Affine& toScreen, Rect place, const PictureLook& look) {
  if (art.copies.empty() || place.w <= 0 || place.h <= 0 || look.tint.a <= 0 || look.amount <= 0) return;
  Affine t = toPixels * toScreen;
  Color tint = Multiplied(look.tint, look.light);
  if (look.tiled || art.IsSliced()) return Cells(art, t, place, look, tint);
  Stretch(art, t, place, look, tint);
}

void Canvas::Stretch(const Art& art, const Affine& t, Rect place, const PictureLook& look, Color tint) {
  auto& copy = Best(art, t, {place.w / art.size.x, place.h / art.size.y});
  float amount = std::clamp(look.amount, 0.f, 1.f);
  if (look.corner <= 0 && (look.fill != FillKind::Ring || amount >= 1)) {
    Rect part{0, 0, 1, 1}, shown = place;
    switch (look.fill) {
      case FillKind::FromRight:
        shown.x += place.w * (1 - amount), part.x = 1 - amount;
        [[fallthrough]];
      case FillKind::FromLeft:
        shown.w *= amount, part.w = amount;
        break;
      case FillKind::FromTop:
        shown.y += place.h * (1 - amount), shown.h *= amount, part.h = amount;
        break;
      case FillKind::FromBottom:
        shown.h *= amount, part.h = amount, part.y = 1 - amount;
        break;
      default:
        break;
    }
    return Copy(copy, art.size, t, shown, part, tint);
  }
  auto corner = [&](Vec2 in) {
    Vec2 part{(in.x - place.x) / place.w, (place.y + place.h - in.y) / place.h};
    return Corner{t * in, copy.corner + part * art.size * copy.scale - copy.left};
  };
  if (look.fill != FillKind::Ring || amount >= 1) {
    std::vector<Corner> shape;
    for (Vec2 p : Outline(place, look.corner)) shape.push_back(corner(p));
    return target.Fill(copy.page.get(), shape.data(), int(shape.size()), tint);
  }
  // A ring is cut into thin triangles around the middle.
  constexpr int kSteps = 64;
  Vec2 middle = place.Center();
  auto onEdge = [&](float part) {
    float angle = part * 2 * 3.14159265f;
    Vec2 way{std::sin(angle), std::cos(angle)};
    float reach = std::min(place.w / 2 / std::max(std::abs(way.x), 1e-5f),
                           place.h / 2 / std::max(std::abs(way.y), 1e-5f));
    return middle + way * reach;
  };
  for (float from = 0; from < amount - 1e-5f;) {
    float to = std::min(amount, (std::floor(from * kSteps + 1e-3f) + 1) / kSteps);
    const Corner slice[] = {corner(middle), corner(onEdge(from)), corner(onEdge(to))};
    target.Fill(copy.page.get(), slice, 3, tint);
    from = to;
  }
}

// Nine parts whose corners keep their size, or the picture again and again.
void Canvas::Cells(const Art& art, const Affine& t, Rect place, const PictureLook& look, Color tint) {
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
    float shrink = std::min(look.sliceScale, first + last > 0 ? whole / (first + last) : 1);
    float a = first * shrink, b = last * shrink;
    all.push_back({0, a, 0, first / artSize});
    all.push_back({a, whole - a - b, first / artSize, 1 - (first + last) / artSize});
    all.push_back({whole - b, b, 1 - last / artSize, last / artSize});
    return all;
  };
  auto& copy = Best(art, t, {look.sliceScale, look.sliceScale});
  float amount = std::clamp(look.amount, 0.f, 1.f);
  // A bar that fills keeps its round ends, so it gets shorter instead of being cut.
  if (look.fill == FillKind::FromLeft || look.fill == FillKind::FromRight) {
    float shown = std::max(place.w * amount, std::min(place.w, (art.slice[0] + art.slice[2]) * 0.8f));
    if (look.fill == FillKind::FromRight) place.x += place.w - shown;
    place.w = shown;
  }
  auto columns = strips(place.w, art.size.x, art.slice[0], art.slice[2]),
       rows = strips(place.h, art.size.y, art.slice[1], art.slice[3]);
  // Whole pixels between the parts, so that no seam shows.
  bool straight =
      std::abs(t.b) < 1e-5f && std::abs(t.c) < 1e-5f && std::abs(t.a) > 1e-5f && std::abs(t.d) > 1e-5f;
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
      Copy(copy, art.size, t, {x0, y0, x1 - x0, y1 - y0}, {column.from, row.from, column.length, row.length},
           tint);
    }
}

void Canvas::Rectangle(const Affine& toScreen, Rect place, Color color, float corner) {
  Affine t = toPixels * toScreen;
  std::vector<Corner> shape;
  for (Vec2 p : Outline(place, corner)) shape.push_back({t * p, {}});
  target.Fill(nullptr, shape.data(), int(shape.size()), Multiplied(color, false));
}

void Canvas::Text(const TextLayout& text, const TextStyle& style, const Affine& toScreen, Vec2 corner,
                  float opacity, int shown) {
  Affine t = toPixels * toScreen;
  float stretch = ::Stretch(t), exact = text.fontSize * stretch;
  if (exact < 1 || opacity <= 0) return;
  // Letters are written anew for a new size, but not for every step of one that grows.
  bool still = std::abs(stretch / scale - 1) < 0.01f;
  int pixels = std::clamp(still ? int(std::round(exact)) : int(std::ceil(exact / 8)) * 8, 4, 400);
  float unit = text.fontSize / float(pixels);  // reference units for each pixel of the letters
  int outline = style.outline.a > 0 ? int(std::round(style.outlineWidth * float(pixels))) : 0;

  auto write = [&](int width, Color color, Vec2 shift, bool own) {
    for (auto& piece : text.pieces) {
      if (shown >= 0 && piece.first >= shown) continue;
      TextLayout::Piece part = piece;
      Written written = Write(part, pixels, FontFiles::IsEmoji(piece.font) ? 0 : width);
      if (!written.texture || (written.colored && !own)) continue;
      const Texture& letters = *written.texture;
      float w = float(letters.width) * unit, h = float(letters.height) * unit;
      Vec2 place = corner + Vec2{piece.place.x, -piece.place.y} + shift;  // of the baseline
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
      if (straight && still) {  // on whole pixels letters are sharp
        Vec2 at = t * Vec2{box.x, box.y + box.h};
        placed.tx += std::round(at.x) - at.x;
        placed.ty += std::round(at.y) - at.y;
      }
      float from = piece.rightToLeft ? 1 - seen : 0, to = piece.rightToLeft ? 1 : seen;
      auto at = [&](float x, float y) {
        return Corner{placed * Vec2{box.x + box.w * x, box.y + box.h * (1 - y)},
                      {float(letters.width) * x, float(letters.height) * y}};
      };
      const Corner corners[] = {at(from, 0), at(to, 0), at(to, 1), at(from, 1)};
      target.Fill(&letters, corners, 4, Multiplied(tint, false));
    }
  };
  if (style.shadow.a > 0) write(outline, style.shadow, {0, -style.drop * text.fontSize}, false);
  if (outline) write(outline, style.outline, {}, false);
  write(0, style.color, {}, true);
}
