#pragma once

#include "ads/AdTypes.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Among the developers' tools: a button for each kind of ad, and what became of the last one.
class AdTools : public Component {
 public:
  Ref<SceneObject> adPage;
  Ref<Button> btnAds, btnBanner, btnRectangle, btnHide, btnInterstitial, btnVideo, btnConsent;
  Ref<::Text> adOutcome;
  TEMPLATE_FIELDS(adPage, btnAds, btnBanner, btnRectangle, btnHide, btnInterstitial, btnVideo, btnConsent,
                  adOutcome)

 private:
  void OnStart() override;
  void Say(AdStatus outcome) { adOutcome->Set(NameOf(outcome)); }
};
