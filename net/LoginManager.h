#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/Singleton.h"
#include "engine/Geometry.h"
#include "net/ProfileRecords.h"
#include "net/RestAPI.h"

class SocialSignIn;

// The player's session: logs in with whatever the profile remembers, keeps the profile in step with the
// server, plays offline while the server can't be reached and comes back when it can.
class LoginManager : public WholeRun<LoginManager> {
 public:
  // Every way into a session ends here. One that runs already goes on.
  void LoginClicked();
  void StartOfflineMode();
  // Leaves the account: tells the server, forgets the ways of signing in, ends the session. False without a
  // connection.
  bool LogoutClicked();
  // The same without a word to the server, which has ended the session itself.
  void ForgetAccount();
  // Into the tutorial's match, with the session that there is.
  void ShowNewFtue();
  bool IsLoggingIn() const { return isLoggingIn; }
  std::string GetRandomUserId();
  Event<> onLoginSuccessfully;

  // The profile. Whoever needs a fresh one clears fetchingDone and waits for it.
  void GetUserProfile();
  void InvokeUserProfile(bool showNoInternet);
  void UpdateProfileOnServer(std::function<void()> done = {});
  void InteractWithDailyLoginReward();
  bool fetchingDone = false;
  // Wait for the next profile: the menu's popups that have become due, and the tutorial.
  bool addPopupsToList = false, startFTUE = false;

  // The country: the one chosen, else the one that the device's address belongs to.
  void GetIpCountryData();
  void UpdateCountryOnServer();
  // A country's place in the list that players choose from, 0 for none; and the code of that place or name.
  int GetCountryIndex(const std::string& code) const;
  std::string GetCountryCode(int index, const std::string& name) const;

  // The city. A raid that the server refuses costs no energy; one is asked for at a time.
  void RaidNow();
  void GetRaidLog();
  void GetLastRaidSummary();
  void ClaimRaidSummary(const std::string& raidId);
  // Shows the shields that the bank has, after each connection.
  void SetShields();
  // These fetch the profile anew after that many seconds.
  void UpgradePoliceShield(double profileDelay);
  void UpgradeMaxPoliceShield(double profileDelay);
  // What the player sees after a shield was hired.
  Routine StartCollectionPolice(int stars);
  void ClaimMoneyFromBank();
  void GetStarMilestoneData(bool refreshMenu = false);
  // The reward with that index, or -1 for the milestone's only one. It flies from that place on the screen,
  // if any, to the player's balances.
  void ClaimStarMilestoneData(int starLevel, int index, bool isBusiness, Vec2 from,
                              std::function<void(bool)> done = {});
  // Also claims what the city has reached.
  void GetBusinessStarData();

  // Daily goals, by their place in the list. Another one instead costs gems.
  void GetCurrentGoals();
  void ClaimGoalRewards(int goalId);
  void ResetGoalWithID(int goalId, int level, int gems);
  void refreshGoalsAndProfile();
  bool refreshGoals = false;  // after a failure, with the next connection

  // Free rewards and those for watched videos, whose slots count from 1. One that is earned while the server
  // can't be told is claimed at the next start.
  void GetFreeRewards(bool openScreen);
  void ClaimFreeReward(int slot, const std::string& kind);
  void FetchFreeRewardAvailability();
  void GetTreasureIAPData();
  bool iapTreasureIsActive = false;

  // Friends and invited players.
  void GetGameFriendList();
  void GetReferANdEarnMilestoneData();
  void GetReferANdEarnReferalListData();
  bool showReferEarnButton = false, deductReferalReward = false;

  // The account is used on another device now.
  void MultiLoginCheckResponse(const std::string& push);
  bool disconnectedPopupActive = false, disconnectedPopupNeedToShow = false;

  std::string referalId;  // of the player whose link brought this one
  std::vector<Ref<SocialSignIn>> signIns;

 private:
  void OnInstance() override;
  void OnStart() override;

  void OnDeepLinkParsed(std::map<std::string, std::string> query);
  void OnRequestSuccess(const CRestResponse& reply);
  void OnRequestFailed(const CRestErrorResponse& reply);
  // The connection, the clock and what the player owns, after a login.
  void StartSession();
  void TakeStreak(const CRestResponse& reply);
  void OnLoggedOut(const CRestResponse& reply);
  Routine ComeBackOnline();

  void OnRequestGetUserProfileSuccess(const CRestResponse& reply);
  void OnRequestGetUserProfileFailed(const CRestErrorResponse& reply);
  void ChangedataOnDailyfreshlogin();
  void CheckReportPlayerStatus();
  void OnCountry(const CRestResponse& reply);
  void OnCountryUpdated(const CRestResponse& reply);
  void Ignore(const CRestResponse&) {}
  void Ignored(const CRestErrorResponse&) {}
  void OfferRetry(const CRestErrorResponse& reply);
  void SayWentWrong(const CRestErrorResponse& reply);

  void EnterRaid();
  void OnNoRaid(const CRestErrorResponse& reply);
  void ChangeCity(const char* path, std::function<void()> changed, std::function<void()> refused = {});
  Routine StartCollection();
  void CheckStarsNotification();
  void ClaimBusinessStars();
  bool isRaiding = false;
  int raidEnergy = 0;  // taken for the raid that is asked for

  bool isLoggingIn = false;
  bool checkForLocalFreeReward = false;  // what was earned before this start has been claimed
  Routine comingBack;
};
