#pragma once

#include <string>

#include "app/config/NewPopupOrderConfig.h"
#include "engine/ui/Button.h"
#include "net/RestAPI.h"

// "1.0.9" is older than "1.0.10".
bool IsOlderVersion(const std::string& version, const std::string& than);

// The notices about the app's own version: it must be updated, it could be, it has been.
class AppUpdateNotice : public Component {
 public:
  POPUPORDER kind = POPUPORDER::SoftUpdate;
  TEMPLATE_FIELDS(kind, notes, appversiondefault)
  OPTIONAL_FIELDS(updateBtn, laterBtn, rewardAmount, gemsObj)

 private:
  void OnCreate() override;
  void OnUpdate();
  void OnLater();
  void ClaimReward();
  void OnClaimed(const CRestResponse& reply);
  void OnNotClaimed(const CRestErrorResponse&) {}
  void ShowReward(int gems);

  Ref<Button> updateBtn, laterBtn;
  Ref<SceneObject> notes, gemsObj;
  Ref<::Text> appversiondefault, rewardAmount;
  std::string storeLink;
};

// The servers are under maintenance.
class AppUnderMaintenance : public Component {
 public:
  TEMPLATE_FIELDS(playerName, configInfo, closeBtn)

 private:
  void OnCreate() override;
  void OnClose();
  Ref<::Text> playerName, configInfo;
  Ref<Button> closeBtn;
};
