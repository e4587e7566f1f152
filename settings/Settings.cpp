/*
 * Loads the switches from the device's protected store and hands commands for music and effects to
 * the SoundManager.
 */
#include "settings/Settings.h"

#include "app/PreferenceKeys.h"
#include "app/SoundManager.h"
#include "engine/Device.h"

// Reads under the same names that SettingSwitch writes; the second argument stands in where
// nothing was saved.
void Settings::GameSettingSetUp() {
  auto& store = Of<Device>().Protected();
  musicOn = store.GetBool(NameOf(EKey::MUSIC), true);
  sfxOn = store.GetBool(NameOf(EKey::SFX), true);
  notifOn = store.GetBool(NameOf(EKey::NOTIFICATION), true);
  vibOn = store.GetBool(NameOf(EKey::VIBRATION), false);
  isChatDisable = store.GetBool(NameOf(EKey::IS_CHAT_DISABLE), false);
}

void Settings::ToggleMusic(bool on, EGameMusic music) {
  if (on)
    SoundManager::Instance()->PlayBackgroundMusic(music);
  else
    SoundManager::Instance()->StopBackgroundMusic();
}

void Settings::ToggleSfx() {
  // Only silences what is sounding; sfxOn stays as it is.
  SoundManager::Instance()->StopAllSfx();
}
