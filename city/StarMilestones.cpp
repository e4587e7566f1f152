#include "city/StarMilestones.h"

#include <algorithm>

#include "app/AppManager.h"
#include "net/PlayerProfile.h"

namespace {
int Stars() {
  return AppManager::Instance()->playerProfile->stars;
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
  auto next = std::ranges::find_if(
      StarMilestone.data, [stars = Stars()](auto& milestone) { return milestone.starLevel > stars; });
  return next == StarMilestone.data.end() ? nullptr : &*next;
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
