#include "match/XpAndLevelManager.h"

#include "app/AppManager.h"
#include "match/rules/Experience.h"
#include "net/PlayerProfile.h"

namespace {

const PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

}  // namespace

int XpAndLevelManager::CurrentLevel() const {
  return Profile().level;
}

int XpAndLevelManager::CurrentXpValues() const {
  return Profile().xp;
}

int XpAndLevelManager::CurrentLevelXpMaxValue() const {
  return Profile().xpmaxvalue;
}

int XpAndLevelManager::NextLevelXpValue() const {
  return ExperienceOf(CurrentLevel());
}
