/*
 * Runs a scripted practice game from a fixed table of lessons. Begin lays out the board and starts
 * Play, which for each lesson arms what may be tapped, waits for the shared tap flag and then
 * plays the roll or the move. The lesson pointer is shared too: the demonstration run stops when
 * it moves on, and a skip reads it to report the right step. Steps go out through onStep, the
 * result through onEnd.
 */
#include "tutorial/LUDOFtue.h"

#include "app/PlayerPictures.h"
#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "lobby/LobbieConfigManager.h"
#include "match/board/BoardCells.h"
#include "match/board/BoardHand.h"

COMPONENT(LUDOFtue);

// One thing to tap, with what comes of it.
struct Lesson {
  enum { Roll, Move, Read } act;
  int value;          // the roll, or where on its path the token goes
  const char* words;  // that are said before
  std::optional<FTUE_PARAMETERS> done;
  FTUE_PARAMETERS skipped;
};

namespace {

using enum FTUE_PARAMETERS;

// Places on the way of the token that does it all.
constexpr int kCaptureAt = 5, kSafeAt = 8, kLastStretch = Track::kHome - 5;
// Rolls and moves have to agree, since nothing computes one from the other. The 6 pays for leaving
// the base to cell 0, the 5 for going from 0 to 5, the 3 for going from 5 to 8. The move targets
// also decide what happens on arrival, so changing a cell here means changing the constants that
// Move compares with.
constexpr Lesson kLessons[] = {
    {Lesson::Read, 0, "first.way", {}, ftue_first_dice_roll_skip},
    {Lesson::Roll, 6, "first.roll", ftue_first_dice_roll, ftue_first_dice_roll_skip},
    {Lesson::Roll, 5, "first.again", ftue_first_reroll, ftue_first_reroll_skip},
    {Lesson::Move, 0, "first.out", ftue_first_tokenout, ftue_first_tokenout_skip},
    {Lesson::Move, kCaptureAt, "first.capture", ftue_kill_opponent, ftue_kill_opponent_skip},
    {Lesson::Roll, 3, "first.captured", {}, ftue_safe_skip},
    {Lesson::Move, kSafeAt, "first.to-safety", ftue_safe, ftue_safe_skip},
    {Lesson::Read, 0, "first.safe", {}, ftue_tokenhome_win_skip},
    {Lesson::Move, Track::kHome, "first.home", ftue_tokenhome_win, ftue_tokenhome_win_skip},
};
constexpr int kYou = 0, kRobot = 1;
constexpr EColor kColors[] = {EColor::RED, EColor::YELLOW};
constexpr int kTurns = 1;  // red's base lies at the lower left
constexpr double kStep = 0.18;
constexpr float kHop = 34;

}  // namespace

void LUDOFtue::OnCreate() {
  skipBtn->onClick += Handler(this, &LUDOFtue::Skip);
  // One flag serves this button, the dice and the tokens alike. Play need not know which was
  // tapped, because Point lets only the lesson's own kind be touched.
  btnNext->onClick += {this, [this] { isTapped = true; }};
  diceBtn->onClick += {this, [this] { isTapped = true; }};
}

void LUDOFtue::OnDisable() {
  effects->Clear();
}

void LUDOFtue::OnFrame() {
  constexpr float kAround = 14;
  // Asked anew in each frame, so Play only has to switch the dice's touch on or off and the light
  // follows.
  if (diceBtn->IsTouchable())  // for a move the board is to be seen
    light->Light(Of<Painter>().Reach(diceBtn->Object()).Inset(-kAround), Spotlight::kSoft);
  else
    light->GoOut();
}

void LUDOFtue::Begin() {
  SetUpBoard();
  Play();
}

Vec2 LUDOFtue::PlaceOf(int seat, int token, int index) const {
  return BoardCells::PlaceOf(kColors[seat], token, index, kTurns);
}

TokenHolder& LUDOFtue::MakeToken(int seat, int token, int index) {
  auto made = Of<Templates>().Copy<TokenHolder>("Token", *tokenParent);
  made->Object().SetName((seat == kYou ? "own-" : "other-") + std::to_string(token));
  made->SetUp({int8_t(seat), int8_t(token)}, kColors[seat], 0);
  made->index = index;
  made->Object().SetLocalPosition(PlaceOf(seat, token, index));
  // The tap also chooses the token. From then on it is the one that makes every move of the
  // lessons.
  made->onTap += {this, [this, made = Ref(made)](TokenRef) {
                    moving = made;
                    isTapped = true;
                  }};
  if (seat == kYou) own.push_back(made);
  return *made;
}

void LUDOFtue::SetUpBoard() {
  BoardCells::Build(*path, 0, kTurns);
  // The board can be begun again, so the tokens of an earlier round must go before new ones are
  // made under the same parent.
  for (auto& old : tokenParent->Children()) old->DestroyNow();
  own.clear();
  moving = nullptr;
  rolled = {};
  extraBricks = 0;
  diceBtn->ShowAccumulation(rolled);
  // The robot, who sits opposite, has its first one where the player's will come by.
  captured = &MakeToken(kRobot, 0, Track::kLap / 2 + kCaptureAt);
  for (int i = 1; i < Track::kTokens; ++i) MakeToken(kRobot, i, Track::kBase);
  for (int i = 0; i < Track::kTokens; ++i) MakeToken(kYou, i, Track::kBase);
  SetPlayerProfilePic(*picture);
  bricksText->Set("0");
  // With no lobbies the value stays as it was, 0 at first. Captures are still counted, only the
  // number shown lacks its factor.
  auto lobbies = LobbieConfigManager::CurrentLobbies().PUBLIC.QUICK;
  if (lobbies && !lobbies->empty()) killBrickValue = lobbies->front().rewards.twoPlayers.bricks_per_kill;
}

Routine LUDOFtue::Play() {
  for (const Lesson& next : kLessons) {
    lesson = &next;
    // The lesson is already set here, so a skip during this run counts for the move home.
    if (next.value == Track::kHome) co_await RunRound();
    // Cleared after the run and before Point, so that a tap from an earlier lesson can't answer
    // this one.
    isTapped = false;
    Point(next);
    // Not awaited: the token runs while Play waits for the tap.
    if (lesson == kLessons) ShowTheWay();
    co_await Until([this] { return isTapped; });
    // Moved on before the roll or move is played. This ends the demonstration, and a skip during
    // the animation reports the following lesson; after the last one there is none left to report.
    lesson = &next + 1;
    hand->Hide();
    btnNext->Object().Hide();
    diceBtn->EnableTouch(false);
    for (auto& token : own) token->ToggleTouch(false);
    if (next.act == Lesson::Roll) {
      PlaySound(EGameSfx::DICE_ROLL);
      co_await diceBtn->Roll(next.value);
      rolled.Add(int8_t(next.value));
    }
    // Played in the order in which they fell.
    if (next.act == Lesson::Move && !rolled.IsEmpty()) rolled.RemoveAt(0);
    diceBtn->ShowAccumulation(rolled);
    if (next.act == Lesson::Move) co_await Move(next.value);
    if (next.done) onStep(*next.done);
  }
  co_await Seconds(1.2);
  onEnd(extraBricks, true);
}

// For as long as it is told, a token runs where all of them are to go.
Routine LUDOFtue::ShowTheWay() {
  constexpr double kRuns = 0.06, kRests = 0.9, kFlies = 0.5;
  TokenHolder& shown = *own.front();
  while (true) {
    co_await Seconds(kRests);
    // A tap in mid-run breaks off the loop below, but the token still flies back to its base and
    // settles before the routine ends here. Its index isn't written meanwhile, so a later move
    // starts from the base.
    if (lesson != kLessons) co_return;
    for (int index = 0; index <= Track::kHome && lesson == kLessons; ++index) {
      shown.HopTo(PlaceOf(kYou, shown.token.token, index), kHop / 4, kRuns);
      co_await Seconds(kRuns);
    }
    shown.Land();
    if (lesson == kLessons) co_await Seconds(kRests);
    shown.HopTo(PlaceOf(kYou, shown.token.token, Track::kBase), 4 * kHop, kFlies);
    co_await Seconds(kFlies);
    shown.Settle();
  }
}

// The hand points at what is to be tapped next, and the lion says why.
void LUDOFtue::Point(const Lesson& next) {
  speech->Say(next.words);
  constexpr Color kReached = Color::Hex(0xFFD84A), kAhead{1, 1, 1, 0.35f};
  // Whole-number division spreads the nine lessons over the dots. With five dots, the lesson at
  // index 4 gives 4 * 5 / 9 = 2, so the first three are lit; the last gives 4 and lights all five.
  int reached = int(&next - kLessons) * int(dots.size()) / int(std::size(kLessons));
  for (int i = 0; i < int(dots.size()); ++i) dots[size_t(i)]->SetTint(i <= reached ? kReached : kAhead);
  bool isRoll = next.act == Lesson::Roll, isRead = next.act == Lesson::Read;
  btnNext->Object().SetShown(isRead);
  diceBtn->EnableDice(true);
  diceBtn->EnableTouch(isRoll);
  // Before the first move any own token will do, and the hand suggests the last one. Afterwards
  // only the chosen one answers.
  for (auto& token : own) token->ToggleTouch(next.act == Lesson::Move && (!moving || token == moving));
  hand->SetShown(!isRead);
  if (isRead) return;
  PointAt(*hand, isRoll ? diceBtn->Object() : (moving ? moving : own.back())->Object(), isRoll);
}

Routine LUDOFtue::Move(int to) {
  moving->isMoving = true;
  // One hop for each cell: from 0 to 5 that is five hops of 0.18 seconds. The index itself is
  // written once, after the last hop.
  for (int index = moving->index + 1; index <= to; ++index) {
    moving->HopTo(PlaceOf(kYou, moving->token.token, index), kHop, kStep);
    co_await Seconds(kStep);
    PlaySound(to == 0 ? EGameSfx::TOKEN_SPAWN : EGameSfx::TOKEN_MOVE);
  }
  moving->index = to;
  moving->Land();
  moving->isMoving = false;
  if (to == kCaptureAt) co_await Capture();
  if (to == kSafeAt) PlaySound(EGameSfx::TOKEN_SAFE);
  if (to != Track::kHome) co_return;
  effects->Show_TokenReachedHomeVFX(PlaceOf(kYou, 0, to), true);
  PlaySound(EGameSfx::LAST_TOKEN_MOVE_TO_HOME);
  Earn();
}

Routine LUDOFtue::Capture() {
  effects->Show_KillVFX(PlaceOf(kYou, 0, kCaptureAt));
  // The token is flattened only once the swing has had its time.
  co_await Seconds(GameBoardVFXController::kSwing);
  PlaySound(EGameSfx::KILL_TOKEN);
  captured->Flatten();
  co_await Seconds(0.5);
  captured->showKillVfx(true);
  captured->HopTo(PlaceOf(kRobot, 0, Track::kBase), 3 * kHop, 0.7);
  co_await Seconds(0.7);
  captured->Settle();
  Earn();
  // Play waits for this too, so the next lesson doesn't start over the reward.
  co_await Seconds(0.8);
}

// Some turns later: three tokens are home, and the last one has run round and stands before it, with a five
// to play.
Routine LUDOFtue::RunRound() {
  constexpr double kRuns = 0.035, kFlies = 0.6;
  speech->Say("practice.later");
  for (auto& token : own) {
    // Needs a chosen token, so a move must come before the one to kHome in the table.
    if (token == moving) continue;
    token->index = Track::kHome;
    token->HopTo(PlaceOf(kYou, token->token.token, Track::kHome), 4 * kHop, kFlies);
    PlaySound(EGameSfx::TOKEN_REACH_HOME);
    // The next token starts after 0.2 seconds while a flight takes 0.6, so the flights overlap.
    co_await Seconds(kFlies / 3);
  }
  moving->isMoving = true;
  while (moving->index < kLastStretch) {
    moving->HopTo(PlaceOf(kYou, moving->token.token, ++moving->index), kHop / 4, kRuns);
    if (moving->index % 3 == 0) PlaySound(EGameSfx::TOKEN_MOVE);
    co_await Seconds(kRuns);
  }
  moving->Land();
  moving->isMoving = false;
  // Shows the 5 cells that are left without adding them to the rolls. The list is therefore empty
  // at the last move, and Play checks for that before it removes one.
  diceBtn->ShowFace(Track::kHome - kLastStretch);
}

void LUDOFtue::Earn() {
  // Counts occasions, not bricks, and onEnd passes on that count. With 10 bricks for each, the
  // second occasion shows 20.
  ++extraBricks;
  effects->FlyReward("icons/brick", moving->Object().LocalPosition(), *bricks,
                     [this] { bricksText->Set(std::to_string(extraBricks * killBrickValue)); });
}

void LUDOFtue::Skip() {
  if (lesson != std::end(kLessons)) onStep(lesson->skipped);
  onEnd(extraBricks, false);
}
