#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// What the bank holds and when it will be full. The player collects it for an energy, and repairs what raids
// have damaged.
class BankPopup : public Component {
 public:
  TEMPLATE_FIELDS(bankWalletText, collectionFillBar, currentIncomePerHrText, bankFullInfoText, repairCoinText,
                  collectBtn, repairBtn, closeBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void SetData();
  void ShowTime();
  void CollectBank();
  void RepairBank();
  void Refresh();

  Ref<::Text> bankWalletText, currentIncomePerHrText, bankFullInfoText, repairCoinText;
  Ref<Image> collectionFillBar;
  Ref<Button> collectBtn, repairBtn, closeBtn;
  int64_t requireTimeToFull = 0;  // seconds
};
