#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/ChatPayloads.h"
#include "base/Record.h"
#include "match/AutoPlay.h"
#include "match/InitTokenPositions.h"
#include "match/PawnStacks.h"
#include "match/PlayerJoinedData.h"
#include "match/rules/GameTypes.h"
#include "net/SocketReply.h"

// The records in which client and server agree on a table: asking for one, its seats, its start, its state.

// Body of TableInit: asks for a public table.
struct TableInit : InitTokenPositions {
  int maxPlayers = 2;
  int minPlayers = 2;
  int lobbyId = 0;
  EBoard board = EBoard::CLASSIC;
  EGameType gameType = EGameType::ONLINE;
  EModeType mode = EModeType::CLASSIC;
  int isHack = 0;
  RECORD_BESIDE(InitTokenPositions, maxPlayers, minPlayers, lobbyId, board, gameType, mode, isHack)
};

struct OmpPlayerData {
  std::vector<PlayerJoinedData> players;
  std::string currentDP;
  std::string previousDP;
  RECORD(players, currentDP, previousDP)
};
using TableInitResponse = SocketReply<std::optional<OmpPlayerData>>;

// Push PlayerJoinedOmp and OmpPlayersJoin.
struct OnPlayerJoinedOmp {
  std::vector<PlayerJoinedData> players;
  bool pwfRoomExpired = false;
  bool hasTooFewCoins = false;  // why it is closed, for this player alone
  bool isRematchGame = false;
  RECORD(players, pwfRoomExpired, hasTooFewCoins, isRematchGame)
};

// Push NoPlayerFound.
struct NoTableFoundResponce {
  struct Players {
    std::string _userId = "NA";
    int status = 0;
    RECORD(_userId, status)
  };
  std::vector<Players> players;
  int64_t timeStamp_uts = 0;
  RECORD(players, timeStamp_uts)
};

// A table as the server reports it.
struct RoomTableId {
  std::string tableId;
  std::string privateCode;
  ELUDO_GAME_STATUS gameStatus = ELUDO_GAME_STATUS::NONE;
  std::string _owner;
  bool undoActivated = false;
  EModeType mode = EModeType::CLASSIC;
  EGameType gameType = EGameType::ONLINE;
  std::string _userId;
  int wonBricks = 0;
  std::vector<PlayerJoinedData> players;
  int lastgamedata = 0;
  RECORD(tableId, privateCode, gameStatus, _owner, undoActivated, mode, gameType, _userId, wonBricks, players,
         lastgamedata)
};

// Answers RunningGame; without a table id the player has no table.
using CheckResumeGame = SocketReply<RoomTableId>;

// Body of GameSync.
struct TableIdOnly {
  std::string tableId;
  RECORD(tableId)
};

// A running match, whole.
struct GameSyncData : AutoPlay {
  int u1 = 0;  // the seat in turn
  PawnStacks ps;
  std::vector<int> d;  // values still to be played
  int dv = 0;
  bool isRollDice = false;
  std::vector<PlayerJoinedData> players;
  std::vector<int> brickCells;
  EModeType mode = EModeType::CLASSIC;
  EGameType gameType = EGameType::ONLINE;
  EBoard board = EBoard::CLASSIC;
  int lobbyId = 0;
  std::vector<int> pd;
  int pCounter = 0;  // the power-ups that the player has had in this match
  int cnt = -1;      // the turn counter
  bool undoActivated = true;
  std::vector<InGameChatResponse> chat;
  bool inSkipTurn = false;         // the move of this turn is done
  int status = -1;                 // an ELUDO_GAME_STATUS
  std::optional<double> turnLeft;  // seconds; none of a turn that the server plays
  RECORD_BESIDE(AutoPlay, u1, ps, d, dv, isRollDice, players, brickCells, mode, gameType, board, lobbyId, pd,
                pCounter, cnt, undoActivated, chat, inSkipTurn, status, turnLeft)
};
using EmitGameSynCallBack = SocketReply<GameSyncData>;

// Push StartGame, and the answer to a private room's owner.
struct StartGameData {
  std::string tableId;
  EBoard board = EBoard::CLASSIC;
  int pawns = 0;
  int dv = -1;
  int64_t uts = 0;
  PawnStacks ps;
  std::vector<int> brickCells;
  EModeType mode = EModeType::CLASSIC;
  std::vector<int> pd;
  std::string currentDP = "defaultcdp";
  std::string previousDP = "defaultpdp";
  bool undoActivated = true;
  std::vector<PlayerJoinedData> players;
  RECORD(tableId, board, pawns, dv, uts, ps, brickCells, mode, pd, currentDP, previousDP, undoActivated,
         players)
};
using StartGameResponse = SocketReply<std::optional<StartGameData>>;

// Answers AutoDisable.
struct AutoDisableResponse {
  int statusCode = 0;
  RECORD(statusCode)
};
