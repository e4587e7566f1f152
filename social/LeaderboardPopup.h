#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "social/FriendRow.h"
#include "social/Leaderboard.h"

// A player and their stars, or somebody whom the player may know.
class LeaderboardRow : public Component {
 public:
  void SetData(const Leaderboard::LeaderboardDataRoot& who);
  void ShowSuggestion(const Request& who);
  void ShowHeading();
  TEMPLATE_FIELDS(heading, suggestion, ranked, face, rankImage, rankPlate, rankText, playerProfileImage,
                  playerProfileFrameImage, playerProfileNameText, starCountText)

 private:
  void ShowOnly(SceneObject& part);

  Ref<SceneObject> heading, ranked, rankPlate;
  Ref<FriendRow> suggestion;
  Ref<Image> face, rankImage, playerProfileImage, playerProfileFrameImage;
  Ref<::Text> rankText, playerProfileNameText, starCountText;
};

// Who has the most stars, among the player's friends and in the world. Whoever has few friends is shown some
// people they have met.
class LeaderboardPopup : public Component {
 public:
  TEMPLATE_FIELDS(friendsBtn, globalBtn, infoBtn, board, own, loaderObj, messageText, fbLoginBtn, fbReward,
                  fbRewardImage, fbRewardText, inviteFbBtn, noFriendsAvailableText)

 private:
  using Board = std::vector<Leaderboard::LeaderboardDataRoot>;
  void OnCreate() override;
  void GetBoards();
  void GetList(const char* path, Board Leaderboard::Data::*place, std::optional<Board>* into);
  void GetSuggestions();
  void Show();
  void ShowWaysToFriends();
  void Fill(SceneObject& row, size_t item);

  std::optional<Board> friendListData, globalListData;  // none before the server has answered
  std::vector<Request> friendSuggestionData;
  bool isUnreachable = false;
  Ref<Toggle> friendsBtn, globalBtn;
  Ref<Button> infoBtn, fbLoginBtn, inviteFbBtn;
  Ref<LongList> board;
  Ref<LeaderboardRow> own;
  Ref<SceneObject> loaderObj, noFriendsAvailableText, fbReward;
  Ref<Image> fbRewardImage;
  Ref<::Text> messageText, fbRewardText;
};
