#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "match/EmojiConfig.h"

class SceneObject;

// The chat of a match as it shows: `Of<MatchChat>()`.
struct MatchChat {
  EmojiConfig emojiConfig;                                   // the emojis there are
  std::vector<Ref<SceneObject>> listofEmojiAndChantGameobj;  // on the board; they go with the match
  void AddEmojiAndChatObject(SceneObject& object) { listofEmojiAndChantGameobj.push_back(&object); }
};

// How long the server may take to pass something on.
constexpr double kChatPatience = 5;

// A ready-made text of the configuration, in the player's language if the game knows it; empty when there is
// none at that place, which other players' phones may name.
std::string QuickText(int index);
