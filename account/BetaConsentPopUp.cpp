#include "account/AccountPopups.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"

// Whoever plays a version that isn't finished should know it. Then they are welcomed.
class BetaConsentPopUp : public AccountPopup {
 public:
  TEMPLATE_FIELDS(Btn_Ok, Btn_Close)

 private:
  void OnCreate() override {
    AccountPopup::OnCreate();
    Btn_Ok->onClick += Handler(this, &BetaConsentPopUp::OnAgree);
    Btn_Close->onClick += Handler(this, &BetaConsentPopUp::Close);
  }
  void OnAgree() {
    Of<Device>().Protected().Set(MyGamePrefs::BetaConsentPopUp, "true");
    Close();
    ScreenFlow::Instance()->ShowPopup(EPopup::WELCOME);
  }
  Ref<Button> Btn_Ok, Btn_Close;
};
COMPONENT(BetaConsentPopUp);
