/*
 * Draws the gift and the day's chain of video rewards from the state kept in RewardVideos, and
 * turns taps into claims. Entering the screen draws it in full and starts a regular tick, which
 * sets the times and redraws the rest when the gift or the next video changes between ready and
 * waiting. A tap on the gift claims at once, while a tap on a link passes the energy question and
 * a video first. What was granted comes back through the static CollectReward, which books it
 * whether or not the screen is there to show it.
 */
#include "rewards/FreeRewardsScreen.h"

#include <fmt/format.h>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/TellIfOffline.h"
#include "app/TimerUtility.h"
#include "base/DateTime.h"
#include "base/Milliseconds.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "menu/EnergyExceededPopup.h"
#include "net/Purse.h"
#include "rewards/RewardRequests.h"
#include "rewards/RewardVideos.h"

COMPONENT(FreeRewardData);
COMPONENT(FreeRewardsScreen);

namespace {

constexpr double kFetchesAfter = 2;  // so that the server's day has surely begun too
constexpr double kChestSprings = 0.3, kChestIsOpen = 2;

std::string TimeOf(int64_t milliseconds) {
  return TimerUtility::GetTimeWithoutIndiacator(Milliseconds::InSeconds(milliseconds));
}

// How often the gift was collected today, by the phone's calendar; the count goes into its event.
void CountGift() {
  auto& store = Of<Device>().Protected();
  std::string today = DateTime::Local(TheLoop().UtcMilliseconds()).Shown("yyyy-MM-dd");
  // Compared before today is stored below; the other way round the days would always match and the
  // count would never begin again at 1.
  bool isFirst = store.GetText("freeReward_collected_Day", "") != today;
  store.Set("freeReward_collected_Day", today);
  store.Set("freeRewardCollect_Count", isFirst ? 1 : store.GetInt("freeRewardCollect_Count") + 1);
}

// Bricks aren't counted.
void ReportVideo(ANALYTIC_EVENTS event, int link, const CReward& reward) {
  // The currency's number picks the key, so the order here must follow GACHA::CurrencyType. An
  // unknown type or the null entry logs nothing. The first key with link 3 and a value of 50 gives
  // "adreward_coins_3_50".
  constexpr const char* kKeys[] = {"adreward_coins", nullptr, "adreward_gems", "adreward_energy"};
  auto currency = CurrencyFromNumber(reward.type);
  if (const char* key = currency ? kKeys[int(*currency)] : nullptr)
    FirebaseAnalyticEvents::LogEvent(event, fmt::format("{}_{}_{}", key, link, reward.value));
}

void Report(const CFreeReward& claim, const CReward& won, GACHA::CurrencyType currency) {
  bool isVideo = claim.type == FreeRewardsScreen::kVideo;
  if (!isVideo) CountGift();
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(
      isVideo ? GameEconomyKeyEvents::rewarded_video : GameEconomyKeyEvents::free_coins,
      Money::Of(currency, won.value));
  // A claim counts links from 0 and the events count them from 1, so index 0 is reported as link
  // 1.
  if (isVideo) ReportVideo(ANALYTIC_EVENTS::rewarded_video_complete, claim.index + 1, won);
}

}  // namespace

// --- One reward ---

void FreeRewardData::SetIndex(int index) {
  Object().SetName("video" + std::to_string(index));
  Text_Index->Set(std::to_string(index));
  chain->Object().SetShown(index > 1);
}

// The gift and the links share this method. An unknown currency is drawn as coins rather than left
// without a picture.
void FreeRewardData::ResetPanel(const CReward& reward, Status status) {
  bool isNext = status == Status::Open || status == Status::Waits;
  Img_Reward->SetArt(ArtOf(CurrencyFromNumber(reward.type).value_or(GACHA::CurrencyType::COIN)));
  Text_Reward->Set(NumberText(reward.value));
  glow->SetShown(status == Status::Open);
  // While a claim is under way even an open reward can't be tapped, though its button stays in
  // sight.
  btnCollect->SetUsable(status == Status::Open && !OfPlayer<RewardVideos>().isClaiming);
  // A waiting gift gives up its button for the timer, while a waiting link keeps the button in
  // sight but unusable.
  btnCollect->Object().SetShown(isNext && !(TimerImage && status == Status::Waits));
  if (chest) chest->Get<Animator>()->SetBool("calls", status == Status::Open);
  // Having a TimerImage tells the gift from a link. It returns here, before the optional parts
  // that belong to links are touched.
  if (TimerImage) return TimerImage->SetShown(status == Status::Waits);

  // A link of the chain.
  bool isLocked = status == Status::Locked;
  BgPanel->SetArt(isNext ? "ui/tile-gold" : isLocked ? "ui/tile-lilac" : "ui/tile-cream");
  IndexPanel->SetArt(isLocked ? "ui/tile-lilac" : "ui/tile-gold");
  chain->SetTint(isLocked ? Color::Hex(0x2C1E78) : Color::Hex(0xFFD84A));
  CollectTickMarkObj->SetShown(status == Status::Collected);
  lock->SetShown(isLocked);
  for (Visual* part : {static_cast<Visual*>(Img_Reward.get()), static_cast<Visual*>(Text_Reward.get())})
    part->SetOpacity(isNext ? 1 : 0.5f);
}

void FreeRewardData::OpenChest() {
  chest->SetArt("chests/gift-open");
  chest->Object().SetScale(1.2f);
  ScaleTo(chest->Object(), 1, kChestSprings).With(Ease::OutBack);
  CallLater(kChestIsOpen, &FreeRewardData::CloseChest);
}

void FreeRewardData::ShowTime(int64_t milliseconds) {
  collectedText->Set(TimeOf(milliseconds));
}

// --- The screen ---

void FreeRewardsScreen::OnInstance() {
  gift->OnCollect() += Handler(this, &FreeRewardsScreen::CollectGift);
}

void FreeRewardsScreen::OnEnable() {
  if (!LoginManager::Instance()) return;  // a designer looks at it alone
  // The flags that Count compares outlive a closed screen, so a change that came and went
  // meanwhile could escape it. Hence the full draw on entry.
  checkforCollectedRewards();
  CallEvery(0, 1, &FreeRewardsScreen::Count);
}

void FreeRewardsScreen::OnDisable() {
  // OnEnable starts the ticks anew, and without this they would add up with each visit.
  CancelCalls();
}

void FreeRewardsScreen::OnPause(bool paused) {
  if (!paused && IsActive()) RewardRequests::Instance()->GetFreeRewards();
}

void FreeRewardsScreen::checkforCollectedRewards() {
  using enum FreeRewardData::Status;
  auto& rewards = OfPlayer<RewardVideos>();
  auto& free = rewards.Free_Rewards.data.videoReward.freeReward;
  auto& chain = rewards.Free_Rewards.data.videoReward.watchReward;
  gift->Object().SetShown(rewards.AreKnown());
  gift->ResetPanel(free.reward, rewards.UntilGift() > 0 ? Waits : Open);
  // Links are copied from the template once and then reused. With five of them and a chain of
  // seven, two more are made and numbered 6 and 7; if the chain gets shorter, the loop below hides
  // the surplus.
  while (links.size() < chain.size()) {
    links.push_back(Of<Templates>().Copy<FreeRewardData>(panel, *Panels_VideoRewards));
    links.back()->SetIndex(int(links.size()));
    links.back()->OnCollect() += Handler(this, &FreeRewardsScreen::BtnAct_Collect);
  }
  // With next at 2, links 0 and 1 are collected, link 2 is open or waits, and those from 3 on are
  // locked. Once next has reached the size of the chain, all are collected.
  int next = rewards.NextVideo();
  for (int i = 0; i < int(links.size()); ++i) {
    links[size_t(i)]->Object().SetShown(i < int(chain.size()));
    if (i >= int(chain.size())) continue;
    auto status = i < next ? Collected : i > next ? Locked : rewards.IsVideoReady() ? Open : Waits;
    links[size_t(i)]->ResetPanel(chain[size_t(i)].reward, status);
  }
  ShowTimes();
}

void FreeRewardsScreen::Count() {
  auto& rewards = OfPlayer<RewardVideos>();
  bool isGiftReady = rewards.UntilGift() == 0, isVideoReady = rewards.IsVideoReady();
  // After the last one a new day's chain has begun.
  if (isVideoReady && !wasVideoReady) CallLater(kFetchesAfter, &FreeRewardsScreen::Fetch);
  if (isGiftReady != wasGiftReady || isVideoReady != wasVideoReady) checkforCollectedRewards();
  // Remembered after both tests above, which need the values of the tick before.
  wasGiftReady = isGiftReady;
  wasVideoReady = isVideoReady;
  ShowTimes();
}

void FreeRewardsScreen::ShowTimes() {
  auto& rewards = OfPlayer<RewardVideos>();
  bool isVideoReady = rewards.IsVideoReady();
  gift->ShowTime(rewards.UntilGift());
  explanation->SetShown(isVideoReady && rewards.AreKnown());
  rewardTimerObj->SetShown(!isVideoReady);
  VideoRewardTime->Set(TimeOf(rewards.UntilVideo()));
}

void FreeRewardsScreen::Fetch() {
  RewardRequests::Instance()->GetFreeRewards();
}

void FreeRewardsScreen::CollectGift() {
  if (TellIfOffline()) return;
  // Links go to ClaimFreeReward counted from 1, which leaves 0 for the gift.
  RewardRequests::Instance()->ClaimFreeReward(0, kGift);
}

void FreeRewardsScreen::BtnAct_Collect() {
  if (TellIfOffline()) return;
  auto& rewards = OfPlayer<RewardVideos>();
  // The tapped link isn't asked which one it is: ResetPanel lets just the next one be tapped. The
  // index holds as long as the chain still has a next link.
  auto& next = rewards.Free_Rewards.data.videoReward.watchReward[size_t(rewards.NextVideo())].reward;
  EnergyExceededPopup::Ask(CurrencyFromNumber(next.type), Handler(this, &FreeRewardsScreen::Watch));
}

void FreeRewardsScreen::Watch() {
  auto& rewards = OfPlayer<RewardVideos>();
  if (!rewards.IsVideoReady()) return;  // another phone was quicker than the answer
  int link = rewards.NextVideo();       // at midnight, while it plays, the chain begins anew
  // A link whose video was already watched goes straight to the claim, without a second video.
  if (RewardRequests::IsWatched(link + 1))
    return RewardRequests::Instance()->ClaimFreeReward(link + 1, kVideo);
  ReportVideo(ANALYTIC_EVENTS::rewarded_video_start, link + 1,
              rewards.Free_Rewards.data.videoReward.watchReward[size_t(link)].reward);
  // A login may begin the menu anew meanwhile, and this screen with it: the reward is earned all the same.
  auto over = [link](AdStatus outcome) {
    if (AdsManager::IsRewarded(outcome)) RewardRequests::Instance()->ClaimFreeReward(link + 1, kVideo);
  };
  AdsManager::Instance()->Show_RewardedVideo({RewardRequests::Instance().get(), over});
}

void FreeRewardsScreen::CollectReward(const CFreeReward& claim) {
  auto& told = OfPlayer<RewardVideos>().Free_Rewards.data.videoReward;
  bool isVideo = claim.type == kVideo;
  // An index of -1 becomes a huge size_t, so this one test turns away negative indices as well as
  // those beyond the chain.
  if (isVideo && size_t(claim.index) >= told.watchReward.size()) return;
  const CReward& won = isVideo ? told.watchReward[size_t(claim.index)].reward : told.freeReward.reward;
  auto currency = CurrencyFromNumber(won.type);
  if (!currency) return;
  Report(claim, won, *currency);
  std::string held = fmt::format("{} {}", claim.type, claim.index);
  // Booked before the screen is looked for, so the balance doesn't depend on it. Of 5 discarded
  // energy 0 is booked, yet the animation below still gets 5 and the mark that it was discarded.
  Of<Purse>().BookAndHold(held, Money::Of(*currency, won.discard ? 0 : won.value));
  auto screen = Instance();
  // Nothing will fly, so the hold has to end here, or the amount would stay held back.
  if (!screen || !screen->IsActive()) return Of<Purse>().Release(held);
  auto& from = isVideo ? screen->links[size_t(claim.index)] : screen->gift;
  if (!isVideo) screen->gift->OpenChest();
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(held, Money::Of(*currency, won.value),
                                                                   from->Middle(), {}, won.discard);
}
