#pragma once

#include <optional>

#include "app/config/LobbiesConfig.h"
#include "match/MatchPayloads.h"
#include "match/PrivateRoomPayloads.h"
#include "match/TablePayloads.h"
#include "match/rules/LudoGame.h"

// Somebody's place at a table, and what its match has brought them.
struct Chair {
  std::string player;  // no account for one of the server's own players
  PlayerJoinedData data;
  EAIMode strength = EAIMode::MEDIUM;
  bool isAutomatic = false;  // the player is away, and the server plays for them
  bool hasLeft = false, isRewarded = false;
  int betBack = 0;     // for a match that wasn't really played
  int chestType = -1;  // that the match has brought
  InitTokenPositions tokens;
  RECORD(player, data, strength, isAutomatic, hasLeft, isRewarded, betBack, chestType, tokens)

  bool IsBot() const { return player.empty(); }
  bool IsHere() const { return !IsBot() && !hasLeft; }
};

// Somebody at the table asks a friend to join it.
struct Invited {
  std::string player, by;
  RECORD(player, by)
};

// A table as it stands and as its players are told of it. What is kept of a match is its seed and all that
// its seats did, so that whoever reads this can play on.
struct TableState {
  std::string id, privateCode, owner;  // the last two of a private room
  EGameType gameType = EGameType::ONLINE;
  EModeType mode = EModeType::CLASSIC;
  int maxPlayers = 2;
  LobbiesModelData lobby;
  bool undoActivated = true;
  ELUDO_GAME_STATUS status = ELUDO_GAME_STATUS::WAITING;
  int64_t openedAt = 0, endedAt = 0;
  std::vector<Chair> chairs;
  int matches = 0;  // begun at this table
  int64_t seed = 0;
  int counter = 0;  // every roll, move and change of turn is one further
  std::vector<InGameChatResponse> chat;
  std::vector<Invited> invited;  // who haven't said yes or no
  RECORD(id, privateCode, owner, gameType, mode, maxPlayers, lobby, undoActivated, status, openedAt, endedAt,
         chairs, matches, seed, chat, invited)

  std::optional<LudoGame> game;
  void BeginGame(int64_t newSeed);
  // As it is to be kept, and back: what seldom changes, and what was done so far. False when the rules have
  // changed since and the match can't go on.
  std::string ToKeep() const;
  std::string InputsToKeep() const;
  bool Restore(const std::string& kept, const std::string& keptInputs);

  const Seat& SeatAt(int seat) const { return game->Now().seats[size_t(seat)]; }
  bool Plays(int seat) const;
  int Turns(int seat) const;     // that it has had so far
  int PowerUps(int seat) const;  // that it has bought
  // Nobody has anything left to play, and the match is about to end.
  bool IsDecided() const { return status == ELUDO_GAME_STATUS::RUNNING && game->Expects() == Next::Over; }
  // The place of a player who still belongs here; -1 for nobody.
  int SeatOf(const std::string& player) const;
  // Also of one who has left.
  bool HasSeen(const std::string& player) const;
  bool IsAbandoned() const;
  // What a thing is called that may happen once in a match.
  std::string Once(const std::string& what) const;

  PawnStacks Stacks() const;
  std::vector<PlayerJoinedData> Players() const;
  IngamePlayer Standing(int seat) const;
  std::vector<IngamePlayer> Standings() const;
  RoomTableId Room() const;
  JoinLobbyPmpData PrivateRoom(const std::string& whoLeft = {}) const;
  StartGameData Start(int64_t now) const;
  OnGameResult Result(int flag) const;

 private:
  void LayOut();
};
