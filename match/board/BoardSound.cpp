/*
 * Plays the board's effects behind one shared check, so that the sound setting and the online
 * result screen silence single effects and token steps alike.
 */
#include "match/board/BoardSound.h"

#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"

namespace {

bool IsHeard() {
  return Of<Settings>().sfxOn && !ScreenFlow::Instance()->IsOn(EGameScreens::ONLINE_RESULT);
}

}  // namespace

void BoardSound(EGameSfx effect, EAudioSource source) {
  if (IsHeard()) SoundManager::Instance()->PlaySfxOneShot(source, effect);
}

void StepSound(int step) {
  if (IsHeard())
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::TOKEN_MOVE, step, 0);
}
