/*
 * Answers from the milestones and the player's stars what is reached, what is waiting and what
 * comes next. Nothing is stored, so the answers follow both at once.
 */
#include "city/StarMilestones.h"

#include <algorithm>

#include "net/PlayerProfile.h"

namespace {
// 0 as well before the player's profile has come.
int Stars() {
  return std::max(0, ThePlayer().stars);
}
}  // namespace

int StarMilestones::Waiting() const {
  int stars = Stars();
  int64_t waiting = 0;
  for (auto& milestone : StarMilestone.data)
    if (milestone.starLevel <= stars)
      waiting += std::ranges::count(milestone.rewards, false, &StarMilestoneRewards::claimed);
  return int(waiting);
}

const StarMilestoneData* StarMilestones::Next() const {
  // Takes the first match in list order, so levels must ascend. A level equal to the stars counts
  // as reached. The pointer leads into `data` and doesn't outlive a change of it.
  auto next = std::ranges::find_if(
      StarMilestone.data, [stars = Stars()](auto& milestone) { return milestone.starLevel > stars; });
  return next == StarMilestone.data.end() ? nullptr : &*next;
}

std::string StarMilestones::WayToNext() const {
  auto next = Next();
  return std::to_string(Stars()) + (next ? "/" + std::to_string(next->starLevel) : "");
}

float StarMilestones::PartOfWay() const {
  auto next = Next();
  // Measured from zero stars: 58 of 75 gives about 0.77. The next level is above the stars, hence
  // at least 1, and never divides by zero.
  return next ? float(Stars()) / float(next->starLevel) : 1;
}

bool StarMilestones::StarMilestoneRewrdAvailable(const std::string& type) const {
  int stars = Stars();
  for (auto& milestone : StarMilestone.data) {
    if (stars < milestone.starLevel) continue;
    for (auto& reward : milestone.rewards)
      if (!reward.claimed && reward.type == type) return true;
  }
  return false;
}
