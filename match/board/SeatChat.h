#pragma once

#include <string>

#include "app/ChatPayloads.h"
#include "engine/core/Component.h"

// Shows on the seats what is said and given away at the table of an online match.
class SeatChat : public Component {
 private:
  void OnStart() override;
  void OnChat(const InGameChatResponse& chat);
  // Keeps what was written at this table, for whoever reads it later.
  void AddToChatHistory(const InGameChatResponse& chat);
  void SayEmoji(int seat, int id);
  void Give(int from, const InGameChatResponse& chat);
  // The sounds of pictures wait until those move.
  Routine PlayLater(double delay, int effect, int clip, double stopDelay);
};

// An emoji that somebody says, at their picture for a while.
class EmojiAnimObj : public Component {
 public:
  Routine PerformAnimation(int emoji, Ref<SceneObject> sender);
};

// A gift on its way from one seat's picture to another's.
class GiftAnimObj : public Component {
 public:
  void PerformAnimation(int gift, SceneObject& sender, SceneObject& receiver);

 private:
  Routine Fly(Ref<SceneObject> receiver);
  Ref<SceneObject> liesAt;  // whoever has it now
};
