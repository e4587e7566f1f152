#pragma once

#include "engine/ui/Button.h"

class ProfilePanel;
class RankingResultPage;

// The player's own profile, behind their picture: the way to all that can be changed about it.
class PlayerProfilePopUp : public Component {
 public:
  TEMPLATE_FIELDS(profile, btnInventory, appVersion, standing)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void ShowOwn();
  void ShowStanding();
  void GetUserResponce(const std::string& answer);

  Ref<ProfilePanel> profile;
  Ref<RankingResultPage> standing;
  Ref<Button> btnInventory;
  Ref<::Text> appVersion;
};
