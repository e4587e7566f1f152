/*
 * Describes each visible visual by a string, and compares two such snapshots. Visuals are told
 * apart by their address, so Changes may answer some that no longer exist: use those pointers as
 * keys.
 */
#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/core/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "tests/driver/Driver.h"

// What somebody sees, though not how it moves: pictures, words, and how far lists are scrolled.
using Sight = std::map<const Visual*, std::string>;

inline Sight LookAt(Driver& game) {
  return game.In([] {
    Sight sight;
    for (auto& seen : Of<Painter>().All()) {
      auto& visual = *seen.visual;
      // Opacity and tint count together: 0.5 times 0.5 is 0.25, too faint to be seen.
      if (seen.view.opacity * visual.Tint().a < 0.3f) continue;
      std::string& look = sight[&visual];
      if (auto text = dynamic_cast<Text*>(&visual)) look = text->Shown();
      if (auto image = dynamic_cast<Image*>(&visual)) look = image->Art();
      if (auto list = visual.Object().GetAbove<Scroll>()) {
        Vec2 away = visual.Object().WorldPosition() - list->Object().WorldPosition();
        // Rounded to steps of 20 units, so that small shifts don't count: 40 and 45 both give "2",
        // but 55 gives "3".
        look += fmt::format("{:.0f}", (away.x + away.y) / 20);
      }
    }
    return sight;
  });
}

// What came, went or changed between the two.
inline std::set<const Visual*> Changes(const Sight& before, const Sight& after) {
  std::set<const Visual*> changed;
  for (auto& [visual, look] : after)
    if (auto old = before.find(visual); old == before.end() || old->second != look) changed.insert(visual);
  for (auto& [visual, look] : before)
    if (!after.contains(visual)) changed.insert(visual);
  return changed;
}
