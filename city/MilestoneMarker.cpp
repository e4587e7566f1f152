/*
 * Shows the rewards of milestones and carries a claim from the tap to the player's purse. A marker
 * hands each reward to one of its elements, and an element derives its look from `isReached`,
 * `isAsked` and `reward.claimed` in ShowStatus, which has to run after any of them changes. A
 * claim passes from the tap through the energy popup to the request; its answer books the money
 * under a named hold, and that name goes on to the collecting animation.
 */
#include "city/MilestoneMarker.h"

#include <fmt/format.h>

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AbbrevationUtility.h"
#include "app/Fitting.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "city/CityRequests.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/EnergyExceededPopup.h"
#include "net/Purse.h"

COMPONENT(StarMilestoneRewardElement);
COMPONENT(MilestoneMarker);

namespace {

constexpr double kTicks = 0.3;
constexpr float kFaded = 0.5f;
constexpr float kUnderStar = 0.34f;  // of the way between two milestones: so far each star covers it

void Report(int starLevel, GACHA::CurrencyType currency, int count) {
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(EarnedEventOf(currency),
                                                   GameEconomyKeyEvents::star_milestone, count);
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::star_milestone,
      fmt::format("{}_{}", NameOf(START_MILESTONE::milestone_claimed), starLevel));
}

}  // namespace

// --- A reward ---

void StarMilestoneRewardElement::OnCreate() {
  CollectButton->onClick += Handler(this, &StarMilestoneRewardElement::CollectReward);
}

void StarMilestoneRewardElement::Show(int starLevel, int place, const StarMilestoneRewards& shown,
                                      bool reached) {
  Level = starLevel;
  Index = place;
  reward = shown;
  isReached = reached;
  Object().SetName(reward.type);
  if (auto currency = CurrencyFromWord(reward.type)) RewardImage->SetArt(ArtOf(*currency));
  RewardText->Set(AbbrevationUtility::AbbreviateNumber(reward.count));
  ShowStatus();
}

// Open means reached and not yet claimed. The button and the waiting sign both need it and differ
// on `isAsked`, so they can't show together, and both go once the reward is taken.
void StarMilestoneRewardElement::ShowStatus() {
  bool isOpen = CanBeCollected();
  glow->SetShown(isOpen);
  MilestoneBox->SetArt(isOpen ? "ui/tile-gold" : isReached ? "ui/tile-cream" : "ui/tile-sky");
  CollectButton->Object().SetShown(isOpen && !isAsked);
  waiting->SetShown(isOpen && isAsked);
  StatusImage->SetShown(reward.claimed);
  MilestoneAlpha->SetShown(!isReached);
  float opacity = reward.claimed ? kFaded : 1;
  RewardImage->SetOpacity(opacity);
  RewardText->SetOpacity(opacity);
}

void StarMilestoneRewardElement::CollectReward() {
  if (TellIfOffline()) return;
  EnergyExceededPopup::Ask(CurrencyFromWord(reward.type), Handler(this, &StarMilestoneRewardElement::Claim));
}

void StarMilestoneRewardElement::Claim() {
  // A second call before the answer does nothing, so an element has one claim out at a time. Show
  // leaves `isAsked` alone: milestones that are drawn again meanwhile don't bring the button back.
  if (std::exchange(isAsked, true)) return;
  ShowStatus();
  CityRequests::Instance()->ClaimStarMilestoneData(Level, Index, false,
                                                   [self = Ref(this)](const StarMilestoneRewards* granted) {
                                                     if (self) self->OnAnswer(granted);
                                                   });
}

void StarMilestoneRewardElement::OnAnswer(const StarMilestoneRewards* granted) {
  // Cleared for a refusal too: null leaves the reward open, and the button returns for another
  // try.
  isAsked = false;
  reward.claimed |= granted != nullptr;
  ShowStatus();
  auto currency = granted ? CurrencyFromWord(granted->type) : std::nullopt;
  if (!currency) return;
  StatusImage->SetScale(0);
  ScaleTo(*StatusImage, 1, kTicks).With(Ease::OutBack);
  Report(Level, *currency, granted->count);
  Money won = Money::Of(*currency, granted->count), given = Fitting(won);
  // Level and place make the name, as in "milestone 50 0", so the holds of two rewards stay apart.
  // The same name must reach either Release or the animation.
  std::string held = fmt::format("milestone {} {}", Level, Index);
  Of<Purse>().BookAndHold(held, given);
  if (!IsActive()) return Of<Purse>().Release(held);  // the player has gone on
  PlaySound(EGameSfx::COLLECT_BUTTON);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      held, won, RewardImage->Object().WorldPosition(), {}, given != won);
}

// --- A milestone ---

void MilestoneMarker::Show(const StarMilestoneData& milestone, int before, int stars) {
  bool isReached = milestone.starLevel <= stars;
  Object().SetName("milestone" + std::to_string(milestone.starLevel));
  MarkerText->Set(std::to_string(milestone.starLevel));
  ActiveObj->SetShown(isReached);
  NextPrizeImage->SetShown(!isReached && before <= stars);
  // At least 1, so that two milestones at the same level don't divide by zero.
  float way = float(std::max(1, milestone.starLevel - before));
  float part = std::clamp(float(stars - before) / way, 0.f, 1.f);
  // The first star on the way is seen, and so is the last one that is missing.
  bool isOnTheWay = part > 0 && part < 1;
  // With 60 stars between 50 and 75, `part` is 10/25 = 0.4 and the fill 0.34 + 0.4 * 0.32 = 0.468.
  // Untouched road stays at 0, finished road at 1.
  BrickUnit->SetFill(isOnTheWay ? kUnderStar + part * (1 - 2 * kUnderStar) : part);
  for (size_t i = 0; i < rewards.size(); ++i) {
    bool isThere = i < milestone.rewards.size();
    rewards[i]->Object().SetShown(isThere);
    if (isThere) rewards[i]->Show(milestone.starLevel, int(i), milestone.rewards[i], isReached);
  }
}

bool MilestoneMarker::HasRewardToCollect() const {
  // Elements beyond the milestone's rewards are hidden but keep what they held before, so they
  // must not count.
  return std::ranges::any_of(
      rewards, [](auto& reward) { return reward->Object().IsShown() && reward->CanBeCollected(); });
}
