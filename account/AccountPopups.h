#pragma once

#include "app/ScreenLinker.h"
#include "engine/ui/Button.h"
#include "net/RestAPI.h"

// What tells players about the state of their account and lets them act on it.

class AccountPopup : public Component {
 protected:
  void Close();
  void OnCreate() override;
  // The back key, which reaches these popups themselves.
  virtual void OnBack() { Close(); }
  static void Refuse();
};

// One that speaks of the account's deletion: as long as it stands, other notices about the account wait.
class DeletionPopup : public AccountPopup {
 protected:
  void OnCreate() override;
  void Close();
};

// Asks whether to go on. The back key says no.
class QuestionPopup : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Continue, Btn_Cancel)

 protected:
  void OnCreate() override;
  void OnBack() override { BtnAct_Cancel(); }
  virtual void BtnAct_Continue() = 0;
  virtual void BtnAct_Cancel() = 0;

 private:
  Ref<Button> Btn_Continue, Btn_Cancel;
};

// Asks the server to delete the account.
class AccountDeletePopup : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Delete, Btn_Later)

 private:
  void OnCreate() override;
  void BtnAct_Delete();
  void OnAccepted(const CRestResponse& reply);
  Ref<Button> Btn_Delete, Btn_Later;
};

// The deletion is under way and can still be taken back.
class AccountDeletionInProgressPopUP : public DeletionPopup {
 public:
  TEMPLATE_FIELDS(Btn_Revoke, Btn_Close)

 private:
  void OnCreate() override;
  void OnBack() override { Refuse(); }
  void BtnAct_Revoke();
  void BtnAct_Close();
  Ref<Button> Btn_Revoke, Btn_Close;
};

class AccountRevokedPopUp : public DeletionPopup {
 public:
  TEMPLATE_FIELDS(Btn_Ok)

 private:
  void OnCreate() override;
  void OnBack() override;
  Ref<Button> Btn_Ok;
};

// The server has blocked the player: the rules can be read, and we can be asked.
class BlockPlayerScript : public AccountPopup {
 public:
  TEMPLATE_FIELDS(termsOfuseBtn, contactBtn, closeBtn)

 protected:
  void OnCreate() override;
  virtual void OnClose() { Close(); }

 private:
  void OnTerms();
  void OnContact();
  Ref<Button> termsOfuseBtn, contactBtn, closeBtn;
};

// The same for an account that can't be used at all: the way out leads to the login.
class AccountBlockedDelPopUp : public BlockPlayerScript {
  void OnCreate() override;
  void OnBack() override { Refuse(); }
  void OnClose() override;
};

// The account gets a second way of signing in.
class AccountLinked_PopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(descriptionText, Btn_Continue)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnBack() override;
  void BtnAct_Continue();
  Ref<::Text> descriptionText;
  Ref<Button> Btn_Continue;
};
