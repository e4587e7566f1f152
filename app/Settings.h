#pragma once

// What the player has switched on: `Of<Settings>()`. It is the device's own and stays at a logout.
struct Settings {
  bool musicOn = true, sfxOn = true, vibOn = false, notifOn = true, isChatDisable = false;

  // As they were left last time.
  void GameSettingSetUp();
  // Plays the music of the scene that the player is in, or none when it is switched off. A match has none.
  static void PlayMusic();
};
