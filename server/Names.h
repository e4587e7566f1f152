#pragma once

#include <string>

// What a player writes for others to read, without what could do harm there.
std::string CleanName(const std::string& name);
// A message, no longer than others want to read.
std::string CutMessage(const std::string& message);
// The number of an avatar is no longer; all longer texts name pictures elsewhere.
inline constexpr size_t kLongestAvatar = 5;
// Whether that may stand for a player's picture: an avatar's number, the own id at Facebook, or what came
// with another sign-in.
bool IsOwnPicture(const std::string& picture, const std::string& facebookId);
// A country's code of two letters, or "null".
std::string CleanCountry(const std::string& code);
// The country in the name of a system's language: "AT" in "de_AT.UTF-8", "" in "C.UTF-8".
std::string CountryOf(const std::string& language);
// As this machine is set up; "" when it isn't.
std::string SystemLanguage();
