#pragma once

#include "engine/ui/Button.h"
#include "net/LoginTypes.h"

// The ways in: as a guest, or with an account from elsewhere.
class LoginScreen : public Component {
 public:
  // Shows the one of the scene that is played, or that of the menu.
  static void Open();
  // One way in at a time: the second would change whose login the first one is.
  static bool IsOnTheWayIn();
  TEMPLATE_FIELDS(BtnGuest, BtnFB, BtnGoogleLogins, BtnAppleSignIn, Note_Terms, FBreward, FBRewardImg,
                  TitleObj, MoscotObj, ButtonsObj, fbLoader, googleLoader, appleLoader)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void GuestLogin();
  void FaceBookLogin() { SignIn(ELoginType::FACEBOOK); }
  void GoogleLogin() { SignIn(ELoginType::GOOGLE); }
  void BtnAct_AppleSignIn() { SignIn(ELoginType::APPLE); }
  void SignIn(ELoginType provider);

  Ref<Button> BtnGuest, BtnFB, BtnGoogleLogins, BtnAppleSignIn, Note_Terms;
  Ref<::Text> FBreward;
  Ref<Image> FBRewardImg;
  Ref<SceneObject> TitleObj, MoscotObj, ButtonsObj;
  Ref<SceneObject> fbLoader, googleLoader, appleLoader;  // while the player is being signed in
};
