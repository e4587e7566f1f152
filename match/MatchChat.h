#pragma once

#include <string>

#include "engine/core/Operation.h"
#include "match/EmojiConfig.h"

enum class EChatMsgType;
struct ChatSendingData;
struct Money;

// The chat of a match as it shows: `Of<MatchChat>()`.
struct MatchChat {
  EmojiConfig emojiConfig;  // the emojis there are
};

// Says or gives something at the table. The sender always hears whether the server has passed it on; that it
// hasn't is told to the player already.
void SendToTable(const ChatSendingData& message, HandlerOf<bool> answered);

// Whether the player can pay that now. If not they are offered more, while the match goes on.
bool CanPayAtTable(const Money& price);

// A ready-made text of the configuration, in the player's language if the game knows it; empty when there is
// none at that place, which other players' phones may name.
std::string QuickText(int index);
// The same of those that are said about a result.
std::string ResultText(EChatMsgType type, int index);
