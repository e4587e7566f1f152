#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "match/rules/GameTypes.h"

// Offline matches that were left to be played on later. All of them are one text in the preference
// SAVED_GAME.

struct PlayerToken {
  struct Place {
    float x = 0;
    float y = 0;
    RECORD(x, y)
  };
  int id = 0;
  EColor color = EColor::NONE;
  ETokenState currState = ETokenState::SPAWN;
  ETokenState prevState = ETokenState::SPAWN;
  ETokenKillingState currKillState = ETokenKillingState::NOTSAFE;
  int currIndex = -1;  // on its path; -1 is the base
  int currCellId = 0;
  float scale = 1;
  Place spawnPos;
  RECORD(id, color, currState, prevState, currKillState, currIndex, currCellId, scale, spawnPos)
};

struct LocalPlayer {
  int id = 0;
  std::string name;
  EPlayerState playerStatus = EPlayerState::NONE;
  std::vector<PlayerToken> token;
  EColor color = EColor::NONE;
  bool isBot = false;
  EAIMode aiMode = EAIMode::NONE;
  int winPosition = 0;
  int totalKills = 0;
  int killCount = 0;
  int died = 0;
  int diceRoll6Counter = 0;
  int diceLowerLimit = 0;
  bool isHomePathLock = false;
  int diceRollCount = 0;
  std::string currentState;  // the name of the seat's dice state
  RECORD(id, name, playerStatus, token, color, isBot, aiMode, winPosition, totalKills, killCount, died,
         diceRoll6Counter, diceLowerLimit, isHomePathLock, diceRollCount, currentState)
};

struct BoardData {
  int currTurn = 0;
  std::vector<int> diceValues;  // what the seat in turn still holds, oldest first
  std::vector<LocalPlayer> localPlayers;
  std::optional<bool> isRollNext;  // else that seat plays what it holds; older matches don't say
  RECORD(currTurn, diceValues, localPlayers, isRollNext)
};

struct SavedGameData {
  int saveGameId = 0;
  EModeType submodeType = EModeType::CLASSIC;
  std::string title;
  std::string date;
  std::string time;
  BoardData boardData;
  RECORD(saveGameId, submodeType, title, date, time, boardData)
};

struct SaveGameDetails {
  std::vector<SavedGameData> savedGameDatas;  // oldest first, five at most
  RECORD(savedGameDatas)
};
