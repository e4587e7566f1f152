/*
 * Draws the card of one daily goal: its kind, progress, reward and the buttons that fit its state.
 * Init gets the goal and its place, and either shows it at once or turns the card over when
 * another goal takes the place. Going to the goal is handled from here, while replacing and
 * collecting are passed to DailyGoalUI with the place. Collecting runs from OnCollect through
 * EnergyExceededPopup to CollectReward, which hides the buttons until the goal is shown again.
 */
#include "rewards/DailyGoal.h"

#include <fmt/format.h>

#include "app/AbbrevationUtility.h"
#include "app/ConfiguredWords.h"
#include "app/TellIfOffline.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/EnergyExceededPopup.h"
#include "rewards/DailyGoalUI.h"
#include "rewards/GoalRoads.h"
#include "rewards/Goals.h"

COMPONENT(DailyGoal);

namespace {

constexpr double kTurnsAway = 0.16, kTurnsUp = 0.32;

struct Look {
  const char *icon, *tile;
};
Look LookOf(GoalType type) {
  switch (type) {
    using enum GoalType;
    case Build:
    case BuildMore:
      return {"icons/hammer", "ui/tile-rose"};
    case Play:
      return {"dice/face-6", "ui/tile-sky"};
    case Win:
      return {"icons/trophy", "ui/tile-green"};
    case Capture:
      return {"icons/sword", "ui/tile-rose"};
    case WinAgainstThree:
      return {"icons/crown", "ui/tile-violet"};
    case PlayWithFriends:
      return {"icons/friends", "ui/tile-violet"};
    case Bank:
      return {"icons/bank", "ui/tile-sky"};
    case Raid:
    case Ship:
      return {"icons/ship", "ui/tile-sky"};
    case Police:
      return {"icons/police", "ui/tile-green"};
    case Video:
    case MoreVideos:
      return {"icons/video", "ui/tile-rose"};
    case Spin:
    case MoreSpins:
      return {"icons/wheel", "ui/tile-violet"};
  }
  // For numbers that match none of the cases: ShowKind casts goal.type without checking it.
  return {"icons/goals", "ui/tile-green"};
}

}  // namespace

void ShowKind(const Goal& goal, Image& tile, Image& icon, Text& name) {
  auto look = LookOf(GoalType(goal.type));
  tile.SetArt(look.tile);
  icon.SetArt(look.icon);
  name.Set(ConfiguredWords(goal.name));
}

void DailyGoal::OnCreate() {
  dailyGoalCollectButton->onClick += Handler(this, &DailyGoal::OnCollect);
  // Reads `shown` when pressed, so after a replacement it leads to the new goal.
  dailyGoalProceedButton->onClick += {this, [this] { GoToGoal(shown); }};
  resetGoalBtn->onClick += {this, [this] { DailyGoalUI::Instance()->ReplaceGoal(place); }};
}

// It may be hidden while it turns over.
void DailyGoal::OnDisable() {
  // A turn that is broken off would leave the face flattened, so its scale is put back for the
  // next time the card is seen.
  Of<Tweens>().Kill(*face);
  face->SetScale(1);
}

void DailyGoal::Init(const Goal& goal, int at) {
  place = at;
  // An id of 0 means that nothing has been shown yet. The first goal and news of the same goal
  // appear without a turn; only a different id turns the card.
  bool isOther = shown.id && shown.id != goal.id;
  shown = goal;
  if (isOther)
    Run(TurnOver());
  else
    Show();
}

Routine DailyGoal::TurnOver() {
  co_await ScaleTo(*face, {1, 0}, kTurnsAway).With(Ease::InQuad);
  // The face has no height at this moment, so the change of contents can't be seen.
  Show();
  co_await ScaleTo(*face, {1, 1}, kTurnsUp).With(Ease::OutBack);
}

void DailyGoal::Show() {
  ShowKind(shown, *GoalPanel, *GoalIcon, *HeaderText);
  // More than the target isn't shown: 7 of 5 reads "5 / 5" and fills the bar.
  int done = std::min(shown.targetAchieved, shown.target);
  dailyGoalFilltext->Set(fmt::format("{} / {}", done, shown.target));
  // A target of 0 counts as a full bar and spares the division; 3 of 4 gives 0.75.
  float part = shown.target > 0 ? float(done) / float(shown.target) : 1;
  goalSlider->SetFill(part);
  fullSlider->SetShown(IsReached(shown));
  StarValueText->Set(std::to_string(shown.stars));
  // A number that is no currency leaves the icon as it was.
  if (auto currency = CurrencyFromNumber(shown.rewards.type)) RewardIcon->SetArt(ArtOf(*currency));
  dailyGoalRewardValuetext->Set(AbbrevationUtility::AbbreviateNumber(shown.rewards.value));
  ActivateButtons();
}

void DailyGoal::ActivateButtons() {
  // One of three states: still open, with the buttons to go there and to replace it; reached but
  // not claimed, with the button to collect; or claimed, with no button at all. Claimed wins over
  // reached.
  bool isReached = IsReached(shown), isOpen = !isReached && !shown.goalClaimed;
  // Ends what Wait began, so showing the goal again also brings the buttons back.
  waiting->Hide();
  reached->SetShown(isReached && !shown.goalClaimed);
  claimed->SetShown(shown.goalClaimed);
  dailyGoalCollectButton->Object().SetShown(isReached && !shown.goalClaimed);
  dailyGoalProceedButton->Object().SetShown(isOpen);
  // This one goal is recognised by its name and can't be replaced; changing the name in the
  // configuration would bring the button back.
  resetGoalBtn->Object().SetShown(isOpen && shown.name != "Collect 20 City Stars");
}

void DailyGoal::Wait() {
  for (auto& button : {dailyGoalCollectButton, dailyGoalProceedButton, resetGoalBtn}) button->Object().Hide();
  waiting->Show();
}

void DailyGoal::OnCollect() {
  if (TellIfOffline()) return;
  EnergyExceededPopup::Ask(CurrencyFromNumber(shown.rewards.type), Handler(this, &DailyGoal::CollectReward));
}

void DailyGoal::CollectReward() {
  // Before the reward is asked for, so that a second press can't ask for it again meanwhile.
  Wait();
  DailyGoalUI::Instance()->CollectReward(place);
}
