#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"

struct PlayerData;

// A player in the league, or the border between two zones.
class LeagueRankingElement : public Component {
 public:
  void Show(const PlayerData& player);
  void ShowBorder(bool up);
  TEMPLATE_FIELDS(face, person, medal, rankElmBG, playerProfile, frame, playerRankText, playerLevelText,
                  playerNameText, playerEarningText, upBorder, downBorder)

 private:
  Ref<Image> face, medal, rankElmBG, playerProfile, frame;
  Ref<::Text> playerRankText, playerLevelText, playerNameText, playerEarningText;
  Ref<SceneObject> person, upBorder, downBorder;
};

// The player's group by rank, between the badges that can be reached from here. The own row stays in sight.
class LeagueLeaderboardScreen : public Component {
 public:
  void RefreshLeaderboadData();
  TEMPLATE_FIELDS(infoBtn, rewardsBtn, lowerRank, lowerRankText, prevRank, prevRankText, nextRank,
                  nextRankText, leagueTimerText, leaderboardContent, own, ownBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void ShowOwn();

  std::vector<int> rows;  // places in the list of players; below 0 the borders
  Ref<Button> infoBtn, rewardsBtn, ownBtn;
  Ref<Image> lowerRank, prevRank, nextRank;
  Ref<::Text> lowerRankText, prevRankText, nextRankText, leagueTimerText;
  Ref<LongList> leaderboardContent;
  Ref<LeagueRankingElement> own;
};
