/*
 * Brings the match model onto the screen as panels, cells, tokens, bricks and locks, and plays the
 * animations for kills, homecomings and the opening. SetUp has to run before a match is shown: it
 * fixes the quarter turns by which places and panels are found, and fills playerHolder, which the
 * other methods index by seat. UpdateBricks and UpdatePathLocks compare what is drawn with the
 * position and change only the difference, so they can be repeated.
 */
#include "match/BoardController.h"

#include <algorithm>

#include "app/ItemArt.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "match/board/BoardSound.h"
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

void BoardController::SetUp(EColor nearest) {
  StopRoutines();  // what was won on the board as it was flies no more
  picker->Close();
  // Colour 2 gives 3 quarters and colour 3 gives 0. This is set before the panels, cells and
  // tokens below, which all depend on it.
  turns = (int(nearest) + 1) % kCorners;
  for (auto& panel : players) panel->Object().Hide();
  // Holders are added in the order of board.player and read by seat number, so each player's index
  // has to equal its id.
  playerHolder.clear();
  for (auto& player : board.player) {
    EColor color = board.SeatOf(player).color;
    playerHolder.push_back(&PanelOf(color));
    playerHolder.back()->LoadImage(player, color);
    int diceId = player.Equipped().diceId;
    playerHolder.back()->dice->SetDiceImages(diceId);
    if (board.IsSelf(player.id)) picker->SetCurrentDice(diceId);
    if (!TheMatch().IsOnline()) continue;
    // The own bet is seen to go before the server takes it.
    playerHolder.back()->ShowCoins(board.IsSelf(player.id) ? ThePlayer().coins : player.data.coins);
  }
  // Needs the holders filled above, since AllowGifts goes through HolderOf.
  if (!TheMatch().isNewGame) AllowGifts();
  // Seats without a player yet: with four seats and one player, seats 1 to 3 show that somebody is
  // being searched for.
  for (int i = int(board.player.size()); i < board.position.seatCount; ++i) {
    EColor color = board.position.seats[size_t(i)].color;
    PanelOf(color).ShowSearching(color);
  }
  BuildCells();
  tokens->Build(turns);
  // Bricks and locks are put into path like the cells, so they come after BuildCells.
  UpdateBricks();
  UpdatePathLocks();
}

void BoardController::AllowGifts() {
  // Offline, or when the own seat is no longer playing, the panels stay as they are.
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

Routine BoardController::ShowKill(TokenRef killer) {
  constexpr double kHolds = 0.5;
  TokenHolder& token = tokens->Holder(killer);
  effects->Show_KillVFX(tokens->PlaceOf(killer, token.index));
  token.Object().SetLast();
  token.Strike(GameBoardVFXController::kSwing);
  co_await Seconds(GameBoardVFXController::kSwing);
  BoardSound(EGameSfx::KILL_TOKEN);
  // Read only after the wait, so board.played must still hold this move when the swing is over.
  for (TokenRef killed : board.played.killed) tokens->Holder(killed).Flatten();
  PunchPosition(Object(), {20, 12}, 0.4, 5);
  co_await Seconds(kHolds);
}

void BoardController::ShowHome(TokenRef token) {
  auto& all = board.position.seats[size_t(token.seat)].tokens;
  // The second argument becomes true when this token was the last one missing, with all kTokens of
  // the seat at home.
  effects->Show_TokenReachedHomeVFX(tokens->Holder(token).Object().LocalPosition(),
                                    std::ranges::count(all, kHome) == kTokens);
  tokens->Holder(token).Strike(0.6);
}

void BoardController::RemovePlayer(int seat) {
  HolderOf(seat).ShowExit();
  tokens->UpdateTokenStacks();
}

void BoardController::UpdateTurnIndicator() {
  for (size_t i = 0; i < playerHolder.size(); ++i) playerHolder[i]->ShowTurn(int(i) == board.CurrTurn());
  yard->Object().Show();
  yard->Object().SetLocalPosition(OnScreen(BoardCells::MiddleOfYard(board.position.InTurn().color)));
  // The glow repeats without end, so one tween is enough; later calls only move the yard's image
  // to the new seat.
  if (!yardGlow.IsDone()) return;
  // The opacity swings between 1 and 1 - 0.6 = 0.4.
  yardGlow = Tween(*yard, 0.6, [this] { return [this](float part) { yard->SetOpacity(1 - 0.6f * part); }; })
                 .With(Ease::InOutSine)
                 .Repeat(-1, true);
}

void BoardController::UpdatePathLocks() {
  for (auto& player : board.player) {
    int cell = CellOf(board.SeatOf(player).color, kColumn);
    // The name carries the cell, which is how a later call finds the lock again.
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
    // One bit for each cell of the lap: a value of 5, binary 101, puts bricks on cells 0 and 2.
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
    // The resting place is read before the panel is moved aside, as it is the target of the slide.
    // Corners 0 and 1 come from the left, the others from the right.
    Vec2 place = panel.Position();
    panel.SetPosition(place + Vec2{corner < 2 ? -kAside : kAside, 0});
    MoveTo(panel, place, kComes).With(Ease::OutCubic).After(0.1);
  }
  for (auto& mark : path->Children()) {
    if (!mark->Name().ends_with("-safe")) continue;
    mark->SetScale(0);
    // The delay grows with the distance from the middle: a mark 240 away starts at 0.45 + 240 /
    // 1200 = 0.65 seconds.
    ScaleTo(*mark, 1, 0.4).With(Ease::OutBack, 3).After(kComes + mark->LocalPosition().Length() / 1200);
  }
}
