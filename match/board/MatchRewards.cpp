/*
 * Books what the player wins in a match and plays the flights that bring it to the counters.
 * During the match ShowFoundBricks() keeps a provisional hold in the purse under kFound.
 * OnOwnResult() ends that, books the prize and holds it back under kPrize until the HandOut
 * methods let it fly. Each of these empties its own field with std::exchange, so a second call
 * hands out nothing twice. OnDestroy() lets go of the holds that may be left.
 */
#include "match/board/MatchRewards.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/Fitting.h"
#include "app/ItemCollectAnimationManager.h"
#include "city/MapAPIController.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "match/rules/Earnings.h"
#include "menu/LastMatch.h"
#include "net/Purse.h"

COMPONENT(MatchRewards);

namespace {

// What the lobby pays for it.
int BricksFor(ERewardType why, int tokenCount) {
  // A found brick is worth 1 whatever the lobby; the other rewards pay nothing outside an ONLINE
  // match. Two tokens killed at 3 bricks each give 6.
  if (why == ERewardType::None) return 1;
  if (!TheMatch().Is(EGameType::ONLINE)) return 0;
  RewardPrices prices = TheMatch().SelectedLobbyReward();
  return why == ERewardType::KILL ? tokenCount * prices.bricks_per_kill : prices.bricks_per_home;
}

constexpr const char *kFound = "found bricks", *kPrize = "match prize";

}  // namespace

void MatchRewards::OnInstance() {
  gainPlace = brickGainText->Object().Position();
  brickGainText->Object().Hide();
}

void MatchRewards::OnDestroy() {
  // After a result OnOwnResult() has released this one already.
  if (!hasResult) Of<Purse>().Release(kFound);
  Of<Purse>().Release(kPrize);
  TheLastMatch().isPrizeDue = false;
  // If the shield wasn't handed out, HandOutShield() hasn't asked for this data, so it is fetched
  // here.
  if (auto map = MapAPIController::Instance(); map && isShieldDue) map->FetchAllSpecialBusinessData();
}

void MatchRewards::ShowFoundBricks() {
  if (hasResult || !TheMatch().IsOnline()) return;
  const Seat& own = TheBoard().OwnSeat();
  if (own.status != EPlayerState::PLAYING) return;
  // FoundBricks() is given the whole seat and not the last gain, and its count is held as a
  // negative amount.
  Of<Purse>().Hold(kFound, {.bricks = -FoundBricks(own, TheMatch().SelectedLobbyReward())});
}

// Places count from 0, and one outside the list, such as -1, pays nothing. With bricks {50, 20} a
// bot at place 1 shows 20, while a person whose resourceCollected is 15 shows 15.
Money MatchRewards::PrizeOf(const Player& player, int place) {
  RewardPrices prices = TheMatch().SelectedLobbyReward();
  auto ofPlace = [&](const std::vector<int>& list) {
    return place >= 0 && size_t(place) < list.size() ? list[size_t(place)] : 0;
  };
  // The server tells what people got, which may be nothing. Its own players just show what they would.
  bool isBot = player.data.isBot && !TheBoard().IsSelf(player.id);
  if (isBot) return {.bricks = ofPlace(prices.bricks), .energies = ofPlace(prices.energies)};
  return {.bricks = std::min(ofPlace(prices.bricks), player.resourceCollected),
          .energies = player.wonEnergies};
}

void MatchRewards::OnOwnResult(const Player& own, int place) {
  // The first result counts; later ones change nothing.
  if (std::exchange(hasResult, true)) return;
  Of<Purse>().ReleaseWithBalance(kFound);
  prize = PrizeOf(own, place);
  TheLastMatch().isPrizeDue = prize != Money();
  // What finds no room is dropped.
  Money kept = Fitting(prize);
  // Compared before the spare bricks are added, which would make the two differ even with room for
  // everything.
  isEnergyFull = kept != prize;
  spareBricks = own.wonSBricks;
  isShieldDue = own.wonShield > 0 || spareBricks > 0;
  // These haven't gone through Fitting(), and they share the prize's hold until
  // HandOutSpareBricks().
  kept.bricks += spareBricks;
  Of<Purse>().BookAndHold(kPrize, kept);
  LoginManager::Instance()->GetUserProfile();
  if (prize.energies > 0)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::energy_earned, "online_game_result", prize.energies);
  if (own.wonShield > 0)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::shield_earned, "online_game_result", own.wonShield);
  if (prize.bricks <= 0) return;
  EventManager::Instance()->ExecuteEvent(EClientEvent::WON_BRICKS, int(prize.bricks));
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(
      ANALYTIC_EVENTS::bricks_earned,
      fmt::format("{}_{}", NameOf(GameEconomyKeyEvents::win_reward), place + 1), prize.bricks);
}

// Both flights show the whole prize, even what Fitting() dropped; isDiscarded tells the energy
// flight about it.
void MatchRewards::HandOutPrize(Vec2 bricks, Vec2 energies) {
  auto won = std::exchange(prize, {});
  TheLastMatch().isPrizeDue = false;
  auto flights = ItemCollectAnimationManager::Instance();
  if (won.bricks > 0)
    flights->ItemCollectionAnimation(
        {.type = EItemCollectAnimation::Bricks, .amount = won.bricks, .origin = bricks, .held = kPrize});
  if (won.energies <= 0) return;
  flights->ItemCollectionAnimation({.type = EItemCollectAnimation::Energy,
                                    .amount = won.energies,
                                    .origin = energies,
                                    .held = kPrize,
                                    .isDiscarded = isEnergyFull});
  if (isEnergyFull) FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::result_screen, "energy_discarded");
}

bool MatchRewards::HandOutShield(Vec2 from, Vec2 to) {
  // The flight shows one shield, also when it was the spare bricks that made it due.
  if (!std::exchange(isShieldDue, false)) return false;
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      {.type = EItemCollectAnimation::Shield, .amount = 1, .origin = from, .destination = to});
  // Whatever shows the bank's shields waits for those that fly.
  MapAPIController::Instance()->FetchAllSpecialBusinessData();
  return true;
}

bool MatchRewards::HandOutSpareBricks(Vec2 from) {
  int spare = std::exchange(spareBricks, 0);
  if (spare == 0) return false;
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation({.type = EItemCollectAnimation::Bricks,
                                                                    .amount = spare,
                                                                    .origin = from,
                                                                    .held = kPrize,
                                                                    .count = spare});
  return true;
}

void MatchRewards::ShowRewardAnimation(TokenRef token, ERewardType why, int tokenCount, double delay) {
  bool isPaid = TheMatch().IsOnline() && TheBoard().IsSelf(token.seat);
  // Kills and homes are shown just for the player's own seat in an online match; a found brick
  // flies for any seat.
  if (!isPaid && why != ERewardType::None) return;
  auto table = BoardController::Instance();
  table->Run(Fly(token, why, isPaid ? BricksFor(why, tokenCount) : 0, delay));
}

Routine MatchRewards::Fly(TokenRef token, ERewardType why, int bricks, double delay) {
  constexpr Vec2 kAside{44, 0};
  auto table = BoardController::Instance();
  // Taken before the wait, since the token may have moved on by the time the reward rises.
  Vec2 from = table->tokens->Holder(token).Object().LocalPosition();
  co_await Seconds(delay);
  auto& effects = table->Effects();
  PlayerHolder& seat = table->HolderOf(token.seat);
  if (why != ERewardType::None)
    effects.FlyReward("icons/xp", from - kAside, seat.profilePic->Object(),
                      [&seat] { seat.XpGainAnimation(); });
  // Experience and bricks start 44 to the left and right of the token, so they rise side by side.
  // A found brick that isn't paid goes to the seat's picture instead of the counter.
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
  // The hold is renewed as the brick lands, not when it was won.
  ShowFoundBricks();
  PunchScale(*brickUI, 0.2f, 0.4, 2);
  SceneObject& gain = brickGainText->Object();
  // Gains may follow closely, and the end of an older tween would otherwise hide the new text.
  Of<Tweens>().Kill(gain);
  brickGainText->Set("+" + std::to_string(bricks));
  gain.Show();
  gain.SetPosition(gainPlace);
  gain.SetScale(0);
  ScaleTo(gain, 1, 0.25).With(Ease::OutBack);
  MoveTo(gain, gainPlace - Vec2{0, 34}, 1.1).With(Ease::OutQuad).OnDone([&gain] { gain.Hide(); });
}
