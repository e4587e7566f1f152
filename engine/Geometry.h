#pragma once

#include <charconv>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string_view>

// Places, sizes and colours. Everywhere y points up; only the canvas turns pictures over.

struct Vec2 {
  float x = 0, y = 0;

  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator*(float k) const { return {x * k, y * k}; }
  Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  bool operator==(const Vec2&) const = default;
  float Length() const { return std::hypot(x, y); }
};

// A rectangle by its lower left corner and its size.
struct Rect {
  float x = 0, y = 0, w = 0, h = 0;

  Vec2 Center() const { return {x + w / 2, y + h / 2}; }
  Vec2 Size() const { return {w, h}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.x < x + w && p.y >= y && p.y < y + h; }
  Rect Inset(float by) const { return {x + by, y + by, w - 2 * by, h - 2 * by}; }
  bool operator==(const Rect&) const = default;
};

// Red, green, blue and opacity from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  // 0xRRGGBB, as designers write it.
  static constexpr Color Hex(uint32_t rgb, float a = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, a};
  }
  // "#RRGGBB" or "#RRGGBBAA".
  static std::optional<Color> From(std::string_view text) {
    uint32_t value = 0;
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return text.size() == 7 ? Hex(value) : Hex(value >> 8, float(value & 255) / 255);
  }
  Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Color Faded(float by) const { return {r, g, b, a * by}; }
  bool operator==(const Color&) const = default;
};

// The value that lies that part of the way from one to the other; beyond them for parts outside 0 to 1.
template <class T>
T Between(T from, T to, float part) {
  return from + (to - from) * part;
}
inline Color Between(Color from, Color to, float part) {
  return {Between(from.r, to.r, part), Between(from.g, to.g, part), Between(from.b, to.b, part),
          Between(from.a, to.a, part)};
}

// Turns, stretches and moves a point: x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  static Affine Make(Vec2 place, float degrees, Vec2 scale) {
    float angle = degrees * 3.14159265f / 180, s = std::sin(angle), k = std::cos(angle);
    return {k * scale.x, s * scale.x, -s * scale.y, k * scale.y, place.x, place.y};
  }
  Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // First the right one, then the left one.
  Affine operator*(const Affine& o) const {
    return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
            b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
  }
  // The way back; the unit transform when there is none (something scaled to nothing).
  Affine Inverse() const {
    float det = a * d - b * c;
    if (std::abs(det) < 1e-12f) return {};
    Affine i{d / det, -b / det, -c / det, a / det, 0, 0};
    i.tx = -(i.a * tx + i.c * ty);
    i.ty = -(i.b * tx + i.d * ty);
    return i;
  }
  bool operator==(const Affine&) const = default;
};
