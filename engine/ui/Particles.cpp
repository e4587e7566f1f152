/*
 * Throws out small pictures, moves each by its own speed, gravity and drag, and fades it within
 * its lifetime. Restart and Advance make pieces through Emit, Advance moves and drops them, and
 * Draw only reads them. Time comes from the frame or from the beat, never from both, since OnFrame
 * and OnBeat test the same condition.
 */
#include "engine/ui/Particles.h"

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/template/Templates.h"

WIDGET("particles", Particles);

namespace {
constexpr float kDegree = 3.14159265f / 180;
}

float Particles::Random(Vec2 range) {
  // The upper 24 bits fit a float exactly, so the fraction stays below 1.
  seed = seed * 1664525u + 1013904223u;
  return Between(range.x, range.y, float(seed >> 8) / float(1 << 24));
}

void Particles::OnEnable() {
  Visual::OnEnable();
  pieces.clear();  // what flew when it was hidden
  if (play) Restart();
}

void Particles::Restart() {
  running = true;
  age = owed = 0;
  for (int i = 0; i < burst; ++i) Emit();
}

void Particles::Emit() {
  if (art.empty()) return;
  Rect area = Object().Bounds();
  Vec2 at =
      fromArea ? Vec2{Random({area.x, area.x + area.w}), Random({area.y, area.y + area.h})} : area.Center();
  float angle = (direction + Random({-spread / 2, spread / 2})) * kDegree, fast = Random(speed);
  // Cutting off the fraction gives the index: with 3 colors the range ends at 2.99, so it is 0, 1
  // or 2.
  Color tint = colors.empty() ? color : colors[size_t(Random({0, float(colors.size()) - 0.01f}))];
  auto& picture = art[size_t(Random({0, float(art.size()) - 0.01f}))];
  // A life of at least 0.05 keeps Draw from dividing by zero.
  pieces.push_back({at, Vec2{std::cos(angle), std::sin(angle)} * fast, Random({0, spin.y != 0 ? 360.f : 0.f}),
                    Random(spin), Random(size), 0, std::max(0.05f, Random(life)), tint,
                    ArtStore::Find(picture)});
}

void Particles::OnFrame() {
  if (!KeepsToBeat()) Advance(float(Of<Stage>().Delta()));
}

void Particles::OnBeat() {
  if (KeepsToBeat()) Advance(float(Of<Stage>().BeatDelta()));
}

void Particles::Advance(float seconds) {
  if (!running && pieces.empty()) return;
  for (auto& p : pieces) {
    p.age += seconds;
    p.way.y -= gravity * seconds;
    p.way = p.way * std::exp(-drag * seconds);
    p.at += p.way * seconds;
    p.angle += p.spin * seconds;
  }
  std::erase_if(pieces, [](auto& p) { return p.age >= p.life; });
  age += seconds;
  // Fractions carry over: at a rate of 50 and 0.016 seconds, 0.8 is owed and nothing comes; the
  // next time 1.6 sends one piece and leaves 0.6.
  if (running && rate > 0)
    for (owed += rate * seconds; owed >= 1; owed -= 1) Emit();
  if (duration > 0 && age >= duration) running = false;
  if (rate <= 0) running = false;
  Changed();
}

void Particles::Draw(Canvas& canvas, const DrawPlace& view) const {
  for (auto& p : pieces) {
    if (!p.art) continue;
    // It fades in over the first 0.15 of its life and out from 0.6 on: at 0.8 it shows half, 0.2 /
    // 0.4.
    float part = p.age / p.life, shown = part < 0.15f ? part / 0.15f : part > 0.6f ? (1 - part) / 0.4f : 1;
    float width = p.size * (grows                       ? 0.4f + part
                            : shown < 1 && part < 0.15f ? shown
                                                        : 1),
          height = width * p.art->size.y / p.art->size.x;
    PictureLook look;
    look.tint = p.tint.Faded(shown * view.opacity);
    look.light = light;
    canvas.Picture(*p.art, view.toScreen * Affine::Make(p.at, p.angle, {1, 1}),
                   {-width / 2, -height / 2, width, height}, look);
  }
}
