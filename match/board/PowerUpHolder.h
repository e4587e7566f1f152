#pragma once

#include "engine/ui/Button.h"

// Lets the player bend the next roll of a match against the computer, for gems: high, low, odd or even.
class PowerUpHolder : public Component {
 public:
  // An option is paid for and waits for the roll.
  bool IsOn() const { return chosen >= 0; }
  TEMPLATE_FIELDS(btnPowerUp, btnHelp, txtPowerUpValue, txtPowerUpCount, trnDiceOptionParent,
                  noInternetParent, options)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnClickHelp();
  void CheckForInternet(bool available);
  void OnclickDicePowerUp();
  void OnClickDiceOption(int option);
  void DicePowerUpCallback(const std::string& answer);
  void ResetPowerupInfo(bool open);
  void DisablePowerupNoInternet();
  void UpdateGemsText();
  int Price() const;
  // The local player is asked to roll.
  bool CanBeUsed() const;

  Ref<Button> btnPowerUp, btnHelp;
  Ref<::Text> txtPowerUpValue, txtPowerUpCount;
  Ref<SceneObject> trnDiceOptionParent, noInternetParent;
  std::vector<Ref<Button>> options;
  int powerupUseCount = 0, asked = -1, chosen = -1;
  std::string match;  // so that the server knows which it has been paid for
};
