#pragma once

#include "engine/ui/Button.h"
#include "menu/MenuPage.h"

// The settings: the switches, the language, the accounts that the player signs in with, and the ways to
// everything around the game.
class SettingPopUp : public MenuPage {
 public:
  TEMPLATE_FIELDS(profilePic, playerName, playerID, versionText, Btnlogout, BtnDelete, BtnChangeLanguage,
                  BtnEdit, BtnHowToPlay, BtnFAQ, BtnSupport, BtnRateus, BtnShare, BtnMoregames, BtnFindFB,
                  BtnInsta, BtnTerms, BtnPrivacy, BtnPrivacyOpt)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void ShowPlayer();
  void ShowLogout();
  void LogoutClicked();
  void BtnAct_DeletAccount();

  void EditProfile();
  void ShareClicked();
  void Moregames();
  void PrivacyOptionClicked();

  Ref<Image> profilePic;
  Ref<::Text> playerName, playerID, versionText;
  Ref<Button> Btnlogout, BtnDelete, BtnChangeLanguage, BtnEdit, BtnHowToPlay, BtnFAQ, BtnSupport, BtnRateus,
      BtnShare, BtnMoregames, BtnFindFB, BtnInsta, BtnTerms, BtnPrivacy, BtnPrivacyOpt;
};
