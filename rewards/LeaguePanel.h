#pragma once

#include "engine/core/Singleton.h"

// The menu's screen RANKING. It shows one page at a time: the group during a season, the result between two,
// how to get into a league, and before all of these what was won.
class LeaguePanel : public Singleton<LeaguePanel> {
 public:
  // The page that fits how things stand.
  void OpenLeaderboard();
  void ShowRules() { Show(*RulesScreen); }
  void ShowRewards() { Show(*RewardsScreen); }
  static void GoHomeMenu();
  TEMPLATE_FIELDS(LoadingDataPanel, LeaderboardScreen, RankingScreen, RulesScreen, ResultScreen,
                  congratulationsScreen, RewardsScreen)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnChange();
  void Show(SceneObject& page);
  bool IsReading() const { return RulesScreen->IsShown() || RewardsScreen->IsShown(); }

  Ref<SceneObject> LoadingDataPanel, LeaderboardScreen, RankingScreen, RulesScreen, ResultScreen,
      congratulationsScreen, RewardsScreen;
};
