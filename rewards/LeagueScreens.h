#pragma once

#include <vector>

#include "engine/ui/Button.h"

struct Money;

// The small pages of the league panel.

// How to get into a league: reach the level, or win a match.
class LeagueRankingScreen : public Component {
 public:
  TEMPLATE_FIELDS(playNowBtn, okBtn, rulesBtn, playNowPanel, ReachLevel5Panel, reachText)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnPlayNowClicked();

  Ref<Button> playNowBtn, okBtn, rulesBtn;
  Ref<SceneObject> playNowPanel, ReachLevel5Panel;
  Ref<::Text> reachText;
};

// Between two seasons: how the last one ended for the player, and when the next one begins.
class LeagueResultScreen : public Component {
 public:
  TEMPLATE_FIELDS(continueBtn, infoText, leagueStartsIn, leagueStartsTimer, rankIcon, rank_text, profileImage,
                  profileRankText, profileLevelText, profileNameText, profileCoinsText, standingText,
                  leagueZoneImage, leagueZoneRankImage, leagueZoneText)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void FillLeagueRedultData();

  Ref<Button> continueBtn;
  Ref<SceneObject> infoText, leagueStartsIn;
  Ref<Image> rankIcon, profileImage, leagueZoneImage, leagueZoneRankImage;
  Ref<::Text> leagueStartsTimer, rank_text, profileRankText, profileLevelText, profileNameText,
      profileCoinsText, standingText, leagueZoneText;
};

// A season has brought rewards. They are claimed here, and come out of a chest.
class LeagueResultCongratulationsScreen : public Component {
 public:
  TEMPLATE_FIELDS(title, okBtn, okText, waiting, rankIcon, rankText, standingText)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnOKClicked();
  void ShowLeagueRewardsChest(const Money& won);
  void SetWaiting(bool to);

  Ref<Button> okBtn;
  Ref<SceneObject> okText, waiting;
  Ref<Image> rankIcon;
  Ref<::Text> title, rankText, standingText;
};

// What each badge's ranks win.
class LeagueRewardsScreen : public Component {
 public:
  std::string row, element;  // templates
  TEMPLATE_FIELDS(row, element, nextBtn, rewardsContent)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void RefreshRewards();

  Ref<Button> nextBtn;
  Ref<SceneObject> rewardsContent;
};

// Three pages to read.
class LeagueRulesScreen : public Component {
 public:
  TEMPLATE_FIELDS(nextBtn, pages)

 private:
  void OnCreate() override;
  void OnEnable() override { ShowPage(0); }
  void ShowPage(int page);

  int RulesState = 0;
  Ref<Button> nextBtn;
  std::vector<Ref<SceneObject>> pages;
};
