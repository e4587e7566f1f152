/*
 * Keeps chest claims on the device until they are forgotten, as one JSON text for all its players.
 * Each change loads the whole list, alters it and writes it back. Keep stamps the claim with the
 * current player's id, and OfThisPlayer filters by it.
 */
#include "chests/ChestClaims.h"

#include <algorithm>

#include "app/AppManager.h"
#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "net/PlayerProfile.h"

namespace {

struct Kept {
  std::vector<ChestClaim> claims;
  RECORD(claims)
};

Kept Load() {
  // The default "{}" reads as an empty list when nothing was saved yet.
  return FromJson<Kept>(Of<Device>().Protected().GetText(kOpenChestClaims, "{}"));
}

// At once: the game may be ended the next moment.
void Save(const Kept& kept) {
  Of<Device>().Protected().Set(kOpenChestClaims, ToJson(kept));
  Of<Device>().SavePreferences();
}

const std::string& ThisPlayer() {
  return ThePlayer().UserId();
}

}  // namespace

void ChestClaims::Keep(ChestClaim claim) {
  claim.userId = ThisPlayer();
  Kept kept = Load();
  if (std::ranges::any_of(kept.claims, [&](auto& other) { return Same(other, claim); })) return;
  kept.claims.push_back(claim);
  Save(kept);
}

void ChestClaims::Forget(const ChestClaim& claim) {
  Kept kept = Load();
  // The watched count is part of the match, so forgetting a chest's video with watched 1 leaves
  // the one with watched 2.
  auto isMeant = [&](const ChestClaim& other) {
    return other.what == claim.what && other.chestId == claim.chestId && other.watched == claim.watched;
  };
  if (std::erase_if(kept.claims, isMeant)) Save(kept);
}

std::vector<ChestClaim> ChestClaims::OfThisPlayer() {
  std::vector<ChestClaim> own = Load().claims;
  // Works on a loaded copy; the claims of other players stay stored.
  std::erase_if(own, [](auto& claim) { return claim.userId != ThisPlayer(); });
  return own;
}
