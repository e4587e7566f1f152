#pragma once

#include <string>
#include <string_view>

// Where the stand-in sign-ins keep their users' pictures; a real service's address belongs here too. A
// player's picture is fetched from nowhere else: who chose its address could see who plays, and send
// anything.
inline constexpr std::string_view kSignInPictures = "https://pictures.invalid/";

inline bool IsSignInPicture(std::string_view address) {
  return address.starts_with(kSignInPictures);
}
