#include "match/online/MatchReports.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/PreferenceKeys.h"
#include "city/City.h"
#include "engine/Device.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/MatchRequests.h"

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

std::string Table() {
  return fmt::format("{}{}p_{}", IsPrivate() ? "pwf_" : "", ThePosition().seatCount, RuleSet());
}

// What is played, and how that goes.
std::string Match(const std::string& status) {
  auto& bots = TheMatch().botsTypeIngame;
  bool withBots = !bots.empty() && !IsPrivate();
  return fmt::format("{}_{}{}_{}{}_dice_{}", Table(), withBots ? "bot_" : "", status,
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
  if (TheMatch().IsOnline()) {
    // Whoever only watched tells nothing of the dice.
    std::string status = LudoController::Instance()->isPlayerWatching
                             ? fmt::format("{}_watchgame_exit_{}", Table(), LobbyId())
                             : Match("exit");
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status, status + Bank());
    MatchRequests::Instance()->reports.Left(position);
  }
  const Seat& own = position.seats[size_t(LudoController::Instance()->SelfId)];
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::dice_logic,
                                   fmt::format("kills_count_{}_{}_Dice_{}_{}p_{}_exit", own.died, own.kills,
                                               TheMatch().DiceLogicType, position.seatCount, RuleSet()));
}

void MatchReports::PassAndPlayExit() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status,
                                   fmt::format("pnp_{}_exit{}", RuleSet(), Bank()));
}

void MatchReports::OfflineResult() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status,
                                   fmt::format("pnp_{}_complete{}", RuleSet(), Bank()));
}

void MatchReports::AutoPlayOff() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::auto_play,
                                   fmt::format("auto_off_{}_{}_{}", ThePosition().seatCount,
                                               ThePosition().mode == EModeType::QUICK ? "QUICK" : "CLASSIC",
                                               TheMatch().tableInit.lobbyId));
}

void MatchReports::Result(REULT_PARAMETERS what) {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::result_screen,
                                   fmt::format("{}{}_{}p", NameOf(what), RuleSet(), ThePosition().seatCount));
}

void MatchReports::Ad(ANALYTIC_EVENTS kind, const std::string& place) {
  FirebaseAnalyticEvents::LogEvent(kind, fmt::format("{}_{}p_{}", RuleSet(), ThePosition().seatCount, place));
}
