#pragma once

enum class EGameType { ONLINE, PRIVATE, PASSNPLAY, COMPUTER, NONE };

constexpr bool IsOnlineGame(EGameType type) {
  return type == EGameType::ONLINE || type == EGameType::PRIVATE;
}
constexpr bool IsOfflineGame(EGameType type) {
  return type == EGameType::PASSNPLAY || type == EGameType::COMPUTER;
}

// The rule set.
enum class EModeType { CLASSIC, QUICK };

enum class EBoard { CLASSIC, QUICK };

enum class EColor { RED, GREEN, YELLOW, BLUE, NONE };

// Where a seat lies around the board, from 0 to 3. Two players sit opposite each other.
constexpr int SeatPlace(int seat, int seats) {
  return seats == 2 ? seat * 2 : seat;
}

enum class EPlayerState { NONE, PLAYING, WON, LOST, LEFT, AUTOLEFT, EXIT, OUTOFCOINS };

// The strength of a seat that the computer plays; TOTAL counts the strengths.
enum class EAIMode { EASY, MEDIUM, HARD, TOTAL, NONE };

// A table on the server; 0 stands for no table.
enum class ELUDO_GAME_STATUS { NONE, WAITING, RUNNING, COMPLETED, EXIT };

enum class ETokenState { SPAWN, IDLE, SELECT, MOVE, DIE, HOME };

// SAFE: no opponent can kill it where it stands.
enum class ETokenKillingState { NOTSAFE, SAFE };

// SLEEP: held by two tokens of one colour.
enum class ECellState { NORMAL, SAFE, SLEEP };
