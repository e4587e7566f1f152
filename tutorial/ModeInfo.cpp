/*
 * Puts up a banner with the rules of quick or classic mode and greets with the lion's voice, once
 * for each mode, remembered by a key in the device's store.
 */
#include "tutorial/ModeInfo.h"

#include "app/SoundManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "menu/Banner.h"

void ShowModeInfoOnce(bool isQuick) {
  auto& store = Of<Device>().Protected();
  const char* seen = isQuick ? "quickModeGameFirstTime" : "classicModeGameFirstTime";
  if (store.GetInt(seen) != 0) return;
  // Stored before the banner is made, so it counts as seen however soon it is closed.
  store.Set(seen, 1);
  auto banner = Of<Templates>().Copy<Banner>("ModeInfo", Banner::Queue());
  banner->Object().FindBelow("words")->Get<::Text>()->SetTerm(isQuick ? "private.quick-info"
                                                                       : "private.classic-info");
  banner->Object().FindBelow("Btn_Close")->Get<Button>()->onClick += Handler(banner, &Banner::Close);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
}
