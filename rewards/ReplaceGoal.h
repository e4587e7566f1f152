#pragma once

#include "engine/ui/Button.h"

// Offers another goal instead of one: twice for a video in each place, then for gems.
class ReplaceGoal : public Component {
 public:
  void Open(int place);
  // The goals are known anew: one that has gone, at midnight, isn't asked about any more.
  void OnGoals();
  void closePopup();
  // The goal there has been swapped for a video.
  static void increaseWatchcount(int place);
  TEMPLATE_FIELDS(panel, GoalPanel, GoalIcon, HeaderText, ReplaceWithGemsBtn, ReplaceWithWatchBtn, CloseBtn,
                  Txt_GemsCount)

 private:
  void OnCreate() override;
  void replaceGoalwithGems();
  void replaceGoalWithWatchVideo();
  static std::string Counter(int place) { return "watchCount" + std::to_string(place); }

  int goalToReplace = 0, shownGoal = 0;  // its place, and the server's id
  Ref<SceneObject> panel;
  Ref<Button> ReplaceWithGemsBtn, ReplaceWithWatchBtn, CloseBtn;
  Ref<Image> GoalPanel, GoalIcon;
  Ref<::Text> HeaderText, Txt_GemsCount;
};
