#pragma once

#include "engine/ui/Button.h"
#include "menu/MenuPage.h"
#include "rewards/LeagueRecords.h"

// How the player stands in their league, over their profile: the rank and what it would bring now. What the
// league hasn't told is hidden.
class RankingResultPage : public MenuPage {
 public:
  void Open();
  std::string prize, element;  // templates: a row of prizes, and one of them
  TEMPLATE_FIELDS(prize, element, btnCloseStanding, BagdeIcon, BadgeName, PlayerProfileImage, PlayerNameText,
                  PlayerRankText, PlayerScoreText, zoneBg, ZoneName, PreviousStandNum, NewSessionTimer,
                  MyRewardslist, ContinueBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnBack() override { Object().Hide(); }
  void Refresh();
  void ShowRewards(const Badge& badge, int rank);

  Ref<Image> BagdeIcon, PlayerProfileImage, zoneBg;
  Ref<::Text> BadgeName, PlayerNameText, PlayerRankText, PlayerScoreText, ZoneName, PreviousStandNum,
      NewSessionTimer;
  Ref<SceneObject> MyRewardslist;
  Ref<Button> btnCloseStanding, ContinueBtn;
};
