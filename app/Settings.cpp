/*
 * Reads the player's switches from the device's protected store, each with a default for when none
 * was saved, and picks the background music by scene. PlayMusic looks at switch and scene only
 * when called, so it must be called again when either changes.
 */
#include "app/Settings.h"

#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "engine/Device.h"

void Settings::GameSettingSetUp() {
  auto& store = Of<Device>().Protected();
  musicOn = store.GetBool(NameOf(EKey::MUSIC), true);
  sfxOn = store.GetBool(NameOf(EKey::SFX), true);
  notifOn = store.GetBool(NameOf(EKey::NOTIFICATION), true);
  vibOn = store.GetBool(NameOf(EKey::VIBRATION), false);
  isChatDisable = store.GetBool(NameOf(EKey::IS_CHAT_DISABLE), false);
}

void Settings::PlayMusic() {
  constexpr std::pair<EScene, EGameMusic> kMusic[] = {{EScene::Menu, EGameMusic::MUSIC_MENU},
                                                      {EScene::Map, EGameMusic::CITY_MUSIC},
                                                      {EScene::Business, EGameMusic::MUSIC_CITY}};
  for (auto [scene, music] : kMusic)
    if (Of<Settings>().musicOn && IsIn(scene)) return SoundManager::Instance()->PlayBackgroundMusic(music);
  // Reached with music off as well as in a scene without a row.
  SoundManager::Instance()->StopBackgroundMusic();
}
