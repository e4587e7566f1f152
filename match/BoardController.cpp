#include "match/BoardController.h"

#include <algorithm>
#include <map>

#include "app/AppManager.h"
#include "app/SoundManager.h"
#include "engine/core/Stage.h"
#include "engine/motion/Particles.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/board/SeatArt.h"

COMPONENT(BoardController);

using namespace Track;

namespace {

constexpr float kCell = 66, kMiddle = 7;
constexpr int kCorners = 4;
constexpr double kKill = 1.5;

void Sound(EGameSfx effect, EAudioSource source = EAudioSource::AUDIO_SOURCE_SFX) {
  SoundManager::Instance()->PlaySfxOneShot(source, effect);
}

// How tokens share a cell: from its middle, the first ones further back.
struct Share {
  float scale;
  std::vector<Vec2> places;
};
Share ShareOf(int count) {
  if (count == 1) return {1, {{0, 0}}};
  if (count == 2) return {0.8f, {{-13, 0}, {13, 0}}};
  if (count == 3) return {0.7f, {{-16, 6}, {16, 6}, {0, -10}}};
  Share share{count == 4 ? 0.66f : 0.52f, {}};
  int columns = (count + 1) / 2;
  for (int i = 0; i < count; ++i) {
    int row = i / columns, inRow = row ? count - columns : columns;
    share.places.push_back(
        {(float(i % columns) - float(inRow - 1) / 2) * 44 / float(columns - (columns > 2 ? 1 : 0)),
         row ? -12.f : 11.f});
  }
  return share;
}

// Three and more at home stand around the middle of their triangle.
Share HomeShareOf(int count) {
  constexpr float scales[] = {0.7f, 0.6f, 0.5f, 0.5f};
  Share share{scales[std::min(count, 4) - 1], {}};
  for (int i = 0; i < count; ++i)
    share.places.push_back({(float(i) - float(count - 1) / 2) * (count > 2 ? 26.f : 34.f), 0});
  return share;
}

}  // namespace

void BoardController::OnInstance() {
  // The panels on the right look to the board too.
  players[2]->LookLeft();
  players[3]->LookLeft();
  for (auto& panel : players) panel->Object().Hide();
  BuildCells();
}

Vec2 BoardController::OnScreen(std::pair<float, float> place) const {
  auto [x, y] = place;
  for (int i = 0; i < turns; ++i) std::tie(x, y) = std::make_pair(y, 2 * kMiddle - x);
  return {(x - kMiddle) * kCell, (kMiddle - y) * kCell};
}

Vec2 BoardController::PlaceOf(TokenRef token, int index) const {
  EColor color = board.position.seats[size_t(token.seat)].color;
  return OnScreen(index == kBase ? BaseOf(color, token.token) : Track::PlaceOf(CellOf(color, index)));
}

void BoardController::SetUp(EColor nearest) {
  StopRoutines();  // what walks belongs to the board as it was
  turns = (int(nearest) + 1) % kCorners;
  for (auto& panel : players) panel->Object().Hide();
  playerHolder.clear();
  for (auto& player : board.player) {
    EColor color = board.SeatOf(player).color;
    int corner = (int(color) - int(nearest) + kCorners) % kCorners;
    playerHolder.push_back(players[size_t(corner)]);
    playerHolder.back()->LoadImage(player, color, LudoController::Instance()->PictureOf(player));
  }
  BuildCells();
  BuildTokens();
  UpdateBricks();
  UpdatePathLocks();
}

Image& BoardController::Put(const std::string& name, const std::string& art, std::pair<float, float> place,
                            float size) {
  Image& image = SceneObject::Make(*path, name)->Add<Image>();
  image.SetArt(art);
  image.Object().SetSize({size, size});
  image.Object().SetLocalPosition(OnScreen(place));
  return image;
}

void BoardController::BuildCells() {
  for (auto& old : path->Children()) old->DestroyNow();
  for (EColor color : {EColor::RED, EColor::GREEN, EColor::YELLOW, EColor::BLUE}) {
    constexpr float corners[][2] = {{2.5f, 2.5f}, {11.5f, 2.5f}, {11.5f, 11.5f}, {2.5f, 11.5f}};
    Put("base-" + ArtNameOf(color), "board/base-" + ArtNameOf(color),
        {corners[int(color)][0], corners[int(color)][1]}, 6 * kCell);
  }
  for (int cell = 0; cell < kCells; ++cell) {
    EColor owner = cell < kLap ? EColor(cell / 13) : EColor((cell - kLap) / kOwnCells);
    bool isHome = cell >= kLap && (cell - kLap) % kOwnCells == kOwnCells - 1,
         isStart = cell < kLap && cell % 13 == 0;
    if (isHome) continue;
    std::string name = "cell" + std::to_string(cell);
    bool colored = cell >= kLap || isStart;
    Put(name, colored ? "board/cell-" + ArtNameOf(owner) : "board/cell", Track::PlaceOf(cell), kCell);
    if (cell < kLap && IsSafe(cell))
      Put(name + "-safe", isStart ? "board/safe-start" : "board/safe", Track::PlaceOf(cell), kCell);
  }
  Put("home", "board/home", {kMiddle, kMiddle}, 3 * kCell).Object().SetRotation(float(90 * turns));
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
      token->SetUp({int8_t(player.id), int8_t(i)}, seat.color);
      token->onTap += Handler(this, &BoardController::OnTokenTap);
      own.push_back(token);
    }
  }
  ShowPosition();
}

void BoardController::ShowPosition() {
  for (auto& old : effects->Children()) old->Destroy();
  for (auto& own : tokens)
    for (auto& token : own) {
      Of<Tweens>().Kill(token->Object());
      auto& seat = board.position.seats[size_t(token->token.seat)];
      token->isMoving = false;
      token->index = seat.tokens[size_t(token->token.token)];
      token->showKillVfx(false);
      token->Object().SetShown(seat.status != EPlayerState::LEFT);
      token->Object().SetLocalPosition(PlaceOf(token->token, token->index));
      token->Object().SetScale(1);
    }
  UpdateTokenStacks();
}

void BoardController::UpdateTokenStacks() {
  std::map<int, std::vector<TokenHolder*>> cells;
  std::vector<TokenHolder*> all;
  for (auto& own : tokens)
    for (auto& token : own) {
      all.push_back(token.get());
      if (token->isMoving) continue;
      if (token->index == kBase)
        token->StandAt(PlaceOf(token->token, kBase), 1);
      else
        cells[CellOf(token->color, token->index)].push_back(token.get());
    }
  for (auto& [cell, here] : cells) {
    bool isHome = here.front()->index == kHome;
    Share share = isHome ? HomeShareOf(int(here.size())) : ShareOf(int(here.size()));
    for (size_t i = 0; i < here.size(); ++i)
      here[i]->StandAt(PlaceOf(here[i]->token, here[i]->index) + share.places[i], share.scale);
  }
  // What stands lower on the screen is nearer.
  std::ranges::stable_sort(all, std::ranges::greater(),
                           [&](TokenHolder* t) { return PlaceOf(t->token, t->index).y; });
  for (auto token : all) token->Object().SetLast();
}

Routine BoardController::Walk(TokenRef ref, std::vector<int> way) {
  TokenHolder& token = Holder(ref);
  double perCell = AppManager::Instance()->GamePlayTimerValues.tokenMoveOnBoardTimeperCell;
  if (token.index == kBase) perCell *= 2;
  token.isMoving = true;
  token.Object().SetLast();
  ScaleTo(token.Object(), 1, 0.08);
  for (int index : way) {
    token.index = index;
    Sound(EGameSfx::TOKEN_MOVE);
    token.HopTo(PlaceOf(ref, index), 34, perCell);
    co_await Seconds(perCell);
  }
  token.isMoving = false;
  UpdateTokenStacks();
}

Routine BoardController::WalkBack(std::vector<TokenRef> killed) {
  double perCell = AppManager::Instance()->GamePlayTimerValues.tokenDieReturnTimeperCell;
  for (TokenRef ref : killed) Holder(ref).isMoving = true;
  for (TokenRef ref : killed) {
    TokenHolder& token = Holder(ref);
    token.Object().SetLast();
    token.showKillVfx(true);
    ScaleTo(token.Object(), 1, 0.05);
    while (token.index > 0) {
      token.index = token.index == kLapEnd ? kColumn - 1 : token.index - 1;
      MoveLocalTo(token.Object(), PlaceOf(ref, token.index), perCell).With(Ease::Linear);
      co_await Seconds(perCell);
    }
    token.index = kBase;
    token.showKillVfx(false);
    token.HopTo(PlaceOf(ref, kBase), 60, 4 * perCell);
    co_await Seconds(4 * perCell);
    token.isMoving = false;
  }
  Sound(EGameSfx::TOKEN_MOVE_TO_BASE_AFTER_KILL);
  UpdateTokenStacks();
}

Routine BoardController::ShowKill(TokenRef killer) {
  TokenHolder& token = Holder(killer);
  SceneObject* burst = Of<Templates>().Copy("KillBurst", *effects);
  burst->SetLocalPosition(token.Object().LocalPosition());
  burst->Destroy(kKill);
  Sound(EGameSfx::KILL_TOKEN);
  PunchPosition(Object(), {14, 8}, 0.35, 4);
  PunchScale(token.Object(), 0.5f, 0.5, 2);
  co_await Seconds(kKill / 2);
}

void BoardController::ShowHome(TokenRef token) {
  SceneObject* party = Of<Templates>().Copy("HomeParty", *effects);
  party->SetLocalPosition(PlaceOf(token, kHome));
  party->Destroy(2.5);
}

void BoardController::EnableTouch(const std::vector<int>& movable) {
  for (int token : movable) {
    TokenHolder& holder = Holder({int8_t(board.CurrTurn()), int8_t(token)});
    holder.Object().SetLast();
    holder.ToggleTouch(true);
  }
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
}

void BoardController::UpdatePathLocks() {
  for (auto& player : board.player) {
    int cell = CellOf(board.SeatOf(player).color, kColumn);
    std::string name = "lock" + std::to_string(cell);
    SceneObject* lock = path->Find(name);
    bool locked = board.position.IsHomeLocked(player.id);
    if (locked && !lock) Put(name, "board/lock", Track::PlaceOf(cell), kCell);
    if (locked || !lock) continue;
    lock->SetName("opened");
    ScaleTo(*lock, 0, 0.5).With(Ease::InBack).OnDone([lock = Ref(lock)] { lock->Destroy(); });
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
