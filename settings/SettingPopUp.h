#pragma once

#include "engine/ui/Button.h"
#include "net/LoginTypes.h"
#include "settings/MenuPage.h"

// The settings: five switches, the language, the accounts that the player signs in with, and the ways to
// everything around the game.
class SettingPopUp : public MenuPage {
 public:
  TEMPLATE_FIELDS(switches, profilePic, playerName, playerID, versionText, language, facebookLabel,
                  googleLabel, appleLabel, facebookOn, googleOn, appleOn, BtnLoginFB, BtnGoogleLogin,
                  BtnAppleSignIn, Btnlogout, BtnDelete, BtnChangeLanguage, BtnEdit, BtnHowToPlay, BtnFAQ,
                  BtnSupport, BtnRateus, BtnShare, BtnMoregames, BtnFindFB, BtnInsta, BtnTerms, BtnPrivacy,
                  BtnPrivacyOpt)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void Toggle(size_t index);
  void ShowSwitch(size_t index);

  void ShowAccounts();
  void SignInOrOut(ELoginType provider);
  void LogoutClicked();
  void BtnAct_DeletAccount();

  void EditProfile();
  void ShareClicked();
  void Moregames();
  void PrivacyOptionClicked();

  std::vector<Ref<Button>> switches;  // in the order of kSwitches
  Ref<Image> profilePic;
  Ref<::Text> playerName, playerID, versionText, language, facebookLabel, googleLabel, appleLabel;
  Ref<SceneObject> facebookOn, googleOn, appleOn;
  Ref<Button> BtnLoginFB, BtnGoogleLogin, BtnAppleSignIn, Btnlogout, BtnDelete, BtnChangeLanguage, BtnEdit,
      BtnHowToPlay, BtnFAQ, BtnSupport, BtnRateus, BtnShare, BtnMoregames, BtnFindFB, BtnInsta, BtnTerms,
      BtnPrivacy, BtnPrivacyOpt;
};
