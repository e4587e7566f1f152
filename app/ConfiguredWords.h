#pragma once

#include <string>

#include "app/LocalizationManager.h"

// What the configuration wants to say: it names a text of the player's language, or brings the words
// themselves.
inline std::string ConfiguredWords(const std::string& said) {
  auto texts = LocalizationManager::Instance();
  return texts && texts->HasTerm(said) ? texts->GetTerm(said) : said;
}
