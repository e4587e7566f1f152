/*
 * Two buttons of the home screen, one leading to invitations and one to the leaderboard. Both take
 * from the configuration whether they are shown, and the first also from the server's last answer.
 */
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"
#include "social/Invitations.h"
#include "social/InviteFriends.h"
#include "social/SocialRequests.h"

// What the home screen offers to do with others.

class InviteButton : public HomeFeature {
 public:
  void Open() override { InviteFriends(); }
  void AskForNews() override {
    // The milestones are asked for only while the feature is on.
    if (TheConfig().start.showReferAndEarn) SocialRequests::Instance()->GetReferANdEarnMilestoneData();
    // Whoever was invited until then still brings what was promised.
    SocialRequests::Instance()->GetReferANdEarnReferalListData();
  }

 private:
  // Both conditions must hold. showReferEarnButton begins as false, so the button stays hidden
  // until it is set.
  void ShowNews() override {
    Own().Object().SetShown(TheConfig().start.showReferAndEarn &&
                            OfPlayer<Invitations>().showReferEarnButton);
  }
};
COMPONENT(InviteButton);

class LeaderboardButton : public HomeFeature {
 public:
  void Open() override {
    if (MayOpen(Needs::Connection, "leaderboard"))
      ScreenFlow::Instance()->ShowPopup(EPopup::LEADERBOARD_POPUP);
  }

 private:
  void ShowNews() override { Own().Object().SetShown(TheConfig().start.showLeaderBoard); }
};
COMPONENT(LeaderboardButton);
