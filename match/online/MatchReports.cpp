/*
 * Builds underscore-separated texts from the live board, the match settings and the bank level,
 * and logs them as analytics events. The functions keep no state of their own: each reads the
 * position at the moment of the call, so seat status, place and kills must be settled before a
 * result is told. The helpers above supply the shared parts of the texts, and the dice counts of
 * an online match come from the reports that MatchRequests holds.
 */
#include "match/online/MatchReports.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FtueFSM.h"
#include "app/PreferenceKeys.h"
#include "city/City.h"
#include "engine/Device.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/MatchRequests.h"
#include "store/StoreOffer.h"

namespace {

const Position& ThePosition() {
  return TheBoard().position;
}

bool IsPrivate() {
  return TheMatch().Is(EGameType::PRIVATE);
}

const char* RuleSet() {
  return ThePosition().mode == EModeType::QUICK ? "quick" : "classic";
}

int LobbyId() {
  if (!IsPrivate()) return TheMatch().tableInit.lobbyId;
  // A private table is reported under the default lobby stored on this device, not under that of
  // its table.
  return Of<Device>().Protected().GetInt(NameOf(EKey::PWF_DEFAULT_LOBBY));
}

std::string Table() {
  return fmt::format("{}{}p_{}", IsPrivate() ? "pwf_" : "", ThePosition().seatCount, RuleSet());
}

// What is played, and how that goes.
std::string Match(const std::string& status) {
  // A public start with four seats, classic rules, bots 1 and 2, lobby 7 and dice type 3 gives
  // 4p_classic_bot_start_(1,2)_7_dice_3. Without bots, or at a private table, both bot parts drop
  // out.
  auto& bots = TheMatch().botsTypeIngame;
  bool withBots = !bots.empty() && !IsPrivate();
  return fmt::format("{}_{}{}_{}{}_dice_{}", Table(), withBots ? "bot_" : "", status,
                     withBots ? fmt::format("({})_", fmt::join(bots, ",")) : "", LobbyId(),
                     TheMatch().DiceLogicType);
}

const Seat& OwnSeat() {
  return TheBoard().OwnSeat();
}

// Only the last place counts as lost.
bool HasWon() {
  // Places count from 0: with four seats 0 to 2 win and 3 loses, with two seats only 0 wins. A
  // negative place means none yet, and then the status alone decides.
  return OwnSeat().status == EPlayerState::WON ||
         (OwnSeat().place >= 0 && OwnSeat().place < ThePosition().seatCount - 1);
}

// What the dice have brought, when the match is over for the player.
void TellDice(const std::string& how) {
  if (TheMatch().IsOnline()) MatchRequests::Instance()->reports.Ended(ThePosition(), how);
  // Sent for matches on this device too, unlike the counts above. Deaths come before kills: two
  // deaths and three kills begin kills_count_2_3.
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::dice_logic,
      fmt::format("kills_count_{}_{}_Dice_{}_{}p_{}_{}", OwnSeat().died, OwnSeat().kills,
                  TheMatch().DiceLogicType, ThePosition().seatCount, RuleSet(), how));
}

std::string Bank() {
  return fmt::format("_b{}", City::GetBankLevel());
}

}  // namespace

void MatchReports::GameStart() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status, Match("start") + Bank());
}

// Needs the own seat's final status or place. Before these are set, HasWon is false and a winner
// would be told as lost.
void MatchReports::GameOver() {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status, ModeStatus());
  TellDice(HasWon() ? "WON" : "LOST");
  int seats = ThePosition().seatCount, lobby = TheMatch().tableInit.lobbyId;
  const char* how = HasWon() ? "won" : "lost";
  // SetAutoPlay keeps this flag, so what counts is whether the server plays for the seat at the
  // end, not whether it did earlier.
  bool isAutomatic = TheBoard().Own().data.isBot;
  if (isAutomatic)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::auto_play,
                                     fmt::format("game_{}p_classic_{}_{}", seats, lobby, how));
  // With no such kills nothing is sent.
  if (int kills = LudoController::Instance()->isAutoBotkillCount)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::auto_play,
                                     fmt::format("kills_{}_classic_{}_{}_{}", seats, lobby, kills, how));
}

std::string MatchReports::ModeStatus() {
  // The place is added for wins at public tables only, counted from 0, so coming in first at four
  // seats adds _0 before the bank level.
  bool hasPlace = ThePosition().seatCount == 4 || TheMatch().botsTypeIngame.size() > 1;
  return Match(HasWon() ? "win" : "lose") +
         (HasWon() && hasPlace && !IsPrivate() ? fmt::format("_{}", OwnSeat().place) : "") + Bank();
}

void MatchReports::FirstPlace(const PawnStacks& tokens) {
  std::string value;
  // Starts at 1 because index 0 is taken as the local player's. Rivals with 0, 2 and 1 tokens at
  // home give 0_2_1_online_4p_classic. The stacks must cover every seat.
  for (int seat = 1; seat < ThePosition().seatCount; ++seat)
    value += fmt::format("{}_", std::ranges::count(tokens[seat], Track::kHome));
  value += fmt::format("{}_{}p_{}", IsPrivate() ? "pwf" : "online", ThePosition().seatCount, RuleSet());
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::dice_logic, value);
}

void MatchReports::NewcomersMatch(FTUE_PARAMETERS end) {
  // The server may have led them on already.
  bool isLed = FtueFSM::CurrentState() <= eFTUEState::RaidFTUEState;
  // The counter must already read 1 when the first match ends; later matches send nothing, even if
  // the tutorial still runs.
  if (isLed && Of<StoreOffer>().numberofgames == 1)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, end);
}

void MatchReports::Exit() {
  if (TheMatch().IsOnline()) {
    // Whoever only watched tells nothing of the dice.
    std::string status = LudoController::Instance()->isPlayerWatching
                             ? fmt::format("{}_watchgame_exit_{}", Table(), LobbyId())
                             : Match("exit");
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_status, status + Bank());
  }
  TellDice("exit");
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
  // No separator follows the name, so one appears only if the name itself ends in it.
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::result_screen,
                                   fmt::format("{}{}_{}p", NameOf(what), RuleSet(), ThePosition().seatCount));
}

void MatchReports::Ad(ANALYTIC_EVENTS kind, const std::string& place) {
  FirebaseAnalyticEvents::LogEvent(kind, fmt::format("{}_{}p_{}", RuleSet(), ThePosition().seatCount, place));
}
