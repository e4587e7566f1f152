#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/Singleton.h"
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
  std::string GetRandomUserId();
  Event<> onLoginSuccessfully;

  // The profile.
  void GetUserProfile();
  void InvokeUserProfile(bool showNoInternet);
  void UpdateProfileOnServer(std::function<void()> done = {});
  void InteractWithDailyLoginReward();
  bool fetchingDone = false;

  // The country: the one chosen, else the one that the device's address belongs to.
  void GetIpCountryData();
  void UpdateCountryOnServer();

  // The city. A raid that the server refuses costs no energy; one is asked for at a time.
  void RaidNow();
  void GetRaidLog();
  void GetLastRaidSummary();
  void ClaimRaidSummary(const std::string& raidId);
  // These fetch the profile anew after that many seconds.
  void UpgradePoliceShield(double profileDelay);
  void UpgradeMaxPoliceShield(double profileDelay);
  void ClaimMoneyFromBank();
  void GetStarMilestoneData();
  // The reward with that index, or -1 for the milestone's only one.
  void ClaimStarMilestoneData(int starLevel, int index, bool isBusiness, std::function<void(bool)> done = {});
  // Also claims what the city has reached.
  void GetBusinessStarData();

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
  void TakeStreak(const CRestResponse& reply);
  Routine ComeBackOnline();

  void OnRequestGetUserProfileSuccess(const CRestResponse& reply);
  void OnRequestGetUserProfileFailed(const CRestErrorResponse& reply);
  void ChangedataOnDailyfreshlogin();
  void CheckReportPlayerStatus();
  void OnProfileUpdated(const CRestResponse& reply);
  void OnCountry(const CRestResponse& reply);
  void OnCountryUpdated(const CRestResponse& reply);
  void Ignore(const CRestResponse&) {}
  void Ignored(const CRestErrorResponse&) {}
  void OfferRetry(const CRestErrorResponse& reply);
  void SayWentWrong(const CRestErrorResponse& reply);

  void EnterRaid();
  void OnNoRaid(const CRestErrorResponse& reply);
  void ChangeCity(const char* path, double profileDelay);
  void ClaimBusinessStars();
  bool isRaiding = false;
  int raidEnergy = 0;  // taken for the raid that is asked for

  bool isLoggingIn = false;
  std::function<void()> profileUpdated;
  Routine comingBack;
};
