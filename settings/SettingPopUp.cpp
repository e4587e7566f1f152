/*
 * Fills the settings popup and connects its buttons to the rest of the game. OnCreate adds the
 * handlers once, while OnEnable brings the shown values up to date at each showing. Many buttons
 * need the network, and they ask TellIfOffline first and do nothing more if it returns true. The
 * login events call the same ShowPlayer and ShowLogout as OnEnable, so both ways lead to the same
 * display.
 */
#include "settings/SettingPopUp.h"

#include "account/AccountDeleteHandler.h"
#include "account/ContactUsScreen.h"
#include "account/LoginManager.h"
#include "ads/mediation/AdController.h"
#include "app/Brag.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/PlayerPictures.h"
#include "app/PrivacyPolicy.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "app/UrlLink.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "phone/ShareSheet.h"
#include "phone/WebView.h"

COMPONENT(SettingPopUp);

namespace {

const StartConfig& Config() {
  return TheConfig().start;
}

}  // namespace

void SettingPopUp::OnCreate() {
  // Takes the handler as it is, with or without a capture, and ties it to this popup.
  auto on = [this](Ref<Button>& button, auto call) { button->onClick += HandlerOf<>(this, call); };
  on(Btnlogout, [this] { LogoutClicked(); });
  on(BtnDelete, [this] { BtnAct_DeletAccount(); });
  on(BtnEdit, [this] { EditProfile(); });
  // No test for a connection here, as with the other buttons that only open a screen or popup of
  // the game.
  on(BtnChangeLanguage, [] { ScreenFlow::Instance()->ShowPopup(EPopup::CHANGE_LANGUAGE_POPUP); });

  on(BtnHowToPlay, [] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::HOWTOPLAY); });
  on(BtnSupport, [] { ContactUsScreen::Open(ContactUsScreen::PopUpAt::Compose); });
  on(BtnRateus, [] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::RATEUS); });
  on(BtnShare, [this] { ShareClicked(); });
  on(BtnMoregames, [this] { Moregames(); });
  // Takes a function and not a string, so that the address is read from the configuration at the
  // click and not when the popup is made. The lambdas passed in must capture nothing, or they
  // wouldn't convert to a function pointer.
  auto page = [&](Ref<Button>& button, std::string (*address)()) {
    on(button, [address] {
      if (!TellIfOffline()) Of<WebView>().Show(address());
    });
  };
  page(BtnFAQ, [] { return Config().faq_page_url; });
  page(BtnFindFB, [] { return Config().facebook_page_url; });
  page(BtnInsta, [] { return Config().instagram_page_url; });
  page(BtnTerms, [] { return std::string(UrlLink::termsOfService); });
  on(BtnPrivacy, [] {
    if (!TellIfOffline()) ShowPrivacyPolicy();
  });
  on(BtnPrivacyOpt, [this] { PrivacyOptionClicked(); });

  // A login or a new profile can arrive while the popup is open, when OnEnable wouldn't run again.
  LoginManager::Instance()->onLoginSuccessfully += Handler(this, &SettingPopUp::ShowLogout);
  LoginManager::Instance()->onProfile += Handler(this, &SettingPopUp::ShowPlayer);
}

void SettingPopUp::OnEnable() {
  ShowPlayer();
  std::string version = Of<Device>().version;
  // Cuts off everything from the first underscore: "1.4.2_77" becomes "v1.4.2". Without one, find
  // gives npos and substr keeps the whole version.
  versionText->SetTerm("185", {"v" + version.substr(0, version.find('_'))});
  BtnPrivacyOpt->Object().SetShown(AdController::Instance()->canShowPrivacyOptionsBtn);
  BtnDelete->Object().SetShown(Config().ProfileDeleteBtn);
  ShowLogout();
}

// --- Accounts ---

void SettingPopUp::ShowPlayer() {
  SetPlayerProfilePic(*profilePic);
  playerName->Set(ThePlayer().Name.Get());
  playerID->SetTerm("settings.player-id", {ThePlayer().playerId});
}

// For a guest the button stays visible but can't be used.
void SettingPopUp::ShowLogout() {
  Btnlogout->SetUsable(ThePlayer().LoginType != ELoginType::GUEST);
}

void SettingPopUp::LogoutClicked() {
  if (!TellIfOffline()) AccountDeleteHandler::Instance()->LogoutClicked();
}

void SettingPopUp::BtnAct_DeletAccount() {
  if (!TellIfOffline()) ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELREQ);
}

// --- Around the game ---

void SettingPopUp::EditProfile() {
  if (!TellIfOffline()) ScreenFlow::Instance()->ShowScreen(EMenuScreens::EDITPROFILE);
}

void SettingPopUp::ShareClicked() {
  if (TellIfOffline()) return;
  auto texts = LocalizationManager::Instance();
  // The link is put into the translated text before the share sheet gets it, so the message is in
  // the player's language.
  Of<ShareSheet>().Share(Fill(texts->GetTerm("settings.shared"), ShareLink('2')));
  ToastManager::Instance()->ShowToast(texts->GetTerm("private.copied"));
}

void SettingPopUp::Moregames() {
  if (TellIfOffline()) return;
  // The music stops before the page opens, and PlayMusic is handed to Show to bring it back. If
  // Show returns false, it is started again right here, or the game would stay silent.
  SoundManager::Instance()->StopBackgroundMusic();
  if (!Of<WebView>().Show(Config().moregames_url, Settings::PlayMusic)) Settings::PlayMusic();
}

void SettingPopUp::PrivacyOptionClicked() {
  if (!TellIfOffline()) AdController::Instance()->onClickPrivacyOptions();
}
