#pragma once

#include "ads/AdTypes.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Among the developers' tools: a button for each kind of ad, and what became of the last one.
class AdTools : public Component {
 public:
  TEMPLATE_FIELDS(adPage, btnAds, btnBanner, btnRectangle, btnHide, btnInterstitial, btnVideo, btnConsent,
                  btnAppOpen, adOutcome, appOpen)

 private:
  void OnStart() override;
  void OnFrame() override;
  void Say(AdStatus outcome) { adOutcome->Set(NameOf(outcome)); }

  Ref<SceneObject> adPage;
  Ref<Button> btnAds, btnBanner, btnRectangle, btnHide, btnInterstitial, btnVideo, btnConsent, btnAppOpen;
  Ref<::Text> adOutcome, appOpen;
};
