#include "account/AccountPopups.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "app/GameConfig.h"
#include "app/PreferenceKeys.h"
#include "app/PrivacyPolicy.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

// The first word to a new player, who then plays as a guest.
class Welcome_PopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(btnConfirm, btnClose, btnPrivacy)

 private:
  void OnCreate() override {
    AccountPopup::OnCreate();
    btnConfirm->onClick += Handler(this, &Welcome_PopUp::OnClickConfirmButton);
    btnClose->onClick += Handler(this, &Welcome_PopUp::OnClickConfirmButton);
    btnPrivacy->onClick += {this, ShowPrivacyPolicy};
  }
  void OnClickConfirmButton();

  Ref<Button> btnConfirm, btnClose, btnPrivacy;
};
COMPONENT(Welcome_PopUp);

void Welcome_PopUp::OnClickConfirmButton() {
  auto& store = Of<Device>().Protected();
  bool isNew = !store.Has(MyGamePrefs::WelcomePopUp);
  store.Set(MyGamePrefs::WelcomePopUp, "true");
  Close();
  // Who knows it already may choose how to sign in.
  if (!isNew && TheConfig().login.show_login == 1) return LoginScreen::Open();
  ThePlayer().LoginType = ELoginType::GUEST;
  LoginManager::Instance()->LoginClicked();
}
