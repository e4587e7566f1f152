#pragma once

#include <algorithm>
#include <vector>

#include "base/Record.h"
#include "engine/Device.h"
#include "net/PlayerProfile.h"

// What a player has earned or paid for, but the server may not have booked yet, or its answer got lost. It
// outlives a restart, and waits for its player when somebody else takes the phone. `key` is its preference; a
// claim is a record with a `userId`.
template <class Claim>
class OpenClaims {
 public:
  explicit OpenClaims(const char* key) : key(key) {}

  void Keep(const Claim& claim) const {
    Kept kept = Load();
    if (kept.Find(claim) != kept.claims.end()) return;
    kept.claims.push_back(OfPlayer(claim));
    Save(kept);
  }
  void Forget(const Claim& claim) const {
    Kept kept = Load();
    auto found = kept.Find(claim);
    if (found == kept.claims.end()) return;
    kept.claims.erase(found);
    Save(kept);
  }
  std::vector<Claim> OfThisPlayer() const {
    auto own = Load().claims;
    std::erase_if(own, [](auto& claim) { return claim.userId != ThePlayer().UserId(); });
    return own;
  }

 private:
  struct Kept {
    std::vector<Claim> claims;
    RECORD(claims)
    auto Find(const Claim& claim) {
      return std::ranges::find_if(claims, [own = OfPlayer(claim)](auto& other) { return Same(other, own); });
    }
  };
  static Claim OfPlayer(Claim claim) {
    claim.userId = ThePlayer().UserId();
    return claim;
  }
  Kept Load() const { return FromJson<Kept>(Of<Device>().Protected().GetText(key, "{}")); }
  // At once: the game may be ended the next moment.
  void Save(const Kept& kept) const {
    Of<Device>().Protected().Set(key, ToJson(kept));
    Of<Device>().SavePreferences();
  }

  const char* key;
};
