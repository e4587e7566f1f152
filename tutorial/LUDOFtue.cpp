#include "tutorial/LUDOFtue.h"

#include <algorithm>
#include <utility>

#include "account/LoginScreen.h"
#include "account/SocialSignIn.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/Fitting.h"
#include "app/FtueFSM.h"
#include "app/GameConfig.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "lobby/LobbieConfigManager.h"
#include "match/board/BoardCells.h"
#include "match/board/BoardHand.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/FtueController.h"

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
constexpr const char* kHeld = "first bricks";

void Report(FTUE_PARAMETERS what) {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, what);
}
bool IsOnline() {
  return InternetReachability::Instance()->IsOnline();
}
void Greet() {
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
}

}  // namespace

void LUDOFtue::OnInstance() {
  ShowLudoRulesBtn->onClick += {this, [this] { AwareLudoBasics(false); }};
  DontShowLudobtn->onClick += {this, [this] { AwareLudoBasics(true); }};
  signInBtn->onClick += {this, LoginScreen::Open};
  skipBtn->onClick += Handler(this, &LUDOFtue::Skip);
  btnNext->onClick += {this, [this] { isTapped = true; }};
  diceBtn->onClick += {this, [this] { isTapped = true; }};
  collectRewardBtn->onClick += Handler(this, &LUDOFtue::CollectReward);
  btnPractice->onClick += Handler(this, &LUDOFtue::GotoFtueLudo);
  btnLater->onClick += {this, [this] { stage->Hide(); }};
}

bool LUDOFtue::IsAtHome() const {
  auto flow = ScreenFlow::Instance();
  return flow && !flow->IsPopActive() && flow->IsOn(EMenuScreens::MAINMENU);
}

// Only once it is known that the player is new.
bool LUDOFtue::IsDue() const {
  return FtueFSM::IsCurrentState(eFTUEState::TwoPlayerFTUEState) && ThePlayer().IsKnown() && IsOnline() &&
         IsAtHome();
}

// At the very first start the lion welcomes the player before it is known who they are.
bool LUDOFtue::IsExpected() const {
  return OfPlayer<TutorialProgress>().isStoryTold && !ThePlayer().IsKnown() && IsOnline() && IsAtHome();
}

void LUDOFtue::Welcome() {
  constexpr double kPatience = 8;
  OfPlayer<TutorialProgress>().isStoryTold = false;
  welcomesUntil = Of<Stage>().Time() + kPatience;
  Open(*question);
  answers->Hide();
}

// The player has been led elsewhere, to the login perhaps, or is further on at another phone.
bool LUDOFtue::IsOutdated() const {
  bool isFirst = !isReplay && !offer->IsShown();
  return ScreenFlow::Instance()->CurrentActiveScreen() != under ||
         (isFirst && !FtueFSM::IsCurrentState(eFTUEState::TwoPlayerFTUEState));
}

void LUDOFtue::OnFrame() {
  if (!InternetReachability::Instance()) return;
  ComeAndGo();
  if (!ScreenFlow::Instance()->IsPopActive()) {
    // Whoever doesn't want to wait for a connection plays without one: the bricks are kept for later.
    if (std::exchange(waitsForConnection, false) && !IsOnline()) Close();
    // There is no other way now, but for the offer at the end.
    if (stage->IsShown() && Of<Input>().TakeBack() && offer->IsShown()) stage->Hide();
  }
  constexpr float kAround = 14;
  if (diceBtn->IsTouchable())  // for a move the board is to be seen
    light->Light(Of<Painter>().Reach(diceBtn->Object()).Inset(-kAround), Spotlight::kSoft);
  else
    light->GoOut();
}

void LUDOFtue::ComeAndGo() {
  bool isOpen = stage->IsShown(), isWelcome = isOpen && question->IsShown() && !answers->IsShown();
  if ((!isOpen || isWelcome) && IsDue())
    finishedBy == ThePlayer().UserId() ? Open(*bricksPopup) : Begin();
  else if (!isOpen && IsExpected())
    Welcome();
  else if (isWelcome && (ThePlayer().IsKnown() || !IsOnline() || Of<Stage>().Time() > welcomesUntil))
    Close();
  if (stage->IsShown() && IsOutdated()) Close();
}

// Over the screen and all that stands around it, but under popups.
void LUDOFtue::Open(SceneObject& part) {
  under = ScreenFlow::Instance()->CurrentActiveScreen();
  Object().SetLast();
  stage->Show();
  for (auto& one : {question, table, bricksPopup, offer}) one->SetShown(one.get() == &part);
  SpringIn(part);
}

void LUDOFtue::Begin() {
  extraBricks = 0;
  isTaught = false;
  answers->Show();
  signInBtn->Object().SetShown(!IsSignedIn());
  if (stage->IsShown())
    SpringIn(*answers);
  else
    Open(*question);
  Greet();
  constexpr const char* kHasBegun = "IsFtueGameLunched";
  auto& store = Of<Device>().Protected();
  if (!store.GetBool(kHasBegun)) Report(ftue_launch_game);
  store.Set(kHasBegun, true);
}

void LUDOFtue::PlayAgain() {
  isReplay = true;
  extraBricks = 0;
  AwareLudoBasics(false);
}

void LUDOFtue::AwareLudoBasics(bool isAware) {
  // The analytics count newcomers.
  if (!isReplay) Report(isAware ? ftue_rules_understood : ftue_rules_not_understood);
  if (isAware) return ShowBricksPopup();
  Open(*table);
  SetUpBoard();
  Play();
}

Vec2 LUDOFtue::PlaceOf(int seat, int token, int index) const {
  EColor color = kColors[seat];
  return BoardCells::OnScreen(
      index == Track::kBase ? Track::BaseOf(color, token) : Track::PlaceOf(Track::CellOf(color, index)),
      kTurns);
}

TokenHolder& LUDOFtue::MakeToken(int seat, int token, int index) {
  auto made = Of<Templates>().Copy<TokenHolder>("Token", *tokenParent);
  made->Object().SetName((seat == kYou ? "own-" : "other-") + std::to_string(token));
  made->SetUp({int8_t(seat), int8_t(token)}, kColors[seat], 0);
  made->index = index;
  made->Object().SetLocalPosition(PlaceOf(seat, token, index));
  made->onTap += {this, [this, made = Ref(made)](TokenRef) {
                    moving = made;
                    isTapped = true;
                  }};
  (seat == kYou ? own : others).push_back(made);
  return *made;
}

void LUDOFtue::SetUpBoard() {
  BoardCells::Build(*path, 0, kTurns);
  for (auto& old : tokenParent->Children()) old->DestroyNow();
  own.clear();
  others.clear();
  moving = nullptr;
  rolled = {};
  diceBtn->ShowAccumulation(rolled);
  // The robot, who sits opposite, has its first one where the player's will come by.
  captured = &MakeToken(kRobot, 0, Track::kLap / 2 + kCaptureAt);
  for (int i = 1; i < Track::kTokens; ++i) MakeToken(kRobot, i, Track::kBase);
  for (int i = 0; i < Track::kTokens; ++i) MakeToken(kYou, i, Track::kBase);
  SetPlayerProfilePic(*picture);
  bricksText->Set("0");
  auto lobbies = LobbieConfigManager::CurrentLobbies().PUBLIC.QUICK;
  if (lobbies && !lobbies->empty()) killBrickValue = lobbies->front().rewards.twoPlayers.bricks_per_kill;
}

Routine LUDOFtue::Play() {
  for (const Lesson& next : kLessons) {
    lesson = &next;
    if (next.value == Track::kHome) co_await RunRound();
    isTapped = false;
    Point(next);
    if (lesson == kLessons) ShowTheWay();
    co_await Until([this] { return isTapped; });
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
    if (next.done && !isReplay) Report(*next.done);
  }
  co_await Seconds(1.2);
  isTaught = true;
  End();
}

// For as long as it is told, a token runs where all of them are to go.
Routine LUDOFtue::ShowTheWay() {
  constexpr double kRuns = 0.06, kRests = 0.9, kFlies = 0.5;
  TokenHolder& shown = *own.front();
  while (true) {
    co_await Seconds(kRests);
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
  int reached = int(&next - kLessons) * int(dots.size()) / int(std::size(kLessons));
  for (int i = 0; i < int(dots.size()); ++i) dots[size_t(i)]->SetTint(i <= reached ? kReached : kAhead);
  bool isRoll = next.act == Lesson::Roll, isRead = next.act == Lesson::Read;
  btnNext->Object().SetShown(isRead);
  diceBtn->EnableDice(true);
  diceBtn->EnableTouch(isRoll);
  for (auto& token : own) token->ToggleTouch(next.act == Lesson::Move && (!moving || token == moving));
  hand->SetShown(!isRead);
  if (isRead) return;
  PointAt(*hand, isRoll ? diceBtn->Object() : (moving ? moving : own.back())->Object(), isRoll);
}

Routine LUDOFtue::Move(int to) {
  moving->isMoving = true;
  for (int index = std::max(moving->index, to == 0 ? -1 : 0) + 1; index <= to; ++index) {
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
  co_await Seconds(GameBoardVFXController::kSwing);
  PlaySound(EGameSfx::KILL_TOKEN);
  captured->Flatten();
  co_await Seconds(0.5);
  captured->showKillVfx(true);
  captured->HopTo(PlaceOf(kRobot, 0, Track::kBase), 3 * kHop, 0.7);
  co_await Seconds(0.7);
  captured->Settle();
  Earn();
  co_await Seconds(0.8);
}

// Some turns later: three tokens are home, and the last one has run round and stands before it, with a five
// to play.
Routine LUDOFtue::RunRound() {
  constexpr double kRuns = 0.035, kFlies = 0.6;
  speech->Say("practice.later");
  for (auto& token : own) {
    if (token == moving) continue;
    token->index = Track::kHome;
    token->HopTo(PlaceOf(kYou, token->token.token, Track::kHome), 4 * kHop, kFlies);
    PlaySound(EGameSfx::TOKEN_REACH_HOME);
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
  diceBtn->ShowFace(Track::kHome - kLastStretch);
}

void LUDOFtue::Earn() {
  ++extraBricks;
  effects->FlyReward("icons/brick", moving->Object().LocalPosition(), *bricks,
                     [this] { bricksText->Set(std::to_string(extraBricks * killBrickValue)); });
}

void LUDOFtue::Skip() {
  if (!isReplay && lesson != std::end(kLessons)) Report(lesson->skipped);
  End();
}

void LUDOFtue::End() {
  if (!isReplay) return ShowBricksPopup();
  Close();
  Open(*offer);
}

void LUDOFtue::Close() {
  isReplay = false;
  StopRoutines();
  effects->Clear();
  stage->Hide();
}

// Once the bricks are in their counter. The player may have gone on meanwhile.
Routine LUDOFtue::OfferAtHome() {
  co_await Until([] { return !ItemCollectAnimationManager::Instance()->itemAnimating(); });
  if (IsAtHome()) Open(*offer);
}

void LUDOFtue::GotoFtueLudo() {
  stage->Hide();
  FtueController::Begin();
}

void LUDOFtue::ShowBricksPopup() {
  StopRoutines();
  effects->Clear();
  auto& start = TheConfig().start;
  constexpr int kBricksForEach = 2;
  freerewardValue->Set(std::to_string(start.ftueBrickReward + kBricksForEach * extraBricks));
  EnergyValue->Set(std::to_string(start.ftueEnergyReward));
  EnergyValue->Object().Parent()->SetShown(start.ftueEnergyReward > 0);
  collectRewardBtn->SetUsable(true);
  finishedBy = ThePlayer().UserId();
  Open(*bricksPopup);
  Greet();
  Report(ftue_narrationafter_win);
}

void LUDOFtue::CollectReward() {
  waitsForConnection = WaitIfOffline();
  if (waitsForConnection) return;
  collectRewardBtn->SetUsable(false);
  FTUEManager::Instance()->CollectFirstBricks(extraBricks, Handler(this, &LUDOFtue::OnCollected));
}

void LUDOFtue::OnCollected(std::optional<int> collected) {
  collectRewardBtn->SetUsable(true);
  if (!collected) return;
  Report(ftue_free_bricks_reward_claim);
  // From now on there is something to lose.
  if (ThePlayer().LoginType == ELoginType::GUEST)
    Of<Device>().Protected().Set(MyGamePrefs::ShowLoginAfterThis, "true");
  Vec2 from = MiddleOf(*bricksPopup);
  stage->Hide();
  if (*collected == 0) return;  // they came before, and the answer got lost
  Money won = Fitting({.bricks = *collected, .energies = TheConfig().start.ftueEnergyReward});
  Of<Purse>().BookAndHold(kHeld, won);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(kHeld, won, from);
  if (isTaught) OfferAtHome();
}
