#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Hires police for the bank: one for an energy, or all that are missing at once. Each keeps one raider out.
class ShieldPopup : public Component {
 public:
  void HirePolice();
  // With a hand, until some are hired.
  void PointAtHiring() { hireHand->Show(); }

  TEMPLATE_FIELDS(hireApolice, hireMaxPolice, maxEnergyText, buyEnergyBtn, playLudoButton, price, freeText,
                  hireHand)

 private:
  void OnCreate() override;
  void updatePopupInfo();
  void MaxPoliceHire();
  void Hire(int count);
  void OnHired(Vec2 from, Vec2 to);
  void OnLanded();
  void Close();
  int Missing() const;

  bool hirepoliceclick = false;  // the server is being asked, or has agreed
  Ref<Button> hireApolice, hireMaxPolice, buyEnergyBtn, playLudoButton;
  Ref<::Text> maxEnergyText;
  Ref<SceneObject> price, freeText, hireHand;
};
