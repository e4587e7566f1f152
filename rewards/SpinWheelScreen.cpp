#include "rewards/SpinWheelScreen.h"

#include <cmath>

#include "account/LoginManager.h"
#include "ads/facade/AdsManager.h"
#include "app/AbbrevationUtility.h"
#include "app/FailedRequest.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/TimerUtility.h"
#include "base/Milliseconds.h"
#include "base/Random.h"
#include "chests/CardReward.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "menu/MainMenuUI.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/Purse.h"
#include "net/TimeSynchronizer.h"
#include "rewards/SpinWheelManager.h"

COMPONENT(RotateSpinWheel);
COMPONENT(SpinWheelScreen);

namespace {

constexpr int kBeatsOfLamps = 8;
constexpr float kTurn = 360, kFlick = 22;  // degrees, the latter of the pointer at a pin
constexpr float kOffScreen = 1500;         // where the wheel comes from
constexpr double kSlides = 0.5, kPulls = 0.25;
constexpr float kPulled = 14;                                            // degrees
constexpr double kPrizeComes = 0.4, kAdmires = 1.2, kPrizeLeaves = 0.3;  // it comes as a card
constexpr Vec2 kPointedAt{0, 300};
constexpr float kPrizeSize = 1.35f;
constexpr double kProfileTakes = 2;  // after an answer that never came
constexpr double kAsksAgain = 10;    // for a turn that a video has earned; meanwhile the player can leave

// What a field shows: its first amount.
std::pair<GACHA::CurrencyType, int> ShownOf(const RValues& prize) {
  using enum GACHA::CurrencyType;
  if (prize.coins > 0) return {COIN, prize.coins};
  if (prize.gems > 0) return {GEMS, prize.gems};
  if (prize.bricks > 0) return {BRICKS, prize.bricks};
  return {ENERGY, prize.energies};
}

}  // namespace

// --- The wheel ---

void RotateSpinWheel::SetSpinWheelData(const std::vector<RValues>& prizes) {
  if (Same(shown, prizes)) return;
  shown = prizes;
  for (auto& old : disc->Children()) old->Destroy();
  for (size_t i = 0; i < prizes.size(); ++i) {
    SceneObject* field = Of<Templates>().Copy(prize, *disc);
    field->SetRotation(-kTurn * float(i) / float(prizes.size()));
    auto [currency, amount] = ShownOf(prizes[i]);
    field->GetBelow<Image>()->SetArt(ArtOf(currency));
    field->GetBelow<::Text>()->Set(AbbrevationUtility::AbbreviateNumberForSpinWheel(amount));
  }
}

void RotateSpinWheel::Pull() {
  rest = disc->Rotation();
  pull = TurnTo(*disc, rest + kPulled, kPulls).With(Ease::OutQuad);
}

void RotateSpinWheel::LetGo() {
  pull.Kill();
  pull = TurnTo(*disc, rest, kPulls).With(Ease::OutBack);
}

Routine RotateSpinWheel::RotateWheel(int index) {
  pull.Kill();
  float field = kTurn / float(std::max<size_t>(1, shown.size()));
  float from = std::fmod(disc->Rotation(), kTurn),
        to = field * float(index) - kTurn * float(numberOfRotations);
  auto turn = [this, from, to, field] {
    return [this, from, to, field](float part) {
      float angle = from + (to - from) * part;
      disc->SetRotation(angle);
      // Each pin between two fields lifts the pointer, which falls back before the next.
      float sincePin = 1 - (angle / field + 0.5f - std::floor(angle / field + 0.5f));
      pointer->SetRotation(part < 1 ? kFlick * std::max(0.f, 1 - 2 * sincePin) : 0);
    };
  };
  co_await Tween(*this, wheelRotationTime, turn).With(Ease::OutQuad);
}

void RotateSpinWheel::OnBeat() {
  bool isFirst = ++beats / kBeatsOfLamps % 2;
  for (size_t i = 0; i < lamps.size(); ++i) lamps[i]->SetShown((i == 0) == isFirst);
}

// --- The screen ---

void SpinWheelScreen::OnCreate() {
  btnFreeSpin->onClick += Handler(this, &SpinWheelScreen::OnclickFreeSpinWheel);
  btnWatchAd->onClick += Handler(this, &SpinWheelScreen::BtnAct_WatchAd);
  btnTestSpin->onClick += {this, [this] { Run(TestSpin()); }};
  auto server = CBestHttpNetworkManager::Instance();
  btnTestSpin->Object().SetShown(server && server->activeCheat());
}

void SpinWheelScreen::OnEnable() {
  if (!LoginManager::Instance()) return;  // a designer looks at it alone
  SceneObject& object = wheel->Object();
  Of<Tweens>().Kill(object, true);  // the player may have left before it was in its place
  Vec2 rest = object.Position();
  object.SetPosition({rest.x - kOffScreen, rest.y});
  MoveTo(object, rest, kSlides).With(Ease::OutBack, 1);
  CallEvery(0, 1, &SpinWheelScreen::CheckSpin);
}

void SpinWheelScreen::OnDisable() {
  CancelCalls();
  spinFlag = false;
  if (won) won->Destroy();
  fireworks->Hide();  // or they would greet the player's return
  Of<Purse>().Release(SpinWheelManager::kHeld);
}

// What has begun to turn comes to its end.
void SpinWheelScreen::OnFrame() {
  if (spinFlag) Of<Input>().TakeBack();
}

// Another phone may have turned the wheel meanwhile.
void SpinWheelScreen::OnPause(bool paused) {
  if (!paused && IsActive()) LoginManager::Instance()->GetUserProfile();
}

void SpinWheelScreen::CheckSpin() {
  if (spinFlag) return;
  // Each day brings new videos, of which only the profile tells.
  int64_t today = TimeSynchronizer::Instance()->CurrentTimeStamp() / Milliseconds::kDay;
  if (std::exchange(day, today) != today) LoginManager::Instance()->GetUserProfile();
  wheel->SetSpinWheelData(SpinWheelManager::CurrentRewards());
  bool isDue = Of<Stage>().Time() >= asksAgainAt;
  if (isDue && SpinWheelManager::HasEarnedSpin()) return Spin(TypeOfSpins::RV);
  auto offered = SpinWheelManager::Offered();
  btnFreeSpin->Object().SetShown(offered == TypeOfSpins::FREE);
  btnWatchAd->Object().SetShown(offered == TypeOfSpins::RV);
  timer->SetShown(offered != TypeOfSpins::FREE);
  txtAdCounter->Set(std::to_string(SpinWheelManager::VideosLeft()));
  Text_NextSpinTimer->Set(
      TimerUtility::GetTimeWithoutIndiacator(Milliseconds::InSeconds(SpinWheelManager::UntilFreeSpin())));
}

void SpinWheelScreen::OnclickFreeSpinWheel() {
  if (!spinFlag && !TellIfOffline()) Spin(TypeOfSpins::FREE);
}

void SpinWheelScreen::BtnAct_WatchAd() {
  if (TellIfOffline()) return;
  // The last video's turn is still to come.
  if (SpinWheelManager::HasEarnedSpin()) return Spin(TypeOfSpins::RV);
  SpinWheelManager::CountVideo();
  // The turn is earned even if a login begins the menu anew meanwhile, and this screen with it.
  auto over = [self = Ref(this)](AdStatus outcome) {
    if (!AdsManager::IsRewarded(outcome)) return;
    SpinWheelManager::EarnSpin();
    TellIfOffline();  // the turn waits for the connection
    if (self) self->CheckSpin();
  };
  AdsManager::Instance()->Show_RewardedVideo({AdsManager::Instance().get(), over});
}

void SpinWheelScreen::Spin(TypeOfSpins kind) {
  SetTurning(true);
  wheel->Pull();
  SpinWheelManager::SpinWheelClick(kind, Handler(this, &SpinWheelScreen::StartRotation),
                                   Handler(this, &SpinWheelScreen::OnFailed));
}

void SpinWheelScreen::SetTurning(bool turning) {
  spinFlag = turning;
  if (turning)
    for (auto* part : {&btnFreeSpin->Object(), &btnWatchAd->Object(), timer.get()}) part->Hide();
  if (auto frame = MainMenuUI::Instance()) frame->ShowBack(!turning);
}

void SpinWheelScreen::StartRotation(const SpinData& spin) {
  // Whoever has left has the prize, which a profile may have told of before this answer.
  if (!IsActive()) {
    Of<Purse>().Release(SpinWheelManager::kHeld);
    return LoginManager::Instance()->GetUserProfile();
  }
  PlaySound(EGameSfx::SPINWHEEL_SPIN);
  Run(TurnAndGive(spin));
}

Routine SpinWheelScreen::TurnAndGive(SpinData spin) {
  co_await wheel->RotateWheel(spin.index);
  fireworks->Hide();
  fireworks->Show();
  ShowPrize(spin.reward);
  co_await Seconds(kAdmires);
  isInTheAir = true;
  auto& amounts = spin.reward;
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      SpinWheelManager::kHeld, {amounts.coins, amounts.gems, amounts.bricks, amounts.energies},
      MiddleOf(*won), {this, [this] { isInTheAir = false; }}, spin.discardEnergy);
  ScaleTo(*won, 0, kPrizeLeaves).With(Ease::InBack);
  won->Destroy(kPrizeLeaves);
  co_await Until([this] { return !isInTheAir; });
  ComeToRest();
  CheckSpin();
}

// For developers: it turns as often as they like, and brings nothing.
Routine SpinWheelScreen::TestSpin() {
  if (spinFlag) co_return;
  SetTurning(true);
  int index = Of<Random>().Below(int(SpinWheelManager::CurrentRewards().size()));
  co_await wheel->RotateWheel(index);
  ComeToRest();
  CheckSpin();
}

// It comes out of the field that the pointer shows.
void SpinWheelScreen::ShowPrize(const RValues& prize) {
  CardReward& made = *Of<Templates>().Copy<CardReward>(card, wheel->Object());
  auto [currency, amount] = ShownOf(prize);
  made.SetInfo(currency, amount);
  won = &made.Object();
  won->SetPosition(kPointedAt);
  won->SetScale(0.2f);
  MoveTo(*won, {}, kPrizeComes).With(Ease::OutBack, 1);
  ScaleTo(*won, kPrizeSize, kPrizeComes).With(Ease::OutBack);
  made.TurnOver();
  PlaySound(EGameSfx::CARD_REVEAL);
}

// Whether the server has heard of it or not, the player's profile knows, which is on its way.
void SpinWheelScreen::OnFailed(const CRestErrorResponse& reply) {
  TellWhy(reply);
  wheel->LetGo();
  asksAgainAt = Of<Stage>().Time() + kAsksAgain;
  CallLater(kProfileTakes, &SpinWheelScreen::ComeToRest);
}
