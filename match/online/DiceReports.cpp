/*
 * Counts the local player's taps, sixes and undos in an online match and turns them into analytics
 * texts. A tap counts before its answer is known, a roll once its value is there, and an undo
 * counts its replacement value as one more roll. The run of sixes is kept between calls, because
 * an undo is judged by the roll it takes back.
 */
#include "match/online/DiceReports.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "engine/Device.h"
#include "match/MatchPayloads.h"
#include "match/TheMatch.h"

namespace {

using enum ANALYTIC_EVENTS;

constexpr int kSix = 6, kManySixes = 3;

// "online_2p_classic"
std::string MatchName(const Position& position) {
  bool isPublic = TheMatch().Is(EGameType::ONLINE);
  return fmt::format("{}_{}p_{}", isPublic ? "online" : "pwf", position.seatCount,
                     position.mode == EModeType::QUICK ? "quick" : "classic");
}

}  // namespace

void DiceReports::Tapped() {
  taps += !firstSixCame;
}

void DiceReports::Rolled(int value, const Position& position) {
  // Recounted before the early return, so it is current after a roll of 2 as well.
  sixesInARow = int(std::ranges::count(position.held, kSix));
  if (value != kSix) return;
  ++sixes;
  // Two taps that bring 3 and then 6 send first_6_dice_roll_2; later sixes skip this.
  if (!std::exchange(firstSixCame, true))
    FirebaseAnalyticEvents::LogEvent(dice_logic, fmt::format("first_6_dice_roll_{}", taps));
  if (sixesInARow >= kManySixes)
    FirebaseAnalyticEvents::LogEvent(dice_logic, "consecutive6_" + MatchName(position));
}

void DiceReports::TookBack(int gems, const UndoResData& answer, const Position& position) {
  constexpr const char* kFreeUndos = "FreeUndoUsedCount";
  ++undos;
  if (gems > 0) {
    auto source = EnumFrom<GameEconomyKeyEvents>(fmt::format("undo_{}p_online", position.seatCount));
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(gems_spend, *source, gems);
  } else {
    // Stored on the device, so the number runs on from match to match.
    auto& kept = Of<Device>().Protected();
    int count = kept.GetInt(kFreeUndos) + 1;
    kept.Set(kFreeUndos, count);
    FirebaseAnalyticEvents::LogEvent(undo_use, fmt::format("free_undo_{}_{}_desired_{}_actual_{}", count,
                                                           MatchName(position), answer.desiredDv, answer.dv));
  }
  // Must precede Rolled, which overwrites the run of sixes.
  if (sixesInARow >= kManySixes)
    FirebaseAnalyticEvents::LogEvent(dice_logic, "undo_use_consecutive6_" + MatchName(position));
  Rolled(answer.dv, position);
}

void DiceReports::Ended(const Position& position, const std::string& how) const {
  FirebaseAnalyticEvents::LogEvent(undo_use, fmt::format("{}_{}_{}", MatchName(position), undos, how));
  FirebaseAnalyticEvents::LogEvent(dice_logic,
                                   fmt::format("dice_roll_{}_{}_{}", sixes, MatchName(position), how));
}
