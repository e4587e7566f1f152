#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/config/LobbiesConfig.h"
#include "match/InitTokenPositions.h"
#include "match/PlayerJoinedData.h"
#include "match/SavedGames.h"

struct StartGameData;
struct TableInit;

// The one way to begin a match. Menus, lobbies, invitations, rematches, saved matches and the tutorial fill
// an order, and only its Begin sets `TheMatch()` up:
//
//   MatchOrder{.type = EGameType::ONLINE, .players = 4, .lobby = shown}.Begin();
//
// What the server sends later is taken over by `TakeOver`, in ServerMatch.h.
struct MatchOrder {
  EGameType type = EGameType::PASSNPLAY;
  EModeType mode = EModeType::CLASSIC;
  int players = 2;
  int tokens = 4;  // that everybody has to bring home

  // Who sits there so far, in the board's order. Without anybody a public table is asked for first, and on
  // this device the seats are taken by people or, beside the player, by computers of this strength.
  std::vector<PlayerJoinedData> seats;
  EAIMode computer = EAIMode::NONE;
  EColor color = EColor::BLUE;  // of the first seat on this device; the others follow around the board

  // On the server: the stake, and the friends' room that was opened or entered.
  std::optional<LobbiesModelData> lobby;
  std::string tableId, privateCode;
  InitTokenPositions ownTokens;  // at a public table

  // A position to begin from, if not the usual one: by seat, where its tokens stand; who is in turn, and with
  // what to play.
  std::vector<std::vector<int>> stacks;
  int turn = 0;
  std::vector<int> dice;
  std::optional<SavedGameData> saved;  // the match that goes on with it
  bool isLastSaved = false;            // instead of all this: the one that was kept last goes on
  bool isTutorial = false;             // the practice match, see FtueController

  // Sets the match up and opens its board.
  void Begin() const;
  // The request for a public table.
  TableInit Table() const;

  // The last match once more, at the same table.
  static MatchOrder Again(const StartGameData& start);
  // As developers ask for one: "pass,3", "computer,4,hard", "saved", "online,2,quick". None when the text
  // says no such match.
  static std::optional<MatchOrder> From(const std::string& text);
  // From the start of the app: logs in first.
  void BeginOnline() const;
};
