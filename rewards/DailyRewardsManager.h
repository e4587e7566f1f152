#pragma once

#include <vector>

#include "account/LoginRecords.h"
#include "app/ScreenLinker.h"
#include "engine/ui/Button.h"
#include "net/Purse.h"

// One kind of reward with its amount, small.
class RewardPrefabScript : public Component {
 public:
  void SetInfo(const char* art, int amount);
  TEMPLATE_FIELDS(icon, Value)

 private:
  Ref<Image> icon;
  Ref<::Text> Value;
};

// One day of the calendar.
class RewardBox : public Component {
 public:
  void SetDay(const LoginReward& day, int today);
  // Its reward is on its way; answers from where.
  Vec2 Collect();
  std::string cell;  // the template of a small reward
  TEMPLATE_FIELDS(cell, face, txtDay, icon, Parent, imgSelectedBox, Mask)
  OPTIONAL_FIELDS(Value, coin)

 private:
  Ref<Image> face, icon;
  Ref<::Text> txtDay, Value;  // the coins; without it they stand among the others
  Ref<SceneObject> Parent, imgSelectedBox, Mask, coin;
};

// A chest on the way through the weeks.
class ChestBox : public Component {
 public:
  void SetChestBox(int unlockAtDay, int day);
  TEMPLATE_FIELDS(txtDay, reached)

 private:
  Ref<::Text> txtDay;
  Ref<SceneObject> reached;
};

// How far the player has come: each week ends with a chest, and after the last one all begins anew.
class ChestBoxesGroup : public Component {
 public:
  void SetData(int day, int days);
  void GoTo(int day);  // before the player's eyes
  TEMPLATE_FIELDS(dayProgress, chestBoxes)

 private:
  void SetChestBoxes(int day);

  int days = 1;
  Ref<Image> dayProgress;
  std::vector<Ref<ChestBox>> chestBoxes;
};

// The day's first login: a week of rewards, and today's to collect with a tap anywhere. The server has booked
// it already; the purse holds it until it flies.
class DailyRewardsManager : public Component {
 public:
  TEMPLATE_FIELDS(title, rewardBoxes, weeks, figure, touch, btnCollect)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void ClaimClicked();
  void ClaimReward();
  void OpenChest(const LoginReward& today, const Money& won);
  void OnLanded();
  void End();

  int currDay = 0;
  bool firstTap = false, hasNext = false;
  Ref<::Text> title;
  std::vector<Ref<RewardBox>> rewardBoxes;
  Ref<ChestBoxesGroup> weeks;
  Ref<SceneObject> figure;
  Ref<Button> touch, btnCollect;
};
