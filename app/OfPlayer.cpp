/*
 * Empties the player's states and deletes the protected preferences whose keys PreferenceOfPlayer
 * objects have registered.
 */
#include "app/OfPlayer.h"

#include "engine/Device.h"

// Being local, the list is made on first use, even by a static object's constructor.
static std::vector<const char*>& Preferences() {
  static std::vector<const char*> keys;
  return keys;
}

PreferenceOfPlayer::PreferenceOfPlayer(const char* key) {
  Preferences().push_back(key);
}

void PlayerStates::ForgetPlayer() {
  for (auto& empty : emptying) empty();
  for (auto key : Preferences()) Of<Device>().Protected().Delete(key);
}
