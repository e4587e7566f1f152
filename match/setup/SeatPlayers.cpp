#include "match/setup/SeatPlayers.h"

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match/board/PowerUpHolder.h"
#include "match/online/UndoHolder.h"
#include "match/setup/LocalLook.h"
#include "match/setup/ServerMatch.h"
#include "net/PlayerProfile.h"

namespace {

constexpr int kColors = 4;

EColor ColorOf(int seat, int seats, int self) {
  auto& match = TheMatch();
  switch (match.playerTap.MainGameType) {
    case EGameType::ONLINE:  // everybody has the colour that they chose, and the others follow
      return EColor(unsigned(match.playerTap.SelfColor + SeatPlace(seat, seats) - SeatPlace(self, seats)) %
                    kColors);
    case EGameType::PRIVATE:
      return EColor(SeatPlace(seat, seats));
    default:
      auto& joined = match.playerJoined;
      return EColor(seat < int(joined.size()) ? unsigned(joined[size_t(seat)].color) % kColors
                                              : unsigned(SeatPlace(seat, seats)));
  }
}

// At one device everybody has the face of their colour, and the computer has others. Only against the
// computer the player looks as everywhere else. What is passed from hand to hand looks as was chosen for it.
void Dress(PlayerJoinedData& data, EColor color, bool isSelf) {
  constexpr const char* people[] = {"8", "3", "6", "13"};
  constexpr const char* computers[] = {"16", "19", "14", "5"};
  if (TheMatch().IsOnline()) return;
  data.pImg = (data.isBot ? computers : people)[size_t(color)];
  bool isPassed = TheMatch().Is(EGameType::PASSNPLAY);
  if (!isSelf && !isPassed) return;
  data.equippedItem = LookOfMatch();
  if (!isSelf) data.equippedItem->frameId = -1;
  if (!isPassed) data.pImg = ThePlayer().ProfileImageData();
}

// How far they have come at a table that goes on.
void TakeOver(Seat& seat, const PlayerJoinedData& data) {
  seat.kills = uint8_t(data.kills);
  seat.died = uint8_t(data.died);
  seat.status = data.status == EPlayerState::NONE ? EPlayerState::PLAYING : data.status;
  seat.place = int8_t(data.winIndex);
  if (TheMatch().IsOnline() && seat.status == EPlayerState::PLAYING) seat.bricks = uint8_t(data.wonBricks);
}

void LayTokens(Seat& seat, size_t place) {
  auto& stacks = TheMatch().playerTap.PawnStacks;
  if (place >= stacks.size()) return;
  auto& laid = stacks[place].pos;
  for (size_t i = 0; i < std::min(seat.tokens.size(), laid.size()); ++i)
    seat.tokens[i] = int8_t(std::clamp(laid[i], Track::kBase, Track::kLapEnd));
}

// What a match that goes on still has to play.
void ShowHeldDice(BoardController& table) {
  auto& held = table.board.position.held;
  if (held.IsEmpty()) return;
  DiceHolder& dice = *table.HolderInTurn().dice;
  dice.EnableDice(true);
  dice.ShowFace(held[held.count - 1]);
  dice.ShowAccumulation(held);
  table.UpdateTurnIndicator();
}

// As the set-up of the match says, with everybody who has joined.
Board BoardOf(const MatchState& match, int seats, int self) {
  const PlayerTap& tap = match.playerTap;
  Board board{.SelfId = self};
  Position& position = board.position = Position::Start(seats, tap.SubModeType);
  for (int i = 0; i < seats; ++i) {
    Seat& seat = position.seats[size_t(i)];
    seat.color = ColorOf(i, seats, self);
    if (i >= int(match.playerJoined.size())) {
      seat.status = EPlayerState::NONE;  // still to come
      continue;
    }
    const PlayerJoinedData& data = match.playerJoined[size_t(i)];
    TakeOver(seat, data);
    LayTokens(seat, size_t(SeatPlace(i, seats)));
    position.finished += data.winIndex >= 0;
    Player& player = board.player.emplace_back();
    player.id = i;
    player.data = data;
    Dress(player.data, seat.color, i == self);
    player.uts = tap.UstTimeStamp;
  }
  position.turn = int8_t(std::clamp(tap.TurnNo, 0, std::max(0, int(board.player.size()) - 1)));
  for (int value : tap.DiceData)
    if (value >= 1 && value <= 6) position.held.Add(int8_t(value));
  position.LayBricks(tap.BrickCell);
  if (match.IsOnline()) board.powerupDice = tap.PowerupDice;
  if (match.isLoadSaveGame && match.selectedSaveGameData)
    SavedMatches::RestoreTurn(*match.selectedSaveGameData, board);
  return board;
}

}  // namespace

void SeatPlayers() {
  auto& match = TheMatch();
  auto& joined = match.playerJoined;
  int seats = std::clamp(match.playerTap.NoOfPlayers, 2, kColors);
  joined.resize(std::min(joined.size(), size_t(seats)));
  const PlayerJoinedData* own = OwnSeat(joined);
  int self = own ? int(own - joined.data()) : 0;

  BoardController& table = *BoardController::Instance();
  Board& board = table.board;
  board = BoardOf(match, seats, self);
  table.SetUp(board.OwnSeat().color);
  for (int seat : board.PlayerResultList())
    if (board.HasWon(seat)) table.HolderOf(seat).ShowWinBadge(board.position.seats[size_t(seat)].place);
  ShowHeldDice(table);
  if (match.IsOnline()) {
    UndoHolder::Instance()->InitValues();
    PowerUpHolder::Instance()->UpdateOnSync(match.playerTap.PowerupCount);
  }
  auto ludo = LudoController::Instance();
  ludo->BindSeats();
  EventManager::Instance()->ExecuteEvent(EGameUI::UpdatePollAmount);
  // At a table on the server where the player doesn't sit there is nothing to play.
  if (!own && match.IsOnline()) ludo->GoToMainMenu();
}
