#pragma once

#include <string>
#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct BusinessData;

// A business on a card, and what the bank earns once it is the one that was finished last.
class BusinessInfoLayout : public Component {
 public:
  void Show(const BusinessData& business, int perHour, int capacity);
  // There is none yet behind the map's last.
  void ShowComingSoon(int number);
  void SetReached(bool reached);
  TEMPLATE_FIELDS(arrow, disabledLayout, comingSoonLayout, knownLayout, businessName, businessNumber,
                  incomePrHour, maxIncome, businessNumberBG, businessIcon)

 private:
  Ref<SceneObject> arrow, disabledLayout, comingSoonLayout, knownLayout;
  Ref<::Text> businessName, businessNumber, incomePrHour, maxIncome;
  Ref<Image> businessNumberBG, businessIcon;
};

// With each finished business the bank earns more: the cards move on by one, and the piggy bank is glad.
class BankUpgradeScreenController : public Component {
 public:
  TEMPLATE_FIELDS(businessName, upgradePanel, curOpenedBusinessInfo, curBusinessInfo, nextBusinessInfo, piggy)

 private:
  void OnEnable() override;
  void SetData();
  Routine PlayAnimationOfUpgrading();
  Routine PlayPiggyAnimation();

  Ref<::Text> businessName;
  Ref<SceneObject> upgradePanel, piggy;
  Ref<BusinessInfoLayout> curOpenedBusinessInfo, curBusinessInfo, nextBusinessInfo;
};
