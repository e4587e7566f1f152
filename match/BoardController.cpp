#include "match/BoardController.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "app/ItemArt.h"
#include "app/MatchPace.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "match/board/BoardCells.h"
#include "match/board/BoardSound.h"
#include "match/board/TokenStack.h"
#include "match/setup/LocalLook.h"
#include "net/PlayerProfile.h"

COMPONENT(BoardController);

using namespace Track;

namespace {

constexpr float kCell = BoardCells::kCell;
constexpr int kCorners = 4;

}  // namespace

void BoardController::OnInstance() {
  // The panels on the right look to the board too.
  players[2]->LookLeft();
  players[3]->LookLeft();
  for (auto& panel : players) panel->Object().Hide();
  BuildCells();
}

Vec2 BoardController::OnScreen(std::pair<float, float> place) const {
  return BoardCells::OnScreen(place, turns);
}

Vec2 BoardController::PlaceOf(TokenRef token, int index) const {
  EColor color = board.position.seats[size_t(token.seat)].color;
  return OnScreen(index == kBase ? BaseOf(color, token.token) : Track::PlaceOf(CellOf(color, index)));
}

void BoardController::SetUp(EColor nearest) {
  StopRoutines();  // what walks belongs to the board as it was
  picker->Close();
  turns = (int(nearest) + 1) % kCorners;
  for (auto& panel : players) panel->Object().Hide();
  playerHolder.clear();
  for (auto& player : board.player) {
    EColor color = board.SeatOf(player).color;
    playerHolder.push_back(players[size_t(SideOf(color))]);
    playerHolder.back()->LoadImage(player, color);
    int diceId = player.Equipped().diceId;
    playerHolder.back()->dice->SetDiceImages(diceId);
    if (board.IsSelf(player.id)) picker->SetCurrentDice(diceId);
    if (!TheMatch().IsOnline()) continue;
    // The own bet is seen to go before the server takes it.
    playerHolder.back()->ShowCoins(board.IsSelf(player.id) ? ThePlayer().coins : player.data.coins);
  }
  if (!TheMatch().isNewGame) AllowGifts();
  for (int i = int(board.player.size()); i < board.position.seatCount; ++i) {
    EColor color = board.position.seats[size_t(i)].color;
    players[size_t(SideOf(color))]->ShowSearching(color);
  }
  BuildCells();
  BuildTokens();
  UpdateBricks();
  UpdatePathLocks();
}

void BoardController::AllowGifts() {
  if (!TheMatch().IsOnline() || board.OwnSeat().status != EPlayerState::PLAYING) return;
  for (auto& player : board.player) HolderOf(player.id).AllowGifts(!board.IsSelf(player.id));
}

Image& BoardController::Put(const std::string& name, const std::string& art, std::pair<float, float> place,
                            float size) {
  return BoardCells::Put(*path, name, art, place, size, turns);
}

void BoardController::BuildCells() {
  int theme = LookOfMatch().themeId;
  boardFrame->Child(0)->Get<Image>()->SetArt(ThemeArt("board/frame", theme));
  BoardCells::Build(*path, theme, turns);
}

void BoardController::BuildTokens() {
  for (auto& old : tokenParent->Children()) old->DestroyNow();
  tokens.clear();
  for (auto& player : board.player) {
    Seat& seat = board.SeatOf(player);
    auto& own = tokens.emplace_back();
    for (int i = 0; i < kTokens; ++i) {
      auto token = Of<Templates>().Copy<TokenHolder>("Token", *tokenParent);
      token->Object().SetName(fmt::format("token-{}-{}", ArtNameOf(seat.color), i));
      token->SetUp({int8_t(player.id), int8_t(i)}, seat.color, player.Equipped().tokensId);
      token->onTap += {this, [this](TokenRef tapped) { onTokenTap(tapped); }};
      own.push_back(token);
    }
  }
  ShowPosition();
}

void BoardController::ShowPosition() {
  effects->Clear();
  for (auto& own : tokens)
    for (auto& token : own) {
      Of<Tweens>().Kill(token->Object());
      auto& seat = board.position.seats[size_t(token->token.seat)];
      token->Settle();
      token->index = seat.tokens[size_t(token->token.token)];
      token->Object().SetShown(seat.status != EPlayerState::LEFT);
      token->Object().SetLocalPosition(PlaceOf(token->token, token->index));
    }
  UpdateTokenStacks();
}

std::vector<TokenStack::Slot> BoardController::SlotsOf(const std::vector<TokenHolder*>& here) const {
  const TokenHolder& first = *here.front();
  int count = int(here.size());
  std::vector<TokenStack::Slot> slots;
  if (first.index == kHome) {
    for (int i = 0; i < count; ++i) slots.push_back(TokenStack::AtHome(i, count, SideOf(first.color)));
    return slots;
  }
  std::vector<EColor> colors;
  for (auto token : here) colors.push_back(token->color);
  slots = TokenStack::OnCell(colors, board.position.InTurn().color);
  for (auto& slot : slots) slot.place = slot.place + PlaceOf(first.token, first.index);
  return slots;
}

void BoardController::UpdateTokenStacks() {
  std::map<int, std::vector<TokenHolder*>> cells;
  std::vector<TokenHolder*> all;
  for (auto& own : tokens)
    for (auto& token : own) {
      if (!token->Object().IsShown()) continue;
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
      here[i]->StandAt(slots[i].place, slots[i].scale);
      heights[here[i]] = slots[i].place.y;
    }
  }
  // What stands lower on the screen is nearer.
  for (auto token : all)
    if (!heights.contains(token)) heights[token] = PlaceOf(token->token, token->index).y;
  std::ranges::stable_sort(all, std::ranges::greater(), [&](TokenHolder* t) { return heights[t]; });
  for (auto token : all) token->Object().SetLast();
}

Routine BoardController::Walk(TokenRef ref, std::vector<int> way) {
  constexpr float kLeap = 40, kFromBase = 90;
  TokenHolder& token = Holder(ref);
  double perCell = Of<MatchPace>().GamePlayTimerValues.tokenMoveOnBoardTimeperCell;
  // It may still be on its way back from where it was killed.
  if (token.isMoving) co_await Until([&] { return !token.isMoving; });
  bool isSpawned = token.index == kBase;
  if (isSpawned) perCell *= 3;
  token.isMoving = true;
  token.Object().SetLast();
  ScaleTo(token.Object(), isSpawned ? TokenStack::kOnPath : 1, perCell);
  int step = 0;
  for (int index : way) {
    token.index = index;
    if (isSpawned)
      BoardSound(EGameSfx::TOKEN_SPAWN);
    else
      StepSound(step++);
    token.HopTo(PlaceOf(ref, index), isSpawned ? kFromBase : kLeap, perCell);
    co_await Seconds(perCell);
    PressCell(CellOf(token.color, index));
  }
  token.isMoving = false;
  token.Land();
  UpdateTokenStacks();
}

void BoardController::PressCell(int cell) {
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

bool BoardController::IsStill() const {
  for (auto& own : tokens)
    for (auto& token : own)
      if (token->isMoving) return false;
  return true;
}

Routine BoardController::WalkBack(std::vector<TokenRef> killed, bool wereStruck) {
  double perCell = Of<MatchPace>().GamePlayTimerValues.tokenDieReturnTimeperCell;
  for (TokenRef ref : killed) Holder(ref).isMoving = true;
  for (TokenRef ref : killed) {
    TokenHolder& token = Holder(ref);
    if (!wereStruck) effects->ShowPuff(token.Object().LocalPosition());
    token.Object().SetLast();
    token.showKillVfx(true);
    ScaleTo(token.Object(), TokenStack::kOnPath, 0.05);
    while (token.index > 0) {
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

Routine BoardController::ShowKill(TokenRef killer) {
  constexpr double kHolds = 0.5;
  TokenHolder& token = Holder(killer);
  effects->Show_KillVFX(PlaceOf(killer, token.index));
  token.Object().SetLast();
  token.Strike(GameBoardVFXController::kSwing);
  co_await Seconds(GameBoardVFXController::kSwing);
  BoardSound(EGameSfx::KILL_TOKEN);
  for (TokenRef killed : board.played.killed) Holder(killed).Flatten();
  PunchPosition(Object(), {20, 12}, 0.4, 5);
  co_await Seconds(kHolds);
}

void BoardController::ShowHome(TokenRef token) {
  auto& all = board.position.seats[size_t(token.seat)].tokens;
  effects->Show_TokenReachedHomeVFX(Holder(token).Object().LocalPosition(),
                                    std::ranges::count(all, kHome) == kTokens);
  Holder(token).Strike(0.6);
}

void BoardController::EnableTouch(const std::vector<int>& movable) {
  // Of those on one cell it is all the same which one goes: the foremost stands for all. In the base each has
  // a place of its own.
  std::map<int, TokenHolder*> foremost;
  for (int number : movable) {
    TokenHolder& token = Holder({int8_t(board.CurrTurn()), int8_t(number)});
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

void BoardController::EnableAllTouch() {
  for (auto& own : tokens)
    for (auto& token : own) token->ToggleTouch(true);
}

void BoardController::DisableTouch() {
  for (auto& own : tokens)
    for (auto& token : own) token->ToggleTouch(false);
}

void BoardController::RemovePlayer(int seat) {
  HolderOf(seat).ShowExit();
  for (auto& token : tokens[size_t(seat)]) token->Object().Hide();
  UpdateTokenStacks();
}

void BoardController::UpdateTurnIndicator() {
  for (size_t i = 0; i < playerHolder.size(); ++i) playerHolder[i]->ShowTurn(int(i) == board.CurrTurn());
  yard->Object().Show();
  yard->Object().SetLocalPosition(OnScreen(BoardCells::MiddleOfYard(board.position.InTurn().color)));
  if (!yardGlow.IsDone()) return;
  yardGlow = Tween(*yard, 0.6, [this] { return [this](float part) { yard->SetOpacity(1 - 0.6f * part); }; })
                 .With(Ease::InOutSine)
                 .Repeat(-1, true);
}

void BoardController::UpdatePathLocks() {
  for (auto& player : board.player) {
    int cell = CellOf(board.SeatOf(player).color, kColumn);
    std::string name = "lock" + std::to_string(cell);
    SceneObject* lock = path->Find(name);
    bool locked = board.position.IsHomeLocked(player.id);
    if (locked && !lock) Put(name, "board/lock", Track::PlaceOf(cell), kCell);
    if (!locked && lock) effects->Show_BarricadeVFX(*lock->Get<Image>());
  }
}

void BoardController::UpdateBricks() {
  for (int cell = 0; cell < kLap; ++cell) {
    std::string name = "brick" + std::to_string(cell);
    SceneObject* brick = path->Find(name);
    bool lies = board.position.bricks >> cell & 1;
    if (lies && !brick) Put(name, "board/brick", Track::PlaceOf(cell), kCell);
    if (!lies && brick) brick->Destroy();
  }
}

void BoardController::Appear() {
  constexpr double kComes = 0.45;
  constexpr float kAside = 560;
  boardFrame->SetScale(0.8f);
  ScaleTo(*boardFrame, 1, kComes).With(Ease::OutBack);
  for (size_t corner = 0; corner < players.size(); ++corner) {
    SceneObject& panel = players[corner]->Object();
    Vec2 place = panel.Position();
    panel.SetPosition(place + Vec2{corner < 2 ? -kAside : kAside, 0});
    MoveTo(panel, place, kComes).With(Ease::OutCubic).After(0.1);
  }
  for (auto& mark : path->Children()) {
    if (!mark->Name().ends_with("-safe")) continue;
    mark->SetScale(0);
    ScaleTo(*mark, 1, 0.4).With(Ease::OutBack, 3).After(kComes + mark->LocalPosition().Length() / 1200);
  }
}
