#pragma once

#include <string>
#include <vector>

#include "engine/StoredValue.h"
#include "net/LoginTypes.h"
#include "net/ProfileRecords.h"
#include "net/Purse.h"

// The signed-in player on this device. The server owns every balance and counter, and knows how others see
// the player: what it sends is taken over whole. The ways of signing in are the device's own; they lie in the
// preferences and win over what the server says.
struct PlayerProfile : PlayerProfileData {
  // Makes room for another player; what lies in the preferences stays.
  void setDefaultValues();
  // Takes over what the server sent and keeps a copy for a start without a connection.
  void SetPlayerProfileData(const PlayerProfileData& reply);
  void SaveConfig() const;
  void LoadConfig();
  void DeleteConfig() const;

  const std::string& UserId() const { return _userId; }
  // After the last warning: no feature opens any more.
  bool IsBlocked() const { return reportedStatus == kBlocked; }
  int PhotoId() const { return PhotoIdOf(*this); }
  // 1001 and 1002 stand for the pictures of Google and of Facebook.
  static int PhotoIdOf(const PlayerProfileData& of);
  // The player's picture as others are told of it: an avatar's number, a Facebook id or an address.
  std::string ProfileImageData() const { return storedPicture.Has() ? storedPicture.Get() : pImg; }
  void SetProfileImageData(const std::string& picture) { storedPicture = pImg = picture; }

  StoredValue<std::string> Name{"_pp_name_"}, AuthToken{"_pp_authToken_"}, PlayerProfileURL{"_profileURL"},
      FacebookID{"_fbId"}, facebookToken{"_fbToken"}, googleID{"_googleId"}, googleToken{"_googlesignToken"},
      GuestName{"_GuestName"};
  // Google and Apple share one place: nobody is signed in with both.
  StoredValue<std::string>&appleID = googleID, &appleToken = googleToken;
  StoredValue<ELoginType> LoginType{"_loginType", ELoginType::NONE};
  // Of two ways into the account the one that was taken last: the server may not have heard of it yet.
  StoredValue<ELoginType> intendedLoginType{"_intendedLoginType", ELoginType::FACEBOOK};
  StoredValue<int> GuestImage{"_GuestImage"}, CompModeWinStreak{"CompWin"}, RateUsWinIndex{"_rateUs"};
  StoredValue<bool> BotLevelPopShow{"botlevel_"}, IsRateUsShown{"isRateUsShown"};

  bool resetWinStreak = false;  // the next profile begins without one

 private:
  static constexpr int kBlocked = 2;
  StoredValue<std::string> storedPicture{"_ProfileImageData"};
  void TakeOver(const PlayerProfileData& from);
};

PlayerProfile& ThePlayer();
