#pragma once

#include "app/EGameSfx.h"

// What the player has switched on: `Of<Settings>()`. It is the device's own and stays at a logout.
struct Settings {
  bool musicOn = true, sfxOn = true, vibOn = false, notifOn = true, isChatDisable = false;

  // As they were left last time.
  void GameSettingSetUp();
  // These act on what sounds now.
  static void ToggleMusic(bool on, EGameMusic music);
  static void ToggleSfx();
};
