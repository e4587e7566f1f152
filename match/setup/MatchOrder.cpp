/*
 * Turns an order into the state that the board plays from. Begin either hands the order on, to a
 * saved match or to the request for a public table, or fills TheMatch() itself and then changes to
 * the Ludo scene. Seats and stacks that the order leaves open are made up here, both placed around
 * the board by SeatPlace. Again and From are ways to get an order, and BeginOnline passes one on
 * without filling TheMatch() here.
 */
#include "match/setup/MatchOrder.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/template/Fields.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match/setup/TableRequest.h"
#include "net/PlayerProfile.h"

namespace {

constexpr int kPlaces = 4;

// Nobody has said who plays on this device: names for everybody, and against the computer the player's own.
std::vector<PlayerJoinedData> PeopleHere(const MatchOrder& order) {
  constexpr const char* names[] = {"Amira", "Diego", "Yuki", "Noah"};
  constexpr const char* strengths[] = {"EASY", "MEDIUM", "HARD"};
  auto& profile = ThePlayer();
  // There are four names and seats[0] is written below, so players must be from 1 to 4.
  std::vector<PlayerJoinedData> seats(size_t(order.players));
  for (int i = 0; i < order.players; ++i) {
    PlayerJoinedData& seat = seats[size_t(i)];
    seat.name = names[i];
    // The colours wrap around at four: with color 3, a seat at place 2 gets (3 + 2) % 4 = 1.
    seat.color = EColor((int(order.color) + SeatPlace(i, order.players)) % kPlaces);
    // Seat 0 is never a computer. NONE makes no bots at all, so it never becomes an index into
    // strengths below.
    seat.isBot = i > 0 && order.computer != EAIMode::NONE;
    if (!seat.isBot) continue;
    seat.aiMode = order.computer;
    seat.name = fmt::format("{} BOT{}", strengths[size_t(order.computer)], i);
  }
  seats[0]._userId = profile.UserId();
  if (std::string own = profile.Name; order.computer != EAIMode::NONE && !own.empty()) seats[0].name = own;
  return seats;
}

// By the places on the board. With the quick rules one token of everybody is on its way already.
std::vector<TokenPos> Stacks(const MatchOrder& order) {
  // Whoever plays with fewer has the others home already; by the quick rules that would end the match.
  std::vector pos(Track::kTokens, order.mode == EModeType::CLASSIC ? Track::kHome : Track::kBase);
  // The first entries get the starting cell; with tokens = 2 in a classic match the rest stay at
  // kHome. fill_n checks no bounds, so tokens must not exceed Track::kTokens.
  std::fill_n(pos.begin(), order.tokens, TheMatch().localCheatIndex);
  std::vector<TokenPos> places(kPlaces, {pos});
  for (int seat = 0; seat < std::min(order.players, kPlaces); ++seat) {
    auto& pos = places[size_t(SeatPlace(seat, order.players))].pos;
    // A stack given by the order replaces the usual one whole, and the quick rules then move no
    // token of that seat.
    if (size_t(seat) < order.stacks.size())
      pos = order.stacks[size_t(seat)];
    else if (order.mode == EModeType::QUICK)
      pos[0] = 0;
  }
  return places;
}

}  // namespace

void MatchOrder::Begin() const {
  // With nothing saved the order goes on below as if isLastSaved weren't set.
  if (isLastSaved)
    if (auto all = SavedMatches::Load().savedGameDatas; !all.empty()) return SavedMatches::Resume(all.back());
  if (type == EGameType::ONLINE && seats.empty()) return TableRequest::Instance()->Ask(*this);
  auto& match = TheMatch();
  PlayerTap& tap = match.playerTap;
  // This comes first, since a later reset would wipe what is set below.
  tap.ResetAll();
  tap.MainGameType = type;
  tap.SubModeType = mode;
  tap.NoOfPlayers = players;
  tap.NoOfTokens = tokens;
  tap.SelfColor = Of<Device>().Protected().GetInt(NameOf(EKey::USER_COLOR));
  tap.PawnStacks = Stacks(*this);
  tap.TurnNo = turn;
  tap.DiceData = dice;
  // People are made up for offline matches only; another type takes its seats as they are, even
  // none.
  match.playerJoined = seats.empty() && IsOfflineGame(type) ? PeopleHere(*this) : seats;
  match.tableInit = Table();
  // Cleared whole before the two ids are set, so that nothing else of the last table stays in it.
  match.roomTableId = {};
  match.roomTableId.tableId = tableId;
  match.roomTableId.privateCode = privateCode;
  if (lobby) match.selectedLobbyData = lobby;
  match.ISFtueMode = isTutorial;
  match.isNewGame = !saved;
  match.isLoadSaveGame = saved.has_value();
  match.selectedSaveGameData = saved;
  SceneTransition::Instance()->ChangeScene(EScene::Ludo, SceneTransitionType::None);
}

TableInit MatchOrder::Table() const {
  TableInit table{ownTokens};
  table.gameType = type;
  table.mode = mode;
  table.maxPlayers = players;
  table.lobbyId = lobby ? lobby->lobbyId : 0;
  return table;
}

MatchOrder MatchOrder::Again(const StartGameData& start) {
  auto& last = TheMatch();
  // Copied out of TheMatch() before Begin resets it. The tokens aren't named, so they are 4 until
  // TakeOver sets them from the server's start.
  return {.type = last.playerTap.MainGameType,
          .mode = start.mode,
          .players = int(start.players.size()),
          .seats = start.players,
          .lobby = last.selectedLobbyData,
          .tableId = start.tableId,
          .privateCode = last.roomTableId.privateCode};
}

std::optional<MatchOrder> MatchOrder::From(const std::string& text) {
  MatchOrder order;
  // A later word wins over an earlier one of its kind, and a single unknown word drops the whole
  // order.
  for (auto& word : FieldReader::Words(text)) {
    if (word == "pass")
      order.type = EGameType::PASSNPLAY;
    else if (word == "online")
      order.type = EGameType::ONLINE;
    else if (word == "computer")
      order.type = EGameType::COMPUTER;
    else if (word == "2" || word == "3" || word == "4")
      order.players = word[0] - '0';
    else if (word == "quick")
      order.mode = EModeType::QUICK;
    else if (word == "easy")
      order.computer = EAIMode::EASY;
    else if (word == "medium")
      order.computer = EAIMode::MEDIUM;
    else if (word == "hard")
      order.computer = EAIMode::HARD;
    else if (word == "saved")
      order.isLastSaved = true;
    else
      return std::nullopt;
  }
  // "computer,4" comes out as EASY; left at NONE, PeopleHere would make no bots.
  if (order.type == EGameType::COMPUTER && order.computer == EAIMode::NONE) order.computer = EAIMode::EASY;
  return order;
}

void MatchOrder::BeginOnline() const {
  // Nobody is asked for a language or told a story first.
  Of<Device>().Protected().Set(kLanguageSelected, true);
  Of<Device>().Protected().Set(kStoryCheckpoint, 1);
  TableRequest::Instance()->AskWhenConnected(*this);
}
