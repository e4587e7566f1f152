/*
 * Runs the chest that fills with the day's kills: its button and bar, the countdown of an event,
 * the claim, and a screen that tells what may be inside. A full chest opens by its turn in the
 * PopupOrderManager, which calls GetRewardInfo; the answer empties the counters, books the reward
 * and shows it with ChestReveal. Success and failure both finish in End, which gives the turn back
 * to the queue. The countdown starts from the server's time, asked for on entry and whenever the
 * socket connects.
 */
#include "rewards/KillChestManager.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "chests/ChestReveal.h"
#include "engine/template/Templates.h"
#include "lobby/LobbieConfigManager.h"
#include "menu/MenuTap.h"
#include "menu/PopupOrderManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "net/TimeSynchronizer.h"
#include "rewards/FreeRewards.h"

COMPONENT(KillChestManager);
COMPONENT(KillChestInfoScreen);

namespace {

constexpr const char* kHeld = "kill chest";

const InPopupOrder inOrder{{.kind = POPUPORDER::KillChest,
                            .isDue = [](const PopupData&) { return KillChestManager::IsDue(); },
                            .turn =
                                [](const PopupData&) {
                                  auto chest = KillChestManager::Instance();
                                  // Without the chest on the screen or a connection nothing could
                                  // be claimed, so the turn is passed on instead of holding up the
                                  // queue.
                                  if (!chest || !InternetReachability::Instance()->IsOnline())
                                    return PopupKind::Turn::Skip;
                                  chest->GetRewardInfo();
                                  // From here on the queue counts the chest as shown, until End
                                  // reports it closed.
                                  return PopupKind::Turn::Shown;
                                },
                            .room = PopupKind::Room::AsPresent}};

const DailyKillChestConfig& Config() {
  return TheConfig().killchest;
}
float Filled() {
  // Kept between 0 and 1: 5 kills of 20 fill a quarter, 25 of 20 fill it all. A maximum of 0 gives
  // an empty bar instead of a division by zero.
  return Config().maxkills > 0 ? std::min(1.f, float(ThePlayer().dailyKills) / float(Config().maxkills)) : 0;
}

void Report(const Money& won, size_t rewards) {
  using enum GACHA::CurrencyType;
  // One event for each of these three currencies that was won. Bricks aren't reported.
  for (auto currency : {COIN, GEMS, ENERGY})
    if (won[currency] > 0)
      FirebaseAnalyticEvents::KillChestLogEvent(EarnedEventOf(currency), GameEconomyKeyEvents::kill_chest,
                                                won[currency], int(rewards));
}

}  // namespace

// While no event runs, a full chest waits for the next one.
bool KillChestManager::IsDue() {
  auto& event = Config().timer;
  int64_t now = event.enable ? TimeSynchronizer::Instance()->CurrentTimeStamp() : 0;
  // The start belongs to the event and the end doesn't: one from 100 to 200 runs at 100 and no
  // longer at 200. With no event set, the kills alone decide.
  if (event.enable && (now < event.start || now >= event.end)) return false;
  return Config().enable && Config().maxkills > 0 && ThePlayer().dailyKills >= Config().maxkills;
}

void KillChestManager::OnInstance() {
  chestBtn->onClick += {this, [] { OnTap(); }};
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &KillChestManager::OnSocket);
}

// A full chest that couldn't be opened before opens now; else the player reads what it is for.
void KillChestManager::OnTap() {
  if (!MayOpen(Needs::Connection, "killchest")) return;
  auto queue = PopupOrderManager::Instance();
  if (queue && IsDue()) queue->AddPopUpToList(POPUPORDER::KillChest);
  auto head = queue ? queue->Head() : nullptr;
  // The place at the head matters, not merely being in the queue: a chest that waits behind
  // another popup leads to the information screen as well.
  bool isOpening = head && head->priority == POPUPORDER::KillChest;
  if (!isOpening) ScreenFlow::Instance()->ShowScreen(EMenuScreens::KILLCHESTINFO);
}

void KillChestManager::OnEnable() {
  EventManager::Instance()->RegisterEvent(EMenuUI::UPDATEKILLCOUNT,
                                          Handler(this, &KillChestManager::ShowKillCount));
  // Kills counted while this was disabled brought no event here, so the display is brought up to
  // date first.
  ShowKillCount();
  // Stays hidden until ServerResponse has a time to count from.
  endEventTime->Hide();
  GetServerTime();
}

void KillChestManager::OnDisable() {
  // The manager may already be gone when this is disabled, and then there is nothing to leave.
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EMenuUI::UPDATEKILLCOUNT, Handler(this, &KillChestManager::ShowKillCount));
}

// It may come after the home screen.
void KillChestManager::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) GetServerTime();
}

void KillChestManager::ShowKillCount() {
  chestBtn->Object().SetShown(Config().enable && Config().maxkills > 0);
  // The text stops at full, like the bar: 25 kills of 20 read 20/20.
  killText->Set(
      fmt::format("{}/{}", std::min<int>(ThePlayer().dailyKills, Config().maxkills), Config().maxkills));
  fillBar->SetFill(Filled());
}

// Counted by the server's clock alone: the phone's may be wrong.
void KillChestManager::GetServerTime() {
  if (Config().timer.enable)
    SocketController::Emit(ESocketCallType::ServerTimeStamp,
                           SocketCallback(this, &KillChestManager::ServerResponse));
}

void KillChestManager::ServerResponse(const std::string& answer) {
  int64_t now = Json::Parse(answer).value_or(Json())["data"]["uts"].Int();
  auto& event = Config().timer;
  // An answer without a usable time starts no countdown, nor does an event that is still to come.
  // The text then stays hidden.
  if (now <= 0 || now < event.start) return;
  untilEnd = event.end - now;
  sinceTold.Begin();
  endEventTime->Show();
}

void KillChestManager::OnFrame() {
  if (!sinceTold.HasBegun()) return;
  constexpr int kHour = 3600, kDay = 24 * kHour;
  int64_t left = sinceTold.SecondsLeft(untilEnd);
  if (left == 0) return chestBtn->Object().Hide();
  // From a day on, days and hours are enough: 93600 seconds read 1d 02h. Below that, 3725 seconds
  // read 01:02:05.
  countDownTimeText->Set(left >= kDay
                             ? fmt::format("{}d {:02}h", left / kDay, left % kDay / kHour)
                             : fmt::format("{:02}:{:02}:{:02}", left / kHour, left % kHour / 60, left % 60));
}

void KillChestManager::GetRewardInfo() {
  // Refused, or the answer was lost: the profile tells how things stand.
  auto failed = [this](const CRestErrorResponse&) {
    LoginManager::Instance()->GetUserProfile();
    // The turn has to end on failure too, or the popups behind the chest would keep waiting.
    End();
  };
  RestAPI::Call(NetworkConstant::killReward, "GET", Handler(this, &KillChestManager::ShowReward),
                {this, failed});
}

void KillChestManager::ShowReward(const CRestResponse& reply) {
  // What the chest held and what the player keeps are summed apart. With 100 coins and 5 discarded
  // energy, both are shown but just the coins are booked.
  Money given, shown;
  bool isDiscarded = false;
  auto rewards = reply.As<std::vector<CReward>>();
  for (auto& reward : rewards) {
    auto currency = CurrencyFromNumber(reward.type);
    // An unknown currency is neither shown nor booked, though it still counts in the number of
    // rewards that is reported.
    if (!currency) continue;
    shown[*currency] += reward.value;
    if (!reward.discard) given[*currency] += reward.value;
    isDiscarded |= reward.discard;
  }
  // Emptied here at once, without waiting for a profile. IsDue would otherwise still hold, and a
  // tap could queue the chest again.
  ThePlayer().dailyKills = 0;
  ThePlayer().killBet = 0;
  ShowKillCount();
  Report(given, rewards.size());
  // The reveal below gets the same name, by which it can find what is held.
  Of<Purse>().BookAndHold(kHeld, given);
  ChestReveal{.won = shown,
              .held = kHeld,
              .chest = "stop",
              .title = "rewards.kill-chest",
              .isEnergyDiscarded = isDiscarded,
              .then = Handler(this, &KillChestManager::End)}
      .Show();
}

void KillChestManager::End() {
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(POPUPORDER::KillChest);
}

void KillChestInfoScreen::OnCreate() {
  ok->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}

void KillChestInfoScreen::OnEnable() {
  auto& chest = Config();
  auto lobbies = LobbieConfigManager::CurrentLobbies().PUBLIC.CLASSIC;
  // The coins inside are multiples of this bet. If none is known yet, the first classic public
  // lobby lends its own, and without lobbies it stays 0.
  double bet = ThePlayer().killBet;
  if (bet <= 0 && lobbies && !lobbies->empty()) bet = lobbies->front().betCoins;
  // Equal limits read as one number, 3 and 3 as 3, others as a range. A bet of 100 with factors 2
  // and 5 gives limits of 200 and 500.
  auto range = [](int least, int most) {
    return least == most ? std::to_string(least) : NumberText(least) + " - " + NumberText(most);
  };
  chestKillCount->Set(fmt::format("{} / {}", int(ThePlayer().dailyKills), chest.maxkills));
  chestKillProgressBar->SetFill(Filled());
  coinsRewardText->Set(range(int(chest.minMul * bet), int(chest.maxMul * bet)));
  gemsRewardText->Set(range(chest.minGem, chest.maxGem));
  energyRewardText->Set(range(chest.minEnergy, chest.maxEnergy));
  PlaySound(EGameSfx::KILL_CHEST_POP_UP_APPEAR);
}
