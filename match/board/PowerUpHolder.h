#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"

// Lets the player choose their next roll, for gems: high, low, odd or even. Online the server has drawn what
// each of them would give, and the player sees it.
class PowerUpHolder : public Singleton<PowerUpHolder> {
 public:
  // An option is paid for and waits for the roll.
  bool IsOn() const { return chosen >= 0; }
  // Without a choice; false when the options weren't open.
  bool CloseOptions();
  // The server has told how many the player has had in the running match.
  void UpdateOnSync(int uses);
  TEMPLATE_FIELDS(btnPowerUp, btnHelp, txtPowerUpValue, txtPowerUpCount, price, roomForUndo,
                  trnDiceOptionParent, noInternetParent, noInternet, autoPlay, options)

 private:
  void OnInstance() override;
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
  void ShowPromised();
  void UpdateGemsText();
  int Price() const;
  // The local player is asked to roll.
  bool CanBeUsed() const;
  // The server plays for the local player.
  bool IsAway() const;

  Ref<Button> btnPowerUp, btnHelp;
  Ref<::Text> txtPowerUpValue, txtPowerUpCount;
  Ref<SceneObject> price, roomForUndo, trnDiceOptionParent, noInternetParent, noInternet, autoPlay;
  std::vector<Ref<Button>> options;
  int powerupUseCount = 0, asked = -1, chosen = -1;
  std::string match;  // offline, so that the server knows which it has been paid for
};
