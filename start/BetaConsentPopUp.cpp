#include "account/AccountPopups.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "start/SplashScreenController.h"

// Whoever plays a version that isn't finished should know it. Who agrees is welcomed, who only closes it
// plays at once.
class BetaConsentPopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Ok, Btn_Close)

 private:
  void OnCreate() override {
    AccountPopup::OnCreate();
    Btn_Ok->onClick += Handler(this, &BetaConsentPopUp::OnAgree);
    Btn_Close->onClick += Handler(this, &BetaConsentPopUp::OnClose);
  }
  void OnAgree() {
    Leave();
    ScreenFlow::Instance()->ShowPopup(EPopup::WELCOME);
  }
  void OnClose() {
    Leave();
    if (auto splash = SplashScreenController::Instance()) splash->GoToLogin();
  }
  void Leave() {
    Of<Device>().Protected().Set(MyGamePrefs::BetaConsentPopUp, "true");
    Close();
  }
  Ref<Button> Btn_Ok, Btn_Close;
};
COMPONENT(BetaConsentPopUp);
