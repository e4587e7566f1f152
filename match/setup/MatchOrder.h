#pragma once

#include <optional>
#include <string>

#include "match/GameTypes.h"

// A match to begin at once, as developers ask for it: "pass,3", "pass,2,computer,quick", "saved", "online,4".
struct MatchOrder {
  EGameType type = EGameType::PASSNPLAY;
  EModeType mode = EModeType::CLASSIC;
  int players = 2;
  EAIMode computer = EAIMode::NONE;  // plays all seats but the first
  bool saved = false;                // the one that was kept last

  // None when the text says no such match.
  static std::optional<MatchOrder> From(const std::string& text);
  // Sets the match up and opens its scene.
  void Begin() const;
  // From the start of the app: logs in first.
  void BeginOnline() const;
};
