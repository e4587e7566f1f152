#pragma once

#include "app/SinceTold.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "net/LoginTypes.h"

struct CRestResponse;

// Every token that the player captures online fills a chest, which stands on the home screen. The full one
// opens by itself, in its turn among the popups.
class KillChestManager : public Singleton<KillChestManager> {
 public:
  // It is full, and may be opened now.
  static bool IsDue();
  // Fetches what is in the full chest, and shows it.
  void GetRewardInfo();
  TEMPLATE_FIELDS(chestBtn, killText, fillBar, endEventTime, countDownTimeText)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  static void OnTap();
  void OnSocket(SOCKET_STATE state);
  void ShowKillCount();
  void GetServerTime();
  void ServerResponse(const std::string& answer);
  void ShowReward(const CRestResponse& reply);
  void End();

  int64_t untilEnd = 0;  // of the event, in milliseconds from sinceTold on; below 0 when it was over
  SinceTold sinceTold;
  Ref<Button> chestBtn;
  Ref<::Text> killText, countDownTimeText;
  Ref<Image> fillBar;
  Ref<SceneObject> endEventTime;
};

// What the chest can hold, and how full it is.
class KillChestInfoScreen : public Component {
 public:
  TEMPLATE_FIELDS(ok, chestKillCount, coinsRewardText, gemsRewardText, energyRewardText, chestKillProgressBar)

 private:
  void OnCreate() override;
  void OnEnable() override;

  Ref<Button> ok;
  Ref<::Text> chestKillCount, coinsRewardText, gemsRewardText, energyRewardText;
  Ref<Image> chestKillProgressBar;
};
