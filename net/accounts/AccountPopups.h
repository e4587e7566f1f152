#pragma once

#include "app/ScreenLinker.h"
#include "engine/ui/Button.h"
#include "net/RestAPI.h"

// What tells players about the state of their account and lets them act on it.

class AccountPopup : public Component {
 protected:
  void Close();
  // Says what is missing when there is none.
  static bool HasConnection();
  void OnCreate() override;
  // The back key, which reaches these popups themselves.
  virtual void OnBack() { Close(); }
  static void Refuse();
};

// Asks the server to delete the account.
class AccountDeletePopup : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Delete, Btn_Later)

 private:
  void OnCreate() override;
  void BtnAct_Delete();
  void OnAccepted(const CRestResponse& reply);
  void OnFailed(const CRestErrorResponse& reply);
  Ref<Button> Btn_Delete, Btn_Later;
};

// The deletion is under way and can still be taken back.
class AccountDeletionInProgressPopUP : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Revoke, Btn_Close)

 private:
  void OnCreate() override;
  void OnBack() override { Refuse(); }
  void BtnAct_Revoke();
  void BtnAct_Close();
  void OnRevoked(const CRestResponse& reply);
  void OnRefused(const CRestErrorResponse& reply);
  Ref<Button> Btn_Revoke, Btn_Close;
};

class AccountRevokedPopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Ok)

 private:
  void OnCreate() override;
  void OnBack() override;
  Ref<Button> Btn_Ok;
};

class AccountBlockedDelPopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(termsOfuseBtn, contactBtn, closeBtn)

 private:
  void OnCreate() override;
  void OnBack() override { Refuse(); }
  void OnTerms();
  void OnContact();
  void OnClose();
  Ref<Button> termsOfuseBtn, contactBtn, closeBtn;
};

// The account gets a second way of signing in.
class AccountLinked_PopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Continue)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void BtnAct_Continue();
  Ref<Button> Btn_Continue;
};

// The chosen sign-in belongs to another player: which of the two shall play here?
class SwitchLogin_PopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Continue, Btn_Cancel)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void OnBack() override { BtnAct_Cancel(); }
  void BtnAct_Continue();
  void BtnAct_Cancel();
  Ref<Button> Btn_Continue, Btn_Cancel;
};

// The account plays on another device now: here again, or not?
class DisconnectePopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Continue, Btn_Cancel)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnBack() override { BtnAct_Cancel(); }
  void BtnAct_Continue();
  void BtnAct_Cancel();
  void ResponceExecuteCallback(const std::string& answer);
  Ref<Button> Btn_Continue, Btn_Cancel;
};

// The server has ended the session.
class AutoLogOut_PopUp : public Component {
 public:
  TEMPLATE_FIELDS(Btn_Continue)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void BtnAct_Continue();
  Ref<Button> Btn_Continue;
};

// Offers a reward for signing in with Facebook instead of playing as a guest.
class LoginWithFb_PopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Guest, Btn_Fb, FBreward, FBRewardImg)

 private:
  void OnCreate() override;
  void BtnAct_Guest();
  void BtnAct_Fb();
  Ref<Button> Btn_Guest, Btn_Fb;
  Ref<::Text> FBreward;
  Ref<Image> FBRewardImg;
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
