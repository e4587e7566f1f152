/*
 * Keeps the live profile in step with what the server sends and with a copy on disk.
 * SetPlayerProfileData and LoadConfig both go through TakeOver, which replaces the plain values,
 * fills gaps in the stored sign-in ids and hands the balances to the Purse. Only the way from the
 * server then updates name and picture in the preferences and writes the copy again.
 */
#include "net/PlayerProfile.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Log.h"

namespace {

constexpr int kGooglePicture = 1001, kFacebookPicture = 1002;
constexpr size_t kShortestReference = 6, kLongestFacebookId = 19;

std::string CopyFile() {
  return Of<Device>().DataFolder() + "/playerProfileOffline.dat";
}

void KeepOwn(StoredValue<std::string>& own, const std::string& sent) {
  // Fills a gap only: an id that the device already has is never replaced by the server's.
  if (!own.Has() && !sent.empty()) own = sent;
}

}  // namespace

PlayerProfile& ThePlayer() {
  return Of<PlayerProfile>();
}

void PlayerProfile::setDefaultValues() {
  // Assigns the base part alone, which is why the stored values declared in PlayerProfile survive.
  static_cast<PlayerProfileData&>(*this) = {};
  Of<Purse>().Empty();
  resetWinStreak = false;
}

int PlayerProfile::PhotoIdOf(const PlayerProfileData& of) {
  // Judges by length: "5" or any text under 6 characters leaves the image number, a 17-digit id
  // gives 1002, and a web address of 40 characters gives 1001.
  if (std::to_string(of.image) == of.pImg || of.pImg.size() < kShortestReference) return of.image;
  return of.pImg.size() <= kLongestFacebookId ? kFacebookPicture : kGooglePicture;
}

void PlayerProfile::TakeOver(const PlayerProfileData& from) {
  static_cast<PlayerProfileData&>(*this) = from;
  image = PhotoIdOf(from);
  // The exchange clears the request as it is read, so just one profile loses its streak.
  if (std::exchange(resetWinStreak, false)) winStreak = 0;

  ELoginType type = LoginType;
  bool facebook = type == ELoginType::FACEBOOK || type == ELoginType::FACEBOOK_AND_GOOGLE ||
                  type == ELoginType::FACEBOOK_AND_APPLE;
  // Both flags hold for an account with two ways in: FACEBOOK_AND_APPLE fills FacebookID and also
  // googleID, the place that Apple shares.
  bool other = type != ELoginType::FACEBOOK && type != ELoginType::GUEST && type != ELoginType::NONE;
  if (facebook || other) KeepOwn(PlayerProfileURL, from.profileImageUrl);
  if (facebook) KeepOwn(FacebookID, from._fbId);
  if (other) KeepOwn(googleID, from._gId);

  Of<Device>().Protected().Set("FIRST_LAUNCH_DONE", true);
  Of<Purse>().Take({from.coins, from.gems, from.bricks, from.energies});
}

void PlayerProfile::SetPlayerProfileData(const PlayerProfileData& reply) {
  TakeOver(reply);
  if (!reply.name.empty()) Name = reply.name;
  if (!reply.pImg.empty()) SetProfileImageData(reply.pImg);  // chosen on another phone, perhaps
  if (!reply.name.empty() && LoginType == ELoginType::GUEST) GuestName = reply.name;
  Of<Device>().Protected().Set("NoADS", noAds != 0 ? 1 : 0);
  SaveConfig();
}

void PlayerProfile::SaveConfig() const {
  PlayerProfileData copy = *this;
  // TakeOver gave the balances to the Purse, so the copy gets them from there and not from the
  // fields of the profile.
  auto& owned = Of<Purse>().AtServer();
  copy.coins = owned.coins;
  copy.gems = owned.gems;
  copy.bricks = owned.bricks;
  copy.energies = owned.energies;
  copy.fbToken.clear();  // these lie in the protected preferences alone
  copy.gToken.clear();
  if (!Files::Save(CopyFile(), copy)) Log::Error("Disk is full : the profile could not be kept");
}

void PlayerProfile::LoadConfig() {
  // Without a readable copy the profile stays as it is.
  if (auto copy = Files::Load<PlayerProfileData>(CopyFile())) TakeOver(*copy);
}

void PlayerProfile::DeleteConfig() const {
  Files::Remove(CopyFile());
}
