#pragma once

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
