#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/StoredValue.h"
#include "engine/core/Singleton.h"
#include "net/ProfileRecords.h"
#include "net/RestAPI.h"

struct CPlayerLoginData;
struct LoginStreak;
class SocialSignIn;

// Players who are doing something that needs no server aren't taken out of it when the server is gone. The
// room that knows says so in its .cpp:
//
//   const GoesOnOffline match{[] { return IsIn(EScene::Ludo) && TheMatch().IsOffline(); }};
struct GoesOnOffline {
  GoesOnOffline(std::function<bool()> isOn);
  static bool IsOn();  // the player does something of the kind now
};

// The player's session: logs in with whatever the profile remembers, keeps the profile in step with the
// server, plays offline while the server can't be reached and comes back when it can.
class LoginManager : public WholeRun<LoginManager> {
 public:
  // Every way into a session ends here. While one login is under way no other begins.
  void LoginClicked();
  void StartOfflineMode();
  // Leaves the account: tells the server, forgets the ways of signing in, ends the session. False without a
  // connection.
  bool LogoutClicked();
  // The same without a word to the server, which has ended the session itself.
  void ForgetAccount(bool tellsServer = false);
  // Ends the session and empties all that the game knows of its player, so that nothing stays for the next
  // person: at a logout, and when another account takes its place.
  void ForgetPlayer(bool tellsServer = false);
  bool IsLoggingIn() const { return isLoggingIn; }
  std::string GetRandomUserId();
  Event<> onLoginSuccessfully;
  Event<> onUnlinked;  // one of two ways into the account is gone
  // Somebody plays from now on: each room fetches what is theirs.
  Event<> onPlayer;
  Event<> onProfile;  // a fresh one has come

  // The profile.
  void GetUserProfile();
  void GetUserProfileAfter(double seconds);
  void InvokeUserProfile();  // in a moment, when the server has booked what was just done
  // A request about the player has got no answer: `ask` is called with the next profile, which comes as soon
  // as the server answers again. After a refusal nothing is asked again.
  void AskAgain(const CRestErrorResponse& reply, const HandlerOf<>& ask);
  // Tells how others see the player.
  void UpdateProfileOnServer();
  static CPlayerProfileData GetPlayerProfileData();
  // Changes how others see the player: here too only once the server has taken it, which `done` is told.
  void ChangeProfile(CPlayerProfileData wish, HandlerOf<bool> done);
  void InteractWithDailyLoginReward();

  // The country: the account's own, else the one known here, else the one of the device's address.
  void GetIpCountryData();
  void UpdateCountryOnServer();

  // The account is used on another device now.
  void MultiLoginCheckResponse(const std::string& push);

  // The code of the player whose link led here. The next login tells it, even if that is after another start.
  StoredValue<std::string> referalId{"referralCode"};
  std::vector<Ref<SocialSignIn>> signIns;

 private:
  void OnInstance() override;
  void OnStart() override;

  // What a login tells of the player, the device and the way of signing in.
  CPlayerLoginData GetPlayerLoginData();
  void OnDeepLinkParsed(std::map<std::string, std::string> query);
  void OnRequestSuccess(const CRestResponse& reply);
  void OnRequestFailed(const CRestErrorResponse& reply);
  // The connection, the clock and what the player owns, after a login.
  void StartSession();
  void TakeStreak(LoginStreak login);
  // A sign-in can lead to another account without a logout.
  void ChangePlayer();
  void AskWhereToPlay();
  void OnLoggedOut(const CRestResponse& reply);
  Routine ComeBackOnline();

  void GetMissedProfile();
  void OnRequestGetUserProfileSuccess(const CRestResponse& reply);
  void OnRequestGetUserProfileFailed(const CRestErrorResponse& reply);
  void OnProfileTold();
  void OnCountry(const CRestResponse& reply);
  void OnCountryUpdated(const CRestResponse& reply);

  Event<> missed;  // what is asked for with the next profile
  bool isLoggingIn = false;
  bool asksForCountry = false;  // as soon as it is known whether the account has one
  Routine comingBack;
};
