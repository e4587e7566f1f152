#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/Text.h"

// What a match brings shows with its picture, and only when there is any.
inline void ShowAmount(SceneObject& icon, Text& text, int64_t amount) {
  icon.SetShown(amount > 0);
  text.Object().SetShown(amount > 0);
  text.Set(std::to_string(amount));
}
