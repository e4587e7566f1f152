/*
 * Shows the login calendar and lets the player collect today's reward once. The popup order's
 * isDue puts the reward on hold in the purse, OnCreate draws the days, and a tap runs ClaimClicked
 * and ClaimReward. From there the reward flies to the counters or a chest opens, and both ways
 * finish in End, which releases the hold and closes the popup. currDay stays the day the popup was
 * created for, while the shared LoginCalendar can move on to the next; OnFrame watches for that.
 */
#include "rewards/DailyRewardsManager.h"

#include "account/LoginCalendar.h"
#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AbbrevationUtility.h"
#include "app/ItemArt.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "chests/ChestAnalytics.h"
#include "chests/OpenedChest.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "items/ItemRequests.h"
#include "menu/PopupOrderManager.h"

COMPONENT(RewardPrefabScript);
COMPONENT(RewardBox);
COMPONENT(ChestBox);
COMPONENT(ChestBoxesGroup);
COMPONENT(DailyRewardsManager);

namespace {

constexpr const char* kSeen = "loginCalendarSeen";
constexpr float kBreathes = 1.14f, kPunch = 0.12f;
constexpr double kBreath = 0.6, kPunchTakes = 0.3, kLeaves = 0.25, kGoesOn = 0.5, kLooksAgain = 0.5;

const InPopupOrder inOrder{{.kind = POPUPORDER::DailyReward,
                            .popup = EPopup::DAILY_LOGIN,
                            .isDue =
                                [](const PopupData&) {
                                  auto& calendar = OfPlayer<LoginCalendar>();
                                  // DailyFreshLogin may be true only together with a
                                  // currentLoginReward, which is dereferenced below without a
                                  // test.
                                  if (!calendar.DailyFreshLogin) return false;
                                  // Asking whether the popup is due already sets the amount aside,
                                  // before the popup exists. The flight, the chest and End all
                                  // refer to it by this same key.
                                  Of<Purse>().Hold(LoginCalendar::held,
                                                   AmountOf(*calendar.currentLoginReward));
                                  return true;
                                },
                            .inTutorials = true,
                            .room = PopupKind::Room::AsPresent,
                            .held = LoginCalendar::held}};

}  // namespace

void RewardPrefabScript::SetInfo(const char* art, int amount) {
  icon->SetArt(art);
  Value->Set(AbbrevationUtility::AbbreviateNumberFromK(amount));
}

void RewardBox::SetDay(const LoginReward& day, int today) {
  bool isToday = day.Day == today;
  txtDay->SetTerm("939", {day.Day});
  imgSelectedBox->SetShown(isToday);
  Mask->SetShown(day.Day < today);
  if (isToday) {
    face->SetArt("ui/tile-gold");
    ScaleTo(icon->Object(), kBreathes, kBreath).With(Ease::InOutSine).Repeat(-1, true);
  }
  auto& reward = day.Reward;
  auto lent = day.LentDice();
  if (lent) icon->SetArt(ItemArt(EquipmentItemType::DICE, lent->id));
  // This comes after the dice, so a day with both shows the gift. A box without Value keeps its
  // picture on a chest day.
  if (Value && day.ShowChest) icon->SetArt("icons/gift");
  if (coin) coin->SetShown(lent || day.ShowChest);  // else it is the large picture
  if (Value) Value->Set(AbbrevationUtility::AbbreviateNumberFromK(reward.Coins));
  // Coins count as 0 here when the box has a Value, which shows them already. With 500 coins and 2
  // gems such a box gets one small cell, for the gems; a box without Value gets two.
  for (auto [art, amount] : {std::pair("icons/coin", Value ? 0 : reward.Coins),
                             {"icons/gem", reward.Gems},
                             {"icons/brick", reward.Bricks},
                             {"icons/energy", reward.Energy}})
    if (amount > 0) Of<Templates>().Copy<RewardPrefabScript>(cell, *Parent)->SetInfo(art, amount);
}

Vec2 RewardBox::Collect() {
  // The box takes on the look of a past day, masked and no longer selected, and the middle of its
  // icon is returned as the start of the flight.
  face->SetArt("ui/tile-sky");
  imgSelectedBox->Hide();
  Mask->Show();
  PunchScale(Object(), kPunch, kPunchTakes, 1);
  return MiddleOf(icon->Object());
}

void ChestBox::SetChestBox(int unlockAtDay, int day) {
  txtDay->Set(std::to_string(unlockAtDay));
  bool isReached = day >= unlockAtDay;
  // reached still has its old state here, so the box jumps only when its chest is newly reached.
  // After SetShown the test could no longer tell.
  if (isReached && !reached->IsShown()) PunchScale(Object(), kPunch, kPunchTakes, 1);
  reached->SetShown(isReached);
}

void ChestBoxesGroup::SetData(int day, int of) {
  // At least 1, because the day is divided by it here and in GoTo; an empty calendar would
  // otherwise divide by zero.
  days = std::max(1, of);
  dayProgress->SetFill(float(day) / float(days));
  SetChestBoxes(day);
}

// Needs SetData before it, which sets the days that the bar is measured against.
void ChestBoxesGroup::GoTo(int day) {
  FillTo(*dayProgress, float(day) / float(days), kGoesOn).With(Ease::OutQuad);
  SetChestBoxes(day);
}

void ChestBoxesGroup::SetChestBoxes(int day) {
  int weeks = int(chestBoxes.size());
  // The chests are spread evenly, and multiplying before dividing puts the last one exactly on the
  // final day: 28 days and 4 chests give 7, 14, 21 and 28, while 30 days give 7, 15, 22 and 30.
  for (int i = 0; i < weeks; ++i) chestBoxes[size_t(i)]->SetChestBox((i + 1) * days / weeks, day);
}

void DailyRewardsManager::OnCreate() {
  figure->SetFirst();  // behind the title
  touch->onClick += Handler(this, &DailyRewardsManager::ClaimClicked);
  btnCollect->onClick += Handler(this, &DailyRewardsManager::ClaimClicked);
  auto& calendar = OfPlayer<LoginCalendar>();
  currDay = calendar.currentLoginReward ? calendar.currentLoginReward->Day : 0;
  // Whoever sees it for the first time hasn't come back.
  auto& store = Of<Device>().Protected();
  if (currDay == 1 && !store.GetBool(kSeen)) title->SetTerm("rewards.welcome");
  // Stored whatever the day is, so the welcome title is shown once at most.
  store.Set(kSeen, true);
  // A longer streak is shown a week at a time.
  size_t first = size_t(std::max(0, currDay - 1)) / rewardBoxes.size() * rewardBoxes.size();
  // On day 9 with 7 boxes, first is 8 / 7 * 7 = 7, so the boxes show days[7] onwards. Boxes beyond
  // the calendar's end are left as they are.
  for (size_t i = 0; i < rewardBoxes.size() && first + i < calendar.days.size(); ++i)
    rewardBoxes[i]->SetDay(calendar.days[first + i], currDay);
  // The bar starts at the day before, so that the tap can move it on to today.
  weeks->SetData(currDay - 1, int(calendar.days.size()));
}

// A new day has begun since it opened, perhaps while the phone lay aside: that one's takes its place, or
// follows if this one is being collected.
void DailyRewardsManager::OnFrame() {
  auto& today = OfPlayer<LoginCalendar>().currentLoginReward;
  // hasNext lets this happen once, though the days differ in every later frame too.
  if (hasNext || !today || today->Day == currDay) return;
  hasNext = true;
  // The next calendar is queued when this one closes, by a handler that belongs to the manager and
  // uses nothing of this popup.
  Get<PopupLinker>()->onClosed += {PopupOrderManager::Instance().get(), [](EPopup) {
                                     PopupOrderManager::Instance()->AddPopUpToList(POPUPORDER::DailyReward);
                                   }};
  // Without a tap so far, the popup closes now, and setting firstTap keeps a late tap from
  // claiming the new day's reward under the old day. After a tap, End closes it.
  if (!std::exchange(firstTap, true)) Get<PopupLinker>()->PopupClose();
}

void DailyRewardsManager::ClaimClicked() {
  auto& calendar = OfPlayer<LoginCalendar>();
  // The whole area and the button both lead here, and the flag lets the first tap through alone.
  if (std::exchange(firstTap, true) || !calendar.currentLoginReward) return;
  PlaySound(EGameSfx::DAILY_LOGIN_REWARD);
  // isDue reads this flag, so the calendar isn't due again for a reward already collected.
  calendar.DailyFreshLogin = false;
  calendar.collected = currDay;
  btnCollect->Object().Hide();
  weeks->GoTo(currDay);
  LoginManager::Instance()->InteractWithDailyLoginReward();
  ClaimReward();
}

void DailyRewardsManager::ClaimReward() {
  auto& today = *OfPlayer<LoginCalendar>().currentLoginReward;
  Money won = AmountOf(today);
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(GameEconomyKeyEvents::daily_bonus, won);
  // Finds the box that OnCreate gave to today: on day 9 with 7 boxes, 8 % 7 = 1, the second one.
  Vec2 from = rewardBoxes[size_t(currDay - 1) % rewardBoxes.size()]->Collect();
  // Also what was dropped flies, and the counter says that it is full.
  won.energies = today.Reward.Energy;
  if (today.ShowChest || today.LentDice()) ItemRequests::Instance()->GetUserInventory();
  if (today.ShowChest) return OpenChest(today, won);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      LoginCalendar::held, won, from, Handler(this, &DailyRewardsManager::OnLanded), today.Discard);
}

// The calendar makes room for it.
void DailyRewardsManager::OpenChest(const LoginReward& today, const Money& won) {
  SceneObject& panel = *figure->Parent();
  ScaleTo(panel, 0, kLeaves).With(Ease::InBack).OnDone([&panel] { panel.Hide(); });
  ChestReveal reveal{.won = won};
  if (today.ChestReward) {
    reveal = RevealOf(*today.ChestReward);
    UpadteInventoryCards(*today.ChestReward);
    ChestAnalytics::TellOfGift(*today.ChestReward);
  }
  // From here on fields are set after RevealOf, which replaces the whole reveal; set earlier, they
  // would be lost.
  reveal.held = LoginCalendar::held;
  reveal.title = "939";
  reveal.titleValues = {currDay};
  reveal.isEnergyDiscarded = today.Discard;
  reveal.then = Handler(this, &DailyRewardsManager::End);
  reveal.Show();
}

// Lent dice are shown last, and not over a question that has come meanwhile.
void DailyRewardsManager::OnLanded() {
  // Another popup lies on top, so this looks again every half second until the calendar is the
  // last one.
  if (ScreenFlow::Instance()->GetLastPopup() != Get<PopupLinker>())
    return CallLater(kLooksAgain, &DailyRewardsManager::OnLanded);
  // With hasNext the calendar already holds the new day's reward, whose dice don't belong to what
  // was just collected.
  auto lent = hasNext ? nullptr : OfPlayer<LoginCalendar>().currentLoginReward->LentDice();
  auto popup = lent ? ScreenFlow::Instance()->ShowPopup(EPopup::LIMITED_TIME_DICE_UNLOCK_POPUP) : nullptr;
  if (!popup) return End();
  popup->Get<PopupLinker>()->onClosed += {this, [this](EPopup) { End(); }};
}

void DailyRewardsManager::End() {
  // The flight, the dice popup and the chest all finish here; a path that left this out would keep
  // the amount on hold and the popup open.
  Of<Purse>().Release(LoginCalendar::held);
  LoginManager::Instance()->InvokeUserProfile();
  Get<PopupLinker>()->PopupClose();
}
