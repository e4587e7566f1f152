#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Text.h"

class BankBusiness;

// A business on a card, pale until the player has come so far.
class BusinessInfoLayout : public Component {
 public:
  // What the bank earns meanwhile. Behind the map's last business there is one to come, and then none.
  void Show(int sequence, int perHour, int capacity);
  void SetReached(bool reached);
  TEMPLATE_FIELDS(business, arrow, comingSoonLayout, businessNumber)

 private:
  Ref<BankBusiness> business;
  Ref<SceneObject> arrow, comingSoonLayout;
  Ref<::Text> businessNumber;  // of the one to come
};

// With each finished business the bank earns more: the cards move on by one, and the piggy bank is glad.
class BankUpgradeScreenController : public Component {
 public:
  TEMPLATE_FIELDS(businessName, upgradePanel, piggy, curOpenedBusinessInfo, curBusinessInfo, nextBusinessInfo)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void SetData();
  Routine PlayAnimationOfUpgrading();
  Routine PlayPiggyAnimation();

  Ref<::Text> businessName;
  Ref<SceneObject> upgradePanel, piggy;
  Ref<BusinessInfoLayout> curOpenedBusinessInfo, curBusinessInfo, nextBusinessInfo;
};
