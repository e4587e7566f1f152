#pragma once

#include <string>

#include "base/Cipher.h"
#include "base/Text.h"

// What a stand-in sign-in of "facebook", "google" or "apple" gives its user, and by which the game server
// knows that the id is theirs. The secret is one that both ends hold.
inline std::string SignInToken(const std::string& provider, const std::string& id,
                               const std::string& secret) {
  return ToHex(Sha256(ToHex(Sha256(provider + '\n' + id)) + '\n' + secret));
}
