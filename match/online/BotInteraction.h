#pragma once

#include "app/config/MatchConfig.h"
#include "base/Record.h"
#include "engine/core/Singleton.h"

struct Player;

// The moments at which a bot may say something.
enum class EBotInteractionMessageType { GameStart, FirstMove, SecondMove, ThirdMove, Kill, Die, Triple6 };
ENUM_NAMES(EBotInteractionMessageType, GameStart, FirstMove, SecondMove, ThirdMove, Kill, Die, Triple6)

// Lets some of the server's bots chat at an online table, like people: they greet, cheer and complain. Only
// this device hears them; the server knows nothing of it.
class BotInteraction : public Singleton<BotInteraction> {
 public:
  // A new match: chooses the bots that will talk, and they greet.
  void SetBotInteractionChanceValues();
  // The bot may say something, to that player or to everybody; other seats never do.
  void SendMessageType(Player& bot, EBotInteractionMessageType moment, const std::string& receiver = "");
  // It has rolled a six: a bot that talks reacts in its first three turns, once in each.
  void ReactToSix(Player& bot);
  // The match is over.
  void LogTotalMessageSentEvent();

 private:
  Routine SendMessage(int bot, EBotInteractionMessageType moment, BotInteractionMessage message,
                      std::string receiver);
};
