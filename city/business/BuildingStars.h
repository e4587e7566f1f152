#pragma once

#include <vector>

#include "engine/ui/Image.h"

// A building's level: a gold star for each that it has reached.
inline void ShowStars(const std::vector<Ref<Image>>& stars, int level) {
  for (size_t i = 0; i < stars.size(); ++i)
    stars[i]->SetArt(int(i) < level ? "icons/star" : "icons/star-empty");
}
