/*
 * Answers each question about level and experience from the current player profile, and keeps no
 * copy of it between calls.
 */
#include "match/XpAndLevelManager.h"

#include "match/rules/Experience.h"
#include "net/PlayerProfile.h"

int XpAndLevelManager::CurrentLevel() const {
  return ThePlayer().level;
}

int XpAndLevelManager::CurrentXpValues() const {
  return ThePlayer().xp;
}

int XpAndLevelManager::CurrentLevelXpMaxValue() const {
  return ThePlayer().xpData.cumulative_xp;
}

int XpAndLevelManager::NextLevelXpValue() const {
  return ExperienceOf(CurrentLevel());
}
