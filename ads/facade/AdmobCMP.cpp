#include "ads/facade/AdmobCMP.h"

#include "ads/mediation/AdController.h"
#include "app/ConfigLoader.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "phone/AdConsent.h"

void AdmobCMP::OnStart() {
  AdController::Instance()->onClickPrivacyOptions += Handler(this, &AdmobCMP::ShowPrivacyOptionsForm);
  AskOnce();
}

Routine AdmobCMP::AskOnce() {
  // The first checkpoint lies behind the choice of the language.
  co_await Until([] {
    return ConfigLoader::Instance()->IsDownloaded && Of<Device>().Protected().GetInt(kStoryCheckpoint) >= 1;
  });
  AdController::Instance()->canShowPrivacyOptionsBtn = true;
  if (Of<AdConsent>().IsDue()) ShowPrivacyOptionsForm();
}

void AdmobCMP::ShowPrivacyOptionsForm() {
  // What was asked for under another answer no longer counts.
  Of<AdConsent>().Ask([] { AdController::Instance()->ResetAllAds(); });
}
