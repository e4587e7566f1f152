#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "rewards/DailyGoal.h"
#include "rewards/ReplaceGoal.h"

struct ClaimedGoal;
enum class SOCKET_STATE;

// The day's goals, the chest that their stars fill, and the time until the next ones. It stands in the menu
// and on the map.
class DailyGoalUI : public Singleton<DailyGoalUI> {
 public:
  static constexpr int kOnMap = 4;                         // its place among the map's screens
  static constexpr const char* kHeldChest = "goal chest";  // what is in it, in the purse until it flies

  // What its cells are tapped for, by their places.
  void CollectReward(int place);
  void ReplaceGoal(int place);
  // Another goal instead of that one, for gems or for a video that was watched.
  void Swap(int place, int gems);

  TEMPLATE_FIELDS(GoalsObj, DailyMilestoneFillBar, DailyMilestoneFillText, TimerText, chest, chestDone,
                  chestInfoBtn, raysVFXObj, starTrans1, ReplaceGoalPopup)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnSocket(SOCKET_STATE state);
  void fetchGoals();  // shows them, as the server answered last
  // What the player has asked for, one request at a time, then the next goals in the places of claimed ones.
  void AskNext();
  void AskForReward();
  void OnClaimed(const ClaimedGoal& won);
  void AskForSwap();
  void OnReplaced();
  void AskForNewGoals();
  void setMilestoneSlider();
  void ShowChest();
  void OnChestCollected();
  void OpenChestInfo();
  void ShowTimer();

  bool isRewarding = false, playStarfillSFX = false;
  std::vector<int> toClaim;  // goals by the server's ids, until it has answered
  struct {
    int place = -1, goal = 0, gems = 0, tries = 0;  // the goal by the server's id; 0 when none is asked for
  } swap;
  int triesToClaim = 0, triesForNext = 0;
  double asksAgainAt = 0;

  std::vector<Ref<DailyGoal>> GoalsObj;
  Ref<SceneObject> raysVFXObj, starTrans1, chestDone;
  Ref<Image> DailyMilestoneFillBar, chest;
  Ref<::Text> DailyMilestoneFillText, TimerText;
  Ref<Button> chestInfoBtn;
  Ref<::ReplaceGoal> ReplaceGoalPopup;
};

// The way to the goals from the map, with how many can be collected.
class GoalsButton : public Component {
 private:
  void OnCreate() override;
  void OnEnable() override;
  static void Open();
  void ShowBadge();
};
