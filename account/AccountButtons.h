#pragma once

#include "engine/ui/Button.h"
#include "net/LoginTypes.h"

// Signs in with Facebook, Google or Apple, or out again, wherever the menu offers it:
// <use template="AccountButtons"/>.
class AccountButtons : public Component {
 public:
  TEMPLATE_FIELDS(BtnLoginFB, BtnGoogleLogin, BtnAppleSignIn)

 private:
  struct Way;
  static const Way ways[];
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void SignInOrOut(ELoginType provider);

  Ref<Button> BtnLoginFB, BtnGoogleLogin, BtnAppleSignIn;
};
