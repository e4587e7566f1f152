/*
 * Writes what the server sends about a table into TheMatch(). The start of a match is first
 * reshaped into a GameSyncData and then goes through the same TakeOver as a sync, so both set the
 * table, the lobby and the stacks in one way and end with SetPlayerJoidData for the seats.
 */
#include "match/setup/ServerMatch.h"

#include <algorithm>

#include "app/GameConfig.h"
#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "match/TheMatch.h"
#include "match/UndoState.h"
#include "match/rules/Earnings.h"
#include "match/rules/Track.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"

namespace {

constexpr int kPlaces = 4;

// By the places on the board. Corners where nobody sits are empty.
std::vector<TokenPos> Laid(const PawnStacks& stacks, int seats, int tokens) {
  std::vector<TokenPos> places(kPlaces);
  // With two players the free corners hold tokens at the base too; with three the free corner
  // stays empty.
  if (seats == 2)
    for (auto& place : places) place.pos.assign(size_t(tokens), Track::kBase);
  for (int seat = 0; seat < std::min(seats, kPlaces); ++seat) {
    auto& pos = places[size_t(SeatPlace(seat, seats))].pos;
    pos = stacks[seat];
    // A short stack is filled up and a long one cut: with four tokens, {5} becomes {5, kBase,
    // kBase, kBase}. An empty one stays empty.
    if (!pos.empty()) pos.resize(size_t(tokens), Track::kBase);
  }
  return places;
}

}  // namespace

const LobbiesModelData* LobbyOf(EGameType type, EModeType mode, int lobbyId) {
  return LobbyOf(TheConfig().classicLobbies, type, mode, lobbyId);
}

// The pointer leads into the given list, so it must not be used after that list has changed or
// gone.
const PlayerJoinedData* OwnSeat(const std::vector<PlayerJoinedData>& players) {
  auto own = std::ranges::find(players, ThePlayer().UserId(), &PlayerJoinedData::_userId);
  return own == players.end() ? nullptr : &*own;
}

void SetPlayerJoidData(const std::vector<PlayerJoinedData>& players) {
  auto& match = TheMatch();
  match.playerJoined = players;
  // Emptied first, or the bots of the former list would be counted again below.
  match.botsTypeIngame.clear();
  for (auto& player : players)
    if (player.isBot) match.botsTypeIngame.push_back(player.botType);
  match.BotsCountInGame = int(match.botsTypeIngame.size());
  auto own = OwnSeat(players);
  // Without a seat of their own, the undo offer and the dice logic stay as they were.
  if (!own) return;
  const UndoDice& undo = own->undoDice;
  bool canPay = Of<Purse>().CanPay({.gems = undo.gemsRequired});
  OfPlayer<UndoState>().undoInitData = {undo.undoRemaining, undo.gemsRequired, undo.undoTime, canPay};
  match.DiceLogicType = own->diceValType;
}

void TakeOver(const GameSyncData& table) {
  auto& match = TheMatch();
  PlayerTap& tap = match.playerTap;
  tap.MainGameType = table.gameType;
  tap.SubModeType = table.mode;
  tap.BoardType = EBoard::CLASSIC;
  tap.NoOfPlayers = int(table.players.size());
  tap.TurnNo = table.u1;
  tap.dv = table.dv;
  tap.cnt = table.cnt;
  tap.DiceData = table.d;
  tap.PowerupDice = table.pd;
  tap.PowerupCount = table.pCounter;
  tap.BrickCell = table.brickCells;
  // NoOfTokens is only read here, so it must have been set before, by the order or by the start.
  tap.PawnStacks = Laid(table.ps, tap.NoOfPlayers, tap.NoOfTokens);
  tap.SelfColor = Of<Device>().Protected().GetInt(NameOf(EKey::USER_COLOR));
  if (auto lobby = LobbyOf(table.gameType, table.mode, table.lobbyId)) match.selectedLobbyData = *lobby;
  match.tableInit.lobbyId = table.lobbyId;
  match.isLoadSaveGame = match.ISFtueMode = false;
  match.InGameChatHistory = table.chat;
  SetPlayerJoidData(table.players);
  // The id comes from roomTableId and not from the sync, so roomTableId must name this table
  // already.
  Of<Device>().Protected().Set(NameOf(EKey::TABLE_ID), match.roomTableId.tableId);
}

void TakeOver(const StartGameData& start) {
  auto& match = TheMatch();
  PlayerTap& tap = match.playerTap;
  // Set before the shared TakeOver, which lays the stacks by it. A count of 0 becomes 1.
  tap.NoOfTokens = std::clamp(start.pawns, 1, Track::kTokens);
  tap.UstTimeStamp = start.uts;
  tap.currentDP = start.currentDP;
  tap.previousDP = start.previousDP;
  match.roomTableId.tableId = start.tableId;
  // Turn, dice and chat are not filled in, so they reach TheMatch() with the defaults of
  // GameSyncData.
  GameSyncData table;
  table.gameType = tap.MainGameType;
  table.mode = start.mode;
  // Passed through, because TakeOver finds the lobby by it and writes it back to tableInit.
  table.lobbyId = match.tableInit.lobbyId;
  table.players = start.players;
  table.ps = start.ps;
  table.brickCells = start.brickCells;
  table.dv = start.dv;
  table.cnt = 0;
  table.pd = start.pd;
  TakeOver(table);
}
