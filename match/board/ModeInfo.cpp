/*
 * Shows the introduction to a mode the first time it is played and sets a mark in the device's
 * store, one for each mode, so that later calls return early.
 */
#include "match/board/ModeInfo.h"

#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/Banner.h"

COMPONENT(ModeInfo);

void ModeInfo::ShowOnce(bool isQuick) {
  auto& store = Of<Device>().Protected();
  const char* seen = isQuick ? "quickModeGameFirstTime" : "classicModeGameFirstTime";
  if (store.GetInt(seen) != 0) return;
  store.Set(seen, 1);
  auto info = Of<Templates>().Copy<ModeInfo>("ModeInfo", Banner::Queue());
  info->words->SetTerm(isQuick ? "private.quick-info" : "private.classic-info");
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
}

void ModeInfo::OnCreate() {
  Btn_Close->onClick += Handler(Get<Banner>(), &Banner::Close);
}

void ModeInfo::OnFrame() {
  // Asked again on every frame, since nothing here listens for a change of screen.
  if (!ScreenFlow::Instance()->IsOn(EGameScreens::GAME)) Get<Banner>()->Close();
}
