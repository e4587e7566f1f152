#pragma once

#include "account/AccountPopups.h"

// Rewards for signing in with Facebook, and the choice between two accounts that a sign-in can lead to.

// Offers that reward instead of playing as a guest.
class LoginWithFb_PopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Guest, Btn_Fb, FBreward, FBRewardImg)

 protected:
  void OnCreate() override;
  virtual void BtnAct_Guest();
  virtual void BtnAct_Fb();

 private:
  Ref<Button> Btn_Guest, Btn_Fb;
  Ref<::Text> FBreward;
  Ref<Image> FBRewardImg;
};

// The same within the tutorial, to somebody who plays as a guest already.
class FTUELoginWithFb_PopUp : public LoginWithFb_PopUp {
 public:
  TEMPLATE_FIELDS_BESIDE(LoginWithFb_PopUp, Btn_Google)

 private:
  void OnCreate() override;
  void OnBack() override { BtnAct_Guest(); }
  void BtnAct_Guest() override;
  void BtnAct_Fb() override;
  void BtnAct_Google();
  void Offer(ELoginType provider);
  Ref<Button> Btn_Google;
};

// The reward itself, after the first sign-in with Facebook.
class FbLoginRewardPopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Ok, Text_RewardValue, Img_Icon)

 private:
  void OnCreate() override;
  void OnBack() override { collectReward(); }
  void collectReward();
  Ref<Button> Btn_Ok;
  Ref<::Text> Text_RewardValue;
  Ref<Image> Img_Icon;
};

// The chosen sign-in belongs to another player: which of the two shall play here?
class SwitchLogin_PopUp : public QuestionPopup {
  void OnEnable() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void BtnAct_Continue() override;
  void BtnAct_Cancel() override;
};
