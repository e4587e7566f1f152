#include "match/online/MatchReports.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/PreferenceKeys.h"
#include "city/City.h"
#include "engine/Device.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"

namespace {

const Position& ThePosition() {
  return BoardController::Instance()->board.position;
}

bool IsPrivate() {
  return TheMatch().playerTap.MainGameType == EGameType::PRIVATE;
}

const char* RuleSet() {
  return ThePosition().mode == EModeType::QUICK ? "quick" : "classic";
}

int LobbyId() {
  if (!IsPrivate()) return TheMatch().tableInit.lobbyId;
  return Of<Device>().Protected().GetInt(NameOf(EKey::PWF_DEFAULT_LOBBY));
}

// What is played, and how that goes.
std::string Match(const std::string& status) {
  auto& bots = TheMatch().botsTypeIngame;
  bool withBots = !bots.empty() && !IsPrivate();
  return fmt::format("{}{}p_{}_{}{}_{}{}_dice_{}", IsPrivate() ? "pwf_" : "", ThePosition().seatCount,
                     RuleSet(), withBots ? "bot_" : "", status,
                     withBots ? fmt::format("({})_", fmt::join(bots, ",")) : "", LobbyId(),
                     TheMatch().DiceLogicType);
}

std::string Bank() {
  return fmt::format("_b{}", City::GetBankLevel());
}

}  // namespace

void MatchReports::GameStart() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status, Match("start") + Bank());
}

void MatchReports::GameOver() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status, ModeStatus());
}

std::string MatchReports::ModeStatus() {
  const Position& position = ThePosition();
  const Seat& own = position.seats[size_t(LudoController::Instance()->SelfId)];
  // Only the last place counts as lost.
  bool won = own.status == EPlayerState::WON || (own.place >= 0 && own.place < position.seatCount - 1);
  bool hasPlace = position.seatCount == 4 || TheMatch().botsTypeIngame.size() > 1;
  return Match(won ? "win" : "lose") +
         (won && hasPlace && !IsPrivate() ? fmt::format("_{}", own.place) : "") + Bank();
}

void MatchReports::FirstPlace(const PawnStacks& tokens) {
  std::string value;
  for (int seat = 1; seat < ThePosition().seatCount; ++seat)
    value += fmt::format("{}_", std::ranges::count(tokens[seat], Track::kHome));
  value += fmt::format("{}_{}p_{}", IsPrivate() ? "pwf" : "online", ThePosition().seatCount, RuleSet());
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::dice_logic, value);
}

void MatchReports::Exit() {
  const Position& position = ThePosition();
  const Seat& own = position.seats[size_t(LudoController::Instance()->SelfId)];
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::dice_logic,
                                   fmt::format("kills_count_{}_{}_Dice_{}_{}p_{}_exit", own.died, own.kills,
                                               TheMatch().DiceLogicType, position.seatCount, RuleSet()));
}
