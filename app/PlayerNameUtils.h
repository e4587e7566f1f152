#pragma once

#include <string>

// Names of players, shortened to the room that a place has for them.
struct PlayerNameUtils {
  static std::string FacebookName(const std::string& name);
  static std::string InGameName(const std::string& name);
  static std::string InResultName(const std::string& name);
  // Always shortens, by how wide the letters are: for names of more than 7 characters.
  static std::string OfflineName(const std::string& name);
  // A name may hold no more than five digits.
  static bool CheckNumberCountInName(const std::string& name);
  // Whether the configuration forbids that name as a whole.
  static bool IsForbidden(const std::string& name);
};
