#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "match/AutoPlay.h"
#include "match/PawnStacks.h"
#include "match/PlayerJoinedData.h"
#include "net/SocketReply.h"

// What a running match and the server say to each other. Seats count from 0 in the board's order; `tc` is the
// server's turn counter. `pd` is for who rolls next and for nobody else: what that roll would be with each
// power-up, or nothing when it can't have one.

// --- Rolling ---

// Body of RollDice and Undo, which need none but always carry this.
struct OnRollDiceDummy {
  int dummy = 0;
  RECORD(dummy)
};

struct EmitRollDice : OnRollDiceDummy {
  std::optional<bool> isFinal;  // the player won't take it back, so that nobody waits for that
  RECORD_BESIDE(OnRollDiceDummy, isFinal)
};

struct DiceCallBackData {
  int dv = 0;
  bool turnChange = false;
  int tc = 0;
  std::vector<int> pd;
  std::string currentDP;
  std::string previousDP;
  RECORD(dv, turnChange, tc, pd, currentDP, previousDP)
};
using EmitRollDiceResponse = SocketReply<DiceCallBackData>;

// Push RollDice: somebody else rolled, or the server did for the own seat.
struct OnRollDice : AutoPlay {
  int u1 = 0;  // who rolled
  int dv = 0;
  int64_t uts = 0;
  bool isRollDice = false;
  int dvv = 0;
  int tc = 0;
  std::vector<int> pd;
  int powerupIndex = -1;
  std::string currentDP;
  std::string previousDP;
  int cnt = -1;
  bool skipTurn = false;
  RECORD_BESIDE(AutoPlay, u1, dv, uts, isRollDice, dvv, tc, pd, powerupIndex, currentDP, previousDP, cnt,
                skipTurn)
};

// --- Moving ---

// Body of UserAction.
struct EmitUserActionClassic {
  int dv = 0;
  int t = 0;  // the token
  RECORD(dv, t)
};

struct EmitUserActionResponse {
  struct Data {
    int u1 = -1;
    int u2 = -1;  // whose turn comes next
    std::vector<int> d;
    int dv = 0;  // the first value of that turn
    int tc = 0;
    int64_t uts = 0;
    std::vector<int> pd;
    RECORD(u1, u2, d, dv, tc, uts, pd)
  };
  int status = 0;
  Data data;
  RECORD(status, data)
};

// The server's account of how a computer seat chose its move.
struct BotBehaviorHacks {
  struct Dataum {
    int pawnIndex = 0;
    int value = 0;
    RECORD(pawnIndex, value)
  };
  struct MoveSelected {
    std::vector<Dataum> data;
    int possibilityCount = 0;
    int percentage = 0;
    RECORD(data, possibilityCount, percentage)
  };
  double randomNumber = 0;
  MoveSelected moveSelected;
  RECORD(randomNumber, moveSelected)
};

// Push UserAction: a seat moved.
struct OnUserAction : AutoPlay {
  int u1 = -1;  // who moved
  int u2 = -1;  // whose turn comes next
  int t = 0;    // the token
  int dv = 0;
  int dvv = 0;  // the first value of the next turn
  int tc = 0;
  std::vector<int> d;
  int64_t uts = 0;
  std::vector<int> brickCells;
  std::vector<int> pd;
  PawnStacks ps;
  std::string currentDP;
  std::string previousDP;
  std::string kill;
  std::string autokill;
  int cnt = -1;
  BotBehaviorHacks botBehaviorHacks;
  RECORD_BESIDE(AutoPlay, u1, u2, t, dv, dvv, tc, d, uts, brickCells, pd, ps, currentDP, previousDP, kill,
                autokill, cnt, botBehaviorHacks)
};

// Push TurnSkip: the turn passes.
struct OnTurnSkip {
  int u1 = 0;
  int u2 = 0;  // whose turn it is now
  std::vector<int> d;
  int dv = 0;
  int tc = 0;
  int64_t uts = 0;
  std::vector<int> pd;
  PawnStacks ps;
  std::string currentDP;
  std::string previousDP;
  int cnt = -1;
  RECORD(u1, u2, d, dv, tc, uts, pd, ps, currentDP, previousDP, cnt)
};

// --- Playing for an absent player ---

// Push AutoEnable.
struct OnServerAutoTurn {
  int u1 = 0;
  RECORD(u1)
};

struct ServerTime {
  int64_t uts = 0;
  RECORD(uts)
};
using DisableAutoBotResponse = SocketReply<ServerTime>;

// --- Leaving, winning, the result ---

// One seat at the end of a match.
struct IngamePlayer {
  EPlayerState status = EPlayerState::NONE;
  std::string _userId;
  int winIndex = 0;
  int bricks = 0;
  int kills = 0;
  int died = 0;
  int isBot = 0;
  bool levelUp = false;
  int level = 0;
  std::optional<::levelUpReward> levelUpReward;
  int chestType = -1;
  int wonEnergies = 0;
  int wonShield = 0;
  int wonSBricks = 0;
  int winCoins = 0;  // the bet, when it was given back
  RECORD(status, _userId, winIndex, bricks, kills, died, isBot, levelUp, level, levelUpReward, chestType,
         wonEnergies, wonShield, wonSBricks, winCoins)
};

// Push PlayerLeft, with a player for each seat, and what answers the own leaving.
struct OnGameLeave {
  std::vector<IngamePlayer> players;
  RECORD(players)
};
using EmitPlayerLeft = SocketReply<OnGameLeave>;

struct DiceProfile {
  std::vector<int> pawnStack;
  RECORD(pawnStack)
};

struct PlayerWonData {
  std::string _userId;
  int status = 0;  // an EPlayerState; below 0 the place doesn't count
  int bricks = 0;
  int level = 0;
  int kills = 0;
  bool isBot = false;
  int died = 0;
  int winIndex = 0;
  UndoDice undoDice;
  std::string botType = "NA";
  std::string botMovementType = "NA";
  int undoUsed = 0;
  int xp = 0;
  int tokensInHome = 0;
  int winCoins = 0;
  bool levelUp = false;
  std::optional<::levelUpReward> levelUpReward;
  DiceProfile diceProfile;
  int chestType = -1;
  int wonBricks = 0;
  int wonEnergies = 0;
  int wonShield = 0;
  int wonSBricks = 0;
  RECORD(_userId, status, bricks, level, kills, isBot, died, winIndex, undoDice, botType, botMovementType,
         undoUsed, xp, tokensInHome, winCoins, levelUp, levelUpReward, diceProfile, chestType, wonBricks,
         wonEnergies, wonShield, wonSBricks)
};

// Push PlayerWon.
struct OnPlayerWon {
  std::vector<PlayerWonData> players;
  PawnStacks ps;
  RECORD(players, ps)
};

// Push FetchResult.
struct OnGameResult {
  std::vector<IngamePlayer> players;
  std::string tableId;
  std::string privateCode;
  int flag = 0;  // 1: show the result at once
  RECORD(players, tableId, privateCode, flag)
};
using EmitGameResult = SocketReply<OnGameResult>;

// --- Taking a roll back ---

// Answers Undo.
struct UndoResData {
  bool undoSuccess = false;
  bool isSufficientGems = false;  // for the next one
  int dv = 0;
  int desiredDv = 0;
  int u1 = 0;
  int u2 = 0;
  bool isRollDice = false;
  int undoRemaining = 0;
  int gemsRequired = 0;  // for the next one
  bool skipTurn = false;
  int64_t timeStamp_uts = 0;
  std::vector<int> pd;
  RECORD(undoSuccess, isSufficientGems, dv, desiredDv, u1, u2, isRollDice, undoRemaining, gemsRequired,
         skipTurn, timeStamp_uts, pd)
};
using UndoResponceData = SocketReply<UndoResData>;

// The local player's allowance in the running match.
struct UndoInitData {
  int undoRemaining = 0;
  int gemsRequired = 0;
  int undoTime = 2;
  bool isSufficientGems = false;
  RECORD(undoRemaining, gemsRequired, undoTime, isSufficientGems)
};

// --- Power-ups ---

struct EmitDicePowerUp {
  int type = 0;         // high, low, odd, even
  int use = -1;         // how many the player has had in this match: each costs more, and none is paid twice
  std::string match;    // the device's own number for a match that it plays by itself
  std::string tableId;  // else where the player sits
  RECORD(type, use, match, tableId)
};

struct DicePowerUpData {
  int dv = 0;  // what the next roll will be; 0 when the device rolls by itself
  RECORD(dv)
};
using EmitDicePowerUpCallBack = SocketReply<std::optional<DicePowerUpData>>;
