#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/Device.h"
#include "net/PlayerProfile.h"

// What players have earned, but the server may not have booked yet, or its answer got lost. It outlives a
// restart, and waits for its player when somebody else takes the phone. A claim is a record with a `userId`
// that names its preference:
//
//   struct ChestClaim {
//     static constexpr const char* preference = kOpenChestClaims;
//     ...
//   using ChestClaims = OpenClaims<ChestClaim>;
template <class Claim>
class OpenClaims {
 public:
  // For this player, unless the claim names another one.
  static void Keep(Claim claim) {
    if (claim.userId.empty()) claim.userId = ThePlayer().UserId();
    Kept kept = Load();
    if (std::ranges::any_of(kept.claims, [&](auto& other) { return Same(other, claim); })) return;
    kept.claims.push_back(std::move(claim));
    Save(kept);
  }
  // False when it wasn't among them.
  static bool Forget(Claim claim) {
    claim.userId = ThePlayer().UserId();
    Kept kept = Load();
    if (!std::erase_if(kept.claims, [&](auto& other) { return Same(other, claim); })) return false;
    Save(kept);
    return true;
  }
  // The oldest first.
  static std::vector<Claim> OfThisPlayer() {
    std::vector<Claim> own = Load().claims;
    std::erase_if(own, [](auto& claim) { return claim.userId != ThePlayer().UserId(); });
    return own;
  }

 private:
  struct Kept {
    std::vector<Claim> claims;
    RECORD(claims)
  };
  // What was earned before anybody could log in belongs to whoever logs in next.
  static Kept Load() {
    Kept kept = FromJson<Kept>(Of<Device>().Protected().GetText(Claim::preference, "{}"));
    for (Claim& claim : kept.claims)
      if (claim.userId == PlayerProfileData::kNobody) claim.userId = ThePlayer().UserId();
    return kept;
  }
  // At once: the game may be ended the next moment.
  static void Save(const Kept& kept) {
    Of<Device>().Protected().Set(Claim::preference, ToJson(kept));
    Of<Device>().SavePreferences();
  }
};
