#pragma once

#include "app/OfPlayer.h"
#include "engine/StoredValue.h"
#include "match/rules/GameTypes.h"

enum class NextGameState { NONE, GOTOONLINE2P, GOTOONLINE4P, GOTOPWF };
enum class LastGamestatus { None = -1, FIRST, SECOND, THIRD, FOURTH };

// How the last match ended, and what the player wants next: `TheLastMatch()`.
struct LastMatch {
  LastGamestatus lastGamestatus = LastGamestatus::None;
  // Of a match on the server. Players who missed its result are told of it at home.
  StoredValue<bool> hasSeenResult{"PlayerSeenResult", true};
  bool isPrizeDue = false;  // it has yet to fly to the counters
  bool isDisplayedResultScreen = true;
  bool firstGameInSession = false;  // a result was shown since the start of the game
  int onlineGamesPlayedCount = 0;   // since then

  // The level that it brought.
  bool isLevelUp = false, levelupRewardDisacrd = false;
  int levelNumber = 0, levelupRewardType = 0, levelupRewardvalue = 0;

  // The same table plays again.
  bool isRematchGame = false;
  int RematchTimer = 30;
  // Where the menu opens.
  NextGameState nextGameState = NextGameState::NONE;
  bool ledToLobby = false;  // the result did, and the player hasn't been home since
  EGameType GotoMenuMode = EGameType::NONE;
};

inline LastMatch& TheLastMatch() {
  return OfPlayer<LastMatch>();
}
