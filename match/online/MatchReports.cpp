#include "match/online/MatchReports.h"

#include <algorithm>

#include "app/AppManager.h"
#include "app/PreferenceKeys.h"
#include "app/Unbuilt.h"
#include "engine/Device.h"
#include "match/BoardController.h"
#include "match/LudoController.h"

namespace {

const Position& ThePosition() {
  return BoardController::Instance()->board.position;
}

bool IsPrivate() {
  return AppManager::Instance()->playerTap->MainGameType == EGameType::PRIVATE;
}

const char* RuleSet() {
  return ThePosition().mode == EModeType::QUICK ? "quick" : "classic";
}

int LobbyId() {
  if (!IsPrivate()) return AppManager::Instance()->tableInit->lobbyId;
  return Of<Device>().Protected().GetInt(NameOf(EKey::PWF_DEFAULT_LOBBY));
}

void Report(const std::string& event, const std::string& value) {
  Unbuilt(("FirebaseAnalyticEvents." + event + " " + value).c_str());
}

}  // namespace

void MatchReports::GameOver() {
  Report("FireGameModeStatusEvent mode_status", ModeStatus());
}

std::string MatchReports::ModeStatus() {
  constexpr int kNoBank = 0;  // until the city tells its level
  auto app = AppManager::Instance();
  const Position& position = ThePosition();
  const Seat& own = position.seats[size_t(LudoController::Instance()->SelfId)];
  // Only the last place counts as lost.
  bool won = own.status == EPlayerState::WON || (own.place >= 0 && own.place < position.seatCount - 1);
  const char* result = won ? "win" : "lose";
  std::string table = fmt::format("{}_dice_{}", LobbyId(), app->DiceLogicType),
              bank = fmt::format("_b{}", kNoBank);
  if (IsPrivate())
    return fmt::format("pwf_{}p_{}_{}_{}", position.seatCount, RuleSet(), result, table) + bank;

  auto& bots = app->botsTypeIngame;
  std::string text = fmt::format("{}p_{}", position.seatCount, RuleSet());
  text +=
      bots.empty() ? fmt::format("_{}_", result) : fmt::format("_bot_{}_({})_", result, fmt::join(bots, ","));
  text += table;
  if (won && (position.seatCount == 4 || bots.size() > 1)) text += fmt::format("_{}", own.place);
  return text + bank;
}

void MatchReports::FirstPlace(const PawnStacks& tokens) {
  std::string value;
  for (int seat = 1; seat < ThePosition().seatCount; ++seat)
    value += fmt::format("{}_", std::ranges::count(tokens[seat], Track::kHome));
  value += fmt::format("{}_{}p_{}", IsPrivate() ? "pwf" : "online", ThePosition().seatCount, RuleSet());
  Report("InGame_LogEvent dice_logic", value);
}

void MatchReports::Exit() {
  const Position& position = ThePosition();
  const Seat& own = position.seats[size_t(LudoController::Instance()->SelfId)];
  Report("LogEvent dice_logic",
         fmt::format("kills_count_{}_{}_Dice_{}_{}p_{}_exit", own.died, own.kills,
                     AppManager::Instance()->DiceLogicType, position.seatCount, RuleSet()));
}
