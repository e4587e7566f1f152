/*
 * Lets the bots of an online match chat like players. SetBotInteractionChanceValues draws at the
 * start which of them talk; SendMessageType then draws for a given moment whether something is
 * said and what. SendMessage waits a little and hands the result to OnlineEventReceiver as a chat
 * response. Who talks, who has talked and how many messages were sent is kept in the protected
 * preferences and not in this object. LogTotalMessageSentEvent reports the count at last and
 * resets it.
 */
#include "match/online/BotInteraction.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/GameConfig.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "match/online/OnlineEventReceiver.h"

COMPONENT(BotInteraction);

namespace {

constexpr int kPercent = 100;
constexpr const char* kTotalMessages = "TotalMessageSentInGame";

// Kept with the installation, so that a match that is taken up again has the same talkers.
std::string EnabledKey(const Player& bot) {
  return "IsBotInteractionEnabled_" + std::to_string(bot.id);
}
std::string InteractedKey(const Player& bot) {
  return "HasBotInteracted_" + std::to_string(bot.id);
}

Preferences& Kept() {
  return Of<Device>().Protected();
}

std::vector<Player>& Players() {
  return TheBoard().player;
}

bool IsBot(const Player& player) {
  return player.data.isBot && !TheBoard().IsSelf(player.id);
}

// How likely each bot of the table talks at all, in the order of the seats.
std::vector<int> Chances(const BotInteractionChance& chance, size_t seats, int bots) {
  if (seats == 2) return {chance.chanceIn2P};
  // Tables of another size have no chances, so no bot talks there.
  if (seats != 4) return {};
  return bots == 1   ? std::vector{chance.chanceIn4PFor1Bot}
         : bots == 2 ? chance.chanceIn4PFor2Bots
                     : chance.chanceIn4PFor3Bots;
}

void Report(const std::string& value) {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::botinteraction, value);
}

}  // namespace

void BotInteraction::SetBotInteractionChanceValues() {
  if (!TheMatch().IsOnline()) return;
  Kept().Set(kTotalMessages, -1);  // the last match may have been left before its end
  auto& players = Players();
  int bots = int(std::ranges::count_if(players, IsBot)), talking = 0;
  auto chances = Chances(TheConfig().botInteractionData.botInteractionChance, players.size(), bots);
  auto chance = chances.begin();
  for (auto& player : players) {
    // Only a bot uses up a chance, because the check stops early for others. With chances of 60
    // and 30, the first bot goes by 60 and the second by 30, whichever seats they have; a bot
    // beyond the list stays silent.
    bool talks = IsBot(player) && chance != chances.end() && Of<Random>().Below(kPercent) < *chance++;
    // Must be saved before the greeting below, since SendMessageType reads this key. It is written
    // for silent seats too, which clears what an earlier match left.
    Kept().Set(EnabledKey(player), talks);
    Kept().Set(InteractedKey(player), false);
    // Starts a talker at 1 and the others at 0, which ReactToSix takes as silent.
    player.totalTurns = talks;
    talking += talks;
    if (talks) SendMessageType(player, EBotInteractionMessageType::GameStart);
  }
  if (!TheMatch().Is(EGameType::ONLINE)) return;
  std::string seats = players.size() == 2 ? "2p" : "4p";
  Report(fmt::format("botinteraction_{}_botcount_{}", seats, bots));
  Report(fmt::format("botinteraction_{}_interactionassigned_{}", seats, talking));
}

void BotInteraction::SendMessageType(Player& bot, EBotInteractionMessageType moment,
                                     const std::string& receiver) {
  if (!TheMatch().IsOnline() || !IsBot(bot) || !Kept().GetBool(EnabledKey(bot))) return;
  auto& bundles = TheConfig().botInteractionData.allMessageBundles;
  if (size_t(moment) >= bundles.size()) return;
  auto& [messages, probability] = bundles[size_t(moment)];
  auto& random = Of<Random>();
  if (random.Below(kPercent) >= probability) return;
  int sum = 0;
  for (auto& message : messages) sum += message.probability;
  // The weights need not add up to 100. With 50, 30 and 20, a draw of 60 goes to 10 and then to
  // -20, which picks the second message.
  int drawn = random.Below(sum);
  for (auto& message : messages)
    if ((drawn -= message.probability) < 0) return void(SendMessage(bot.id, moment, message, receiver));
}

void BotInteraction::ReactToSix(Player& bot) {
  constexpr int kTurns = 3;
  // The exchange marks the first six of a turn, so further ones in it bring no message; the flag
  // has to be cleared for the next turn. Turn 1 gives FirstMove, turn 2 the moment after it, and
  // past turn 3 nothing is said.
  if (bot.totalTurns < 1 || std::exchange(bot.isReceived6InCurrentTurn, true) || bot.totalTurns > kTurns)
    return;
  SendMessageType(
      bot, EBotInteractionMessageType(int(EBotInteractionMessageType::FirstMove) + bot.totalTurns - 1));
}

// Takes copies and the bot's number instead of references, because it goes on after its caller has
// returned.
Routine BotInteraction::SendMessage(int bot, EBotInteractionMessageType moment, BotInteractionMessage message,
                                    std::string receiver) {
  auto& data = TheConfig().botInteractionData;
  co_await Seconds(Of<Random>().Between(data.minDelay, data.maxDelay));
  // The id serves as the index into the players, so the two must agree; `at` throws if there is no
  // such seat.
  Player& sender = Players().at(size_t(bot));
  InGameChatResponse chat;
  chat.sender = sender.data._userId;
  chat.type = message.type;
  chat.index = message.index;
  chat.receiverId = receiver;
  chat.sendAll = receiver.empty();
  OnlineEventReceiver::Instance()->InGameChatOnResponse(chat);
  Kept().Set(InteractedKey(sender), true);
  // Lifts the -1 of an unused count to 0 first, so that the first message makes it 1.
  Kept().Set(kTotalMessages, std::max(0, Kept().GetInt(kTotalMessages, -1)) + 1);
  Report(
      ToLower(fmt::format("botinteraction_{}_{}_{}", NameOf(moment), NameOf(message.type), message.index)));
}

void BotInteraction::LogTotalMessageSentEvent() {
  int total = Kept().GetInt(kTotalMessages, -1);
  // Still -1 if no message was sent, and -1 again after a report, so a second call reports
  // nothing.
  if (total < 0) return;
  auto talked =
      std::ranges::count_if(Players(), [](auto& player) { return Kept().GetBool(InteractedKey(player)); });
  Report(fmt::format("botinteraction_interactioncount_{}_bots_{}", total, talked));
  Kept().Set(kTotalMessages, -1);
}
