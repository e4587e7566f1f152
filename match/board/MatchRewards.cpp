#include "match/board/MatchRewards.h"

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/rules/Earnings.h"
#include "net/LoginManager.h"
#include "net/Purse.h"

COMPONENT(MatchRewards);

namespace {

// What the lobby pays for it.
int BricksFor(ERewardType why, int tokenCount) {
  if (why == ERewardType::None) return 1;
  if (TheMatch().playerTap.MainGameType != EGameType::ONLINE) return 0;
  RewardPrices prices = TheMatch().SelectedLobbyReward();
  return why == ERewardType::KILL ? tokenCount * prices.bricks_per_kill : prices.bricks_per_home;
}

constexpr const char* kFound = "found bricks";

}  // namespace

void MatchRewards::OnInstance() {
  gainPlace = brickGainText->Object().Position();
  brickGainText->Object().Hide();
}

void MatchRewards::OnDestroy() {
  if (!hasResult) Of<Purse>().Release(kFound);
}

void MatchRewards::ShowFoundBricks() {
  auto ludo = LudoController::Instance();
  if (hasResult || !ludo->IsOnline()) return;
  const Seat& own = BoardController::Instance()->board.position.seats[size_t(ludo->SelfId)];
  if (own.status != EPlayerState::PLAYING) return;
  Of<Purse>().Hold(kFound, {.bricks = -FoundBricks(own, TheMatch().SelectedLobbyReward())});
}

void MatchRewards::OnOwnResult() {
  if (std::exchange(hasResult, true)) return;
  Of<Purse>().ReleaseWithBalance(kFound);
  LoginManager::Instance()->GetUserProfile();
}

void MatchRewards::ShowRewardAnimation(TokenRef token, ERewardType why, int tokenCount, double delay) {
  auto ludo = LudoController::Instance();
  bool isPaid = ludo->IsOnline() && ludo->IsSelf(token.seat);
  if (!isPaid && why != ERewardType::None) return;
  auto table = BoardController::Instance();
  table->Run(Fly(token, why, isPaid ? BricksFor(why, tokenCount) : 0, delay));
}

Routine MatchRewards::Fly(TokenRef token, ERewardType why, int bricks, double delay) {
  constexpr Vec2 kAside{44, 0};
  auto table = BoardController::Instance();
  Vec2 from = table->Holder(token).Object().LocalPosition();
  co_await Seconds(delay);
  auto& effects = table->Effects();
  PlayerHolder& seat = table->HolderOf(token.seat);
  if (why != ERewardType::None)
    effects.FlyReward("icons/xp", from - kAside, seat.profilePic->Object(),
                      [&seat] { seat.XpGainAnimation(); });
  if (bricks > 0)
    effects.FlyReward("icons/brick", from + kAside, *brickUI,
                      [this, bricks, why] { BrickGainAnimation(bricks, why); });
  else if (why == ERewardType::None)
    effects.FlyReward("icons/brick", from, seat.profilePic->Object(), [&seat] { seat.XpGainAnimation(); });
}

void MatchRewards::BrickGainAnimation(int bricks, ERewardType why) {
  if (why == ERewardType::KILL)
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::bricks_earned,
                                                     GameEconomyKeyEvents::kill_reward, bricks);
  if (why == ERewardType::HOME)
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::bricks_earned,
                                                     GameEconomyKeyEvents::home_reward, bricks);
  ShowFoundBricks();
  PunchScale(*brickUI, 0.2f, 0.4, 2);
  SceneObject& gain = brickGainText->Object();
  brickGainText->Set("+" + std::to_string(bricks));
  gain.Show();
  gain.SetPosition(gainPlace);
  gain.SetScale(0);
  ScaleTo(gain, 1, 0.25).With(Ease::OutBack);
  MoveTo(gain, gainPlace - Vec2{0, 34}, 1.1).With(Ease::OutQuad).OnDone([&gain] { gain.Hide(); });
}
