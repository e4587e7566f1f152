#include "city/StarMilestones.h"

#include "app/AppManager.h"
#include "net/PlayerProfile.h"

bool StarMilestones::StarMilestoneRewrdAvailable(const std::string& type) const {
  int stars = AppManager::Instance()->playerProfile->stars;
  for (auto& milestone : StarMilestone.data) {
    if (stars < milestone.starLevel) continue;
    for (auto& reward : milestone.rewards)
      if (!reward.claimed && reward.type == type) return true;
  }
  return false;
}
