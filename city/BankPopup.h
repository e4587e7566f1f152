#pragma once

#include "app/Speech.h"
#include "app/WaitingButton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Particles.h"

struct BankData;
struct BusinessData;

// What a business lets the bank hold and earn.
class BankBusiness : public Component {
 public:
  void Show(const BusinessData& business, int capacity, int perHour);
  TEMPLATE_FIELDS(businessName, businessNum, businessIcon, maxIcomeText, incomePerHrText)

 private:
  Ref<::Text> businessName, businessNum, maxIcomeText, incomePerHrText;
  Ref<Image> businessIcon;
};

// What the bank holds and when it will be full, and what the next business will make of it. The player
// collects the coins for an energy, and repairs what raids have damaged.
class BankPopup : public Component {
 public:
  TEMPLATE_FIELDS(piggieBankIcon, bankWalletText, collectionFillBar, damageFillBar, damageText, smoke,
                  sparkles, bankFullInfoText, currentBusiness, nextBusiness, nextComingSoonObj, collectBtn,
                  repairBtn, repairCoinText, collectPrice, collectFreeObj, infoBtn, closeBtn, getEnergyBtn,
                  exceedBtn, raidLogButton, raidCount, afterRepairFtuePopup)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void Introduce();
  void SetData();
  void SetBusinessData(const BankData& bank);
  void setDamageSlider(const BankData& bank);
  void ShowRepaired();
  void EndTutorial();
  void CloseRepairFTUE();
  void ShowTime();
  void CollectBank();
  void RepairBank();

  int64_t requireTimeToFull = 0;  // seconds
  Ref<Image> piggieBankIcon, collectionFillBar, damageFillBar;
  Ref<::Text> bankWalletText, damageText, bankFullInfoText, repairCoinText, raidCount;
  Ref<BankBusiness> currentBusiness, nextBusiness;
  Ref<Particles> smoke, sparkles;
  Ref<Speech> afterRepairFtuePopup;
  Ref<SceneObject> nextComingSoonObj, collectPrice, collectFreeObj;
  Ref<WaitingButton> repairBtn;
  Ref<Button> collectBtn, infoBtn, closeBtn, getEnergyBtn, exceedBtn, raidLogButton;
};
