#pragma once

#include <vector>

#include "app/config/MatchConfig.h"

// An emoji of the picker; its place in the list is its number in the catalogue.
struct Emoji {
  EmojisData emoji;
  bool isLock = false;
};

// All emojis there are: first those that are free, then those of the packs, which have to be unlocked.
struct EmojiConfig {
  std::vector<Emoji> allEmojiList;

  static EmojiConfig Of(const EmojiPackConfig& config) {
    EmojiConfig made;
    if (config.freeEmojis)
      for (auto& free : *config.freeEmojis)
        made.allEmojiList.push_back({{free.id, free.title, free.active}, false});
    if (config.packs)
      for (auto& pack : *config.packs)
        for (auto& emoji : pack.emojis) made.allEmojiList.push_back({emoji, true});
    return made;
  }
};
