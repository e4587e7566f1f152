/*
 * Keeps a picture for each token of the model's seats and moves it over the board. Build() makes
 * them and ShowPosition() copies the model's indices into them; after that Walk() and WalkBack()
 * change a token's own index step by step, without touching the model. The flag isMoving ties
 * these together: UpdateTokenStacks() leaves a moving token where it is, Walk() waits for the flag
 * to clear, and IsStill() reports on it. Build() must come before anything that calls Holder().
 */
#include "match/board/BoardTokens.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "app/ItemArt.h"
#include "app/MatchPace.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/board/BoardCells.h"
#include "match/board/BoardSound.h"

COMPONENT(BoardTokens);

using namespace Track;

namespace {
const Seat& SeatOf(TokenRef token) {
  return TheBoard().position.seats[size_t(token.seat)];
}
}  // namespace

Vec2 BoardTokens::PlaceOf(TokenRef token, int index) const {
  return BoardCells::PlaceOf(SeatOf(token).color, token.token, index, turns);
}

// Holder() takes the seat's id as the index into the list built here, so the players have to come
// in order of their ids, from 0.
void BoardTokens::Build(int quarters) {
  StopRoutines();  // what walks belongs to the board as it was
  turns = quarters;
  for (auto& old : Object().Children()) old->DestroyNow();
  tokens.clear();
  Board& board = TheBoard();
  for (auto& player : board.player) {
    Seat& seat = board.SeatOf(player);
    auto& own = tokens.emplace_back();
    for (int i = 0; i < kTokens; ++i) {
      auto token = Of<Templates>().Copy<TokenHolder>("Token", Object());
      token->Object().SetName(fmt::format("token-{}-{}", ArtNameOf(seat.color), i));
      token->SetUp({int8_t(player.id), int8_t(i)}, seat.color, player.Equipped().tokensId);
      token->onTap += {this, [this](TokenRef tapped) { onTap(tapped); }};
      own.push_back(token);
    }
  }
  ShowPosition();
}

void BoardTokens::ShowPosition() {
  effects->Clear();
  for (auto& own : tokens)
    for (auto& token : own) {
      // A tween still running would pull the token away from the place it gets below.
      Of<Tweens>().Kill(token->Object());
      token->Settle();
      token->index = SeatOf(token->token).tokens[size_t(token->token.token)];
      token->Object().SetLocalPosition(PlaceOf(token->token, token->index));
    }
  UpdateTokenStacks();
}

// Needs at least one token, and all of them on the same cell. Slots at home already count from the
// board's middle; those from OnCell() count from their cell, whose place is added.
std::vector<TokenStack::Slot> BoardTokens::SlotsOf(const std::vector<TokenHolder*>& here) const {
  const TokenHolder& first = *here.front();
  int count = int(here.size());
  std::vector<TokenStack::Slot> slots;
  if (first.index == kHome) {
    for (int i = 0; i < count; ++i)
      slots.push_back(TokenStack::AtHome(i, count, BoardCells::SideOf(first.color, turns)));
    return slots;
  }
  std::vector<EColor> colors;
  for (auto token : here) colors.push_back(token->color);
  slots = TokenStack::OnCell(colors, TheBoard().position.InTurn().color);
  for (auto& slot : slots) slot.place = slot.place + PlaceOf(first.token, first.index);
  return slots;
}

// Works in three steps: collect the standing tokens by cell, give those on a cell their slots,
// then set the drawing order. They are grouped by CellOf() and not by index, since two colours on
// one cell have different indices there.
void BoardTokens::UpdateTokenStacks() {
  std::map<int, std::vector<TokenHolder*>> cells;
  std::vector<TokenHolder*> all;
  for (auto& own : tokens)
    for (auto& token : own) {
      bool isHere = SeatOf(token->token).status != EPlayerState::LEFT;
      token->Object().SetShown(isHere);
      if (!isHere) continue;
      all.push_back(token.get());
      if (token->isMoving) continue;
      if (token->index == kBase)
        token->StandAt(PlaceOf(token->token, kBase), TokenStack::kInBase);
      else
        cells[CellOf(token->color, token->index)].push_back(token.get());
    }
  std::map<TokenHolder*, float> heights;
  for (auto& [cell, here] : cells) {
    auto slots = SlotsOf(here);
    for (size_t i = 0; i < here.size(); ++i) {
      // One that can be chosen has stepped forward, and stays there when somebody leaves.
      float least = here[i]->IsTouchable() ? TokenStack::kStacked : 0;
      here[i]->StandAt(slots[i].place, std::max(slots[i].scale, least));
      heights[here[i]] = slots[i].place.y;
    }
  }
  // What stands lower on the screen is nearer.
  for (auto token : all)
    if (!heights.contains(token)) heights[token] = PlaceOf(token->token, token->index).y;
  // The greater come first and SetLast() brings each in turn to the front: tokens that can't be
  // touched go first, and within both groups the lowest on the screen ends up foremost.
  std::ranges::stable_sort(all, std::ranges::greater(),
                           [&](TokenHolder* t) { return std::pair(!t->IsTouchable(), heights[t]); });
  for (auto token : all) token->Object().SetLast();
}

Routine BoardTokens::Walk(TokenRef ref, std::vector<int> way) {
  constexpr float kLeap = 40, kFromBase = 90;
  TokenHolder& token = Holder(ref);
  double perCell = Of<MatchPace>().GamePlayTimerValues.tokenMoveOnBoardTimeperCell;
  // It may still be on its way back from where it was killed.
  if (token.isMoving) co_await Until([&] { return !token.isMoving; });
  bool isSpawned = token.index == kBase;
  // Out of the base a leap takes three times as long as a usual step, and goes higher.
  if (isSpawned) perCell *= 3;
  token.isMoving = true;
  token.Object().SetLast();
  ScaleTo(token.Object(), isSpawned ? TokenStack::kOnPath : 1, perCell);
  int step = 0;
  for (int index : way) {
    // The index runs ahead of the picture: it names the cell the token is hopping to.
    token.index = index;
    if (isSpawned)
      BoardSound(EGameSfx::TOKEN_SPAWN);
    else
      StepSound(step++);
    token.HopTo(PlaceOf(ref, index), isSpawned ? kFromBase : kLeap, perCell);
    co_await Seconds(perCell);
    PressCell(CellOf(token.color, index));
  }
  // Cleared before UpdateTokenStacks(), which would otherwise pass this token over.
  token.isMoving = false;
  token.Land();
  UpdateTokenStacks();
}

// The home cells have no picture of their own, so nothing is pressed when a token arrives there.
void BoardTokens::PressCell(int cell) {
  constexpr double kSprings = 0.3;
  std::string name = "cell" + std::to_string(cell);
  if (SceneObject* under = path->Find(name)) {
    under->SetScale(0.84f);
    ScaleTo(*under, 1, kSprings).With(Ease::OutBack, 3);
  }
  if (SceneObject* star = path->Find(name + "-safe")) {
    star->SetScale(1.3f);
    ScaleTo(*star, 1, kSprings).With(Ease::OutBack, 3);
  }
}

bool BoardTokens::IsStill() const {
  for (auto& own : tokens)
    for (auto& token : own)
      if (token->isMoving) return false;
  return true;
}

Routine BoardTokens::WalkBack(std::vector<TokenRef> killed, bool wereStruck) {
  double perCell = Of<MatchPace>().GamePlayTimerValues.tokenDieReturnTimeperCell;
  // All are marked at once, though they go one by one: those still waiting keep their places if
  // the stacks are updated meanwhile, and IsStill() stays false until the last is back.
  for (TokenRef ref : killed) Holder(ref).isMoving = true;
  for (TokenRef ref : killed) {
    TokenHolder& token = Holder(ref);
    if (!wereStruck) effects->ShowPuff(token.Object().LocalPosition());
    token.Object().SetLast();
    token.showKillVfx(true);
    ScaleTo(token.Object(), TokenStack::kOnPath, 0.05);
    while (token.index > 0) {
      // One index back at a time, except that kLapEnd is followed by kColumn - 1. A token at index
      // 3 passes 2, 1 and 0 before the hop into its base.
      token.index = token.index == kLapEnd ? kColumn - 1 : token.index - 1;
      MoveLocalTo(token.Object(), PlaceOf(ref, token.index), perCell).With(Ease::Linear);
      co_await Seconds(perCell);
    }
    token.index = kBase;
    token.showKillVfx(false);
    ScaleTo(token.Object(), TokenStack::kInBase, 5 * perCell);
    token.HopTo(PlaceOf(ref, kBase), 90, 5 * perCell);
    co_await Seconds(5 * perCell);
    token.Land();
    token.isMoving = false;
  }
  BoardSound(EGameSfx::TOKEN_MOVE_TO_BASE_AFTER_KILL);
  UpdateTokenStacks();
}

void BoardTokens::EnableTouch(const std::vector<int>& movable) {
  // Of those on one cell it is all the same which one goes: the foremost stands for all. In the base each has
  // a place of its own.
  std::map<int, TokenHolder*> foremost;
  for (int number : movable) {
    TokenHolder& token = Holder({int8_t(TheBoard().CurrTurn()), int8_t(number)});
    // On the path the index is the key, so two tokens at index 12 share an entry. In the base,
    // tokens 0 and 3 get the keys -1 and -4, so neither replaces the other.
    auto& best = foremost[token.index == kBase ? -1 - number : token.index];
    if (!best || token.Object().LocalPosition().y < best->Object().LocalPosition().y) best = &token;
  }
  std::vector<TokenHolder*> all;
  for (auto& [place, token] : foremost) all.push_back(token);
  // Before the others, so that each can be touched; those lower on the screen are still the nearer ones.
  std::ranges::stable_sort(all, std::ranges::greater(),
                           [](TokenHolder* t) { return t->Object().LocalPosition().y; });
  for (auto token : all) {
    token->Object().SetLast();
    token->ToggleTouch(true);
    // Out of a crowd it steps forward, large enough for a finger.
    if (token->size < TokenStack::kStacked)
      ScaleTo(token->Object(), TokenStack::kStacked, 0.2).With(Ease::OutBack);
  }
}

// Here all tokens of a stack are switched on, with no foremost one chosen for them.
void BoardTokens::EnableAllTouch() {
  for (auto& own : tokens)
    for (auto& token : own) token->ToggleTouch(true);
}

void BoardTokens::DisableTouch() {
  for (auto& own : tokens)
    for (auto& token : own) token->ToggleTouch(false);
}
