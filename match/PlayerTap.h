#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"
#include "match/rules/GameTypes.h"

// Where one seat's tokens stand on its path; -1 is the base.
struct TokenPos {
  std::vector<int> pos;
  RECORD(pos)
};

// The next match, or the one running: filled by menu and lobbies, read by the match, reset on the way back.
struct PlayerTap {
  EGameType MainGameType = EGameType::NONE;
  EModeType SubModeType = EModeType::CLASSIC;
  EBoard BoardType = EBoard::CLASSIC;
  int NoOfPlayers = 4;
  int NoOfTokens = 4;
  std::vector<int> DiceData;  // what the seat in turn still holds of a saved match
  int SelfColor = 0;          // an EColor
  int dv = 0;                 // the server's value for the first turn
  int64_t UstTimeStamp = 0;   // the server's time of the start or sync, in milliseconds
  std::vector<bool> IsBot;
  std::vector<EAIMode> AIMode;
  std::vector<TokenPos> PawnStacks;  // by place on the board, 0 to 3; two players sit at 0 and 2
  std::vector<int> BrickCell;
  int TurnNo = 0;
  std::vector<int> PowerupDice;
  int PowerupCount = 0;  // that the player has had
  int cnt = -1;          // the server's turn counter
  std::string currentDP;
  std::string previousDP;

  PlayerTap() { Init(); }

  // Adds a human seat for each player to what the lists hold.
  void Init() {
    IsBot.insert(IsBot.end(), NoOfPlayers, false);
    AIMode.insert(AIMode.end(), NoOfPlayers, EAIMode::NONE);
  }

  // Back to no match. Colour, power-ups, counter and the server's dice stay for the menu to read.
  void ResetAll() {
    MainGameType = EGameType::NONE;
    SubModeType = EModeType::QUICK;
    BoardType = EBoard::CLASSIC;
    NoOfPlayers = 4;
    NoOfTokens = 4;
    TurnNo = 0;
    DiceData.clear();
    IsBot.clear();
    AIMode.clear();
    BrickCell.clear();
    PawnStacks.clear();
    Init();
  }
};
