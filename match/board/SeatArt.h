#pragma once

#include <string>

#include "match/rules/Position.h"

// By the quick rules only the first has a place.
inline std::string MedalOf(const Seat& seat, EModeType mode) {
  bool hasPlace = seat.place >= 0 && (mode != EModeType::QUICK || seat.place == 0);
  return hasPlace ? "icons/medal-" + std::to_string(seat.place + 1) : "icons/medal";
}

// How it stands with a seat in a result.
inline std::string BadgeOf(const Seat& seat, EModeType mode) {
  if (seat.status == EPlayerState::PLAYING) return "icons/clock";
  if (seat.status == EPlayerState::LEFT) return "icons/exit";
  return MedalOf(seat, mode);
}
