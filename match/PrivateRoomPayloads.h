#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "match/InitTokenPositions.h"
#include "match/PlayerJoinedData.h"
#include "match/rules/GameTypes.h"
#include "net/SocketReply.h"

// Rooms that friends enter by a code.

// Body of CreateRoom.
struct ServerGameInit : InitTokenPositions {
  EGameType gameType = EGameType::ONLINE;
  EModeType mode = EModeType::CLASSIC;
  int lobbyId = 0;
  EBoard board = EBoard::CLASSIC;
  int maxPlayers = 4;
  int pawns = 0;
  std::string tableId;  // an own waiting room to take up again
  int testvar = 0;
  bool undoActivated = true;
  RECORD_BESIDE(InitTokenPositions, gameType, mode, lobbyId, board, maxPlayers, pawns, tableId, testvar,
                undoActivated)
};

struct RoomData {
  std::string tableId;
  std::string privateCode;
  int amount = 0;  // the stake in coins
  int lobbyId = 0;
  std::vector<PlayerJoinedData> players;
  RECORD(tableId, privateCode, amount, lobbyId, players)
};
using ServerCreateRoom = SocketReply<std::optional<RoomData>>;

// Body of JoinRoom.
struct ServerJoinRoom : InitTokenPositions {
  std::string tableId;
  std::string privateCode;
  RECORD_BESIDE(InitTokenPositions, tableId, privateCode)
};

// A room as its members see it: answers JoinRoom, and is pushed to the others when somebody comes or goes.
struct JoinLobbyPmpData {
  std::string _tableId;
  std::string _owner;
  ELUDO_GAME_STATUS gameStatus = ELUDO_GAME_STATUS::NONE;
  int lobbyId = 0;
  EModeType mode = EModeType::CLASSIC;
  std::string privateCode = "XXXX";
  std::vector<PlayerJoinedData> players;
  std::string _leftUserId;
  RECORD(_tableId, _owner, gameStatus, lobbyId, mode, privateCode, players, _leftUserId)
};
using ServerJoinRoomResponse = SocketReply<std::optional<JoinLobbyPmpData>>;

// Why a room can't be entered.
enum class JoinRefusal {
  NotYetStarted = 1,
  AlreadyStarted,
  VersionMismatch,
  NoSuchRoom,
  Expired,
  Completed,
  TooFewCoins,
  Full,
  TooManyTries,  // wrong codes, one after another
};

struct ResponseErrorData {
  int gameStatus = 0;  // a JoinRefusal, or a reason added since
  int lobbyCoins = 0;  // what the stake needs
  int64_t timeStamp_uts = 0;
  RECORD(gameStatus, lobbyCoins, timeStamp_uts)
};
using ServerJoinRoomResponseError = SocketReply<ResponseErrorData>;

// Body of StartGame, from the room's owner.
struct PrivateGameStartEmit {
  std::string tableId;
  std::string privateCode;
  RECORD(tableId, privateCode)
};
