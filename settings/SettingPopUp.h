#pragma once

#include "engine/ui/Button.h"
#include "net/LoginTypes.h"
#include "settings/MenuPage.h"

// The settings: the switches, the language, the accounts that the player signs in with, and the ways to
// everything around the game.
class SettingPopUp : public MenuPage {
 public:
  TEMPLATE_FIELDS(profilePic, playerName, playerID, versionText, facebookLabel, googleLabel, appleLabel,
                  facebookOn, googleOn, appleOn, BtnLoginFB, BtnGoogleLogin, BtnAppleSignIn, Btnlogout,
                  BtnDelete, BtnChangeLanguage, BtnEdit, BtnHowToPlay, BtnFAQ, BtnSupport, BtnRateus,
                  BtnShare, BtnMoregames, BtnFindFB, BtnInsta, BtnTerms, BtnPrivacy, BtnPrivacyOpt)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void ShowAccounts();
  void SignInOrOut(ELoginType provider);
  void LogoutClicked();
  void BtnAct_DeletAccount();

  void EditProfile();
  void ShareClicked();
  void Moregames();
  void PrivacyOptionClicked();

  Ref<Image> profilePic;
  Ref<::Text> playerName, playerID, versionText, facebookLabel, googleLabel, appleLabel;
  Ref<SceneObject> facebookOn, googleOn, appleOn;
  Ref<Button> BtnLoginFB, BtnGoogleLogin, BtnAppleSignIn, Btnlogout, BtnDelete, BtnChangeLanguage, BtnEdit,
      BtnHowToPlay, BtnFAQ, BtnSupport, BtnRateus, BtnShare, BtnMoregames, BtnFindFB, BtnInsta, BtnTerms,
      BtnPrivacy, BtnPrivacyOpt;
};
