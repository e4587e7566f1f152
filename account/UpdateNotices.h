#pragma once

#include <string>

#include "app/config/NewPopupOrderConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "net/RestAPI.h"

// "1.0.9" is older than "1.0.10".
bool IsOlderVersion(const std::string& version, const std::string& than);

// What there is to tell of a version: its picture or the mascot, its reward, and what has changed.
class VersionNews : public Component {
 public:
  TEMPLATE_FIELDS(notes, appVersion, appversiondefault, rewardAmount, gemsObj, mascotObj, mainBg, loaderObj)
  void Show(const UpdateInfo& info);
  void ShowReward(int gems);

 private:
  void AddNote(const std::string& note);
  void OnPicture(std::shared_ptr<const Art> picture);

  bool hasPicture = false;
  Ref<Scroll> notes;
  Ref<SceneObject> gemsObj, mascotObj, loaderObj;
  Ref<::Text> appVersion, appversiondefault, rewardAmount;
  Ref<Image> mainBg;
};

// The notices about the app's own version: it must be updated, it could be, it has been.
class AppUpdateNotice : public Component {
 public:
  POPUPORDER kind = POPUPORDER::SoftUpdate;
  TEMPLATE_FIELDS(kind, news)
  OPTIONAL_FIELDS(updateBtn, laterBtn)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OnUpdate();
  void OnLater();
  void Claim(const UpdateInfo& info);
  void OnClaimed(const CRestResponse& reply);
  void OnNotClaimed();

  std::string storeURL;
  Ref<VersionNews> news;
  Ref<Button> updateBtn, laterBtn;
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
