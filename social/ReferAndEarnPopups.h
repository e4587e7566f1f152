#pragma once

#include "engine/ui/Button.h"
#include "social/ReferAndEarnData.h"

struct CRestErrorResponse;

// A friend has come through an invitation: both sides collect something for it.
class ReferAndEarnRewardPopup : public Component {
 public:
  TEMPLATE_FIELDS(BtnClaim, InventoryRewardIcon, ResourceRewardText, RewardInfoText1, RewardInfoText2,
                  userIdText)

 private:
  void OnCreate() override;
  void Show(const ReferNEReferalListData& referral);
  void ShowNext();
  void OnBack();
  void ClaimReward();
  void afterClaimReward();
  void OnClaimFailed(const CRestErrorResponse& why);

  referalPlayerData refaralData;  // the player's side
  std::string rRID;
  Ref<Button> BtnClaim;
  Ref<Image> InventoryRewardIcon;
  Ref<::Text> ResourceRewardText, RewardInfoText1, RewardInfoText2, userIdText;
};

// Only who has signed in can invite: others couldn't be found again.
class ReferAndEarnLoginPopup : public Component {
 public:
  TEMPLATE_FIELDS(BtnFbLogin, BtnGoogleLogin, FBreward, FBRewardImg)

 private:
  void OnCreate() override;
  Ref<Button> BtnFbLogin, BtnGoogleLogin;
  Ref<::Text> FBreward;
  Ref<Image> FBRewardImg;
};
