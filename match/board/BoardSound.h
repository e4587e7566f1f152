#pragma once

#include "app/EGameSfx.h"

// A sound of the board. It is silent under the screens that come after a match.
void BoardSound(EGameSfx effect, EAudioSource source = EAudioSource::AUDIO_SOURCE_SFX);
// One step of a token: each sounds higher than the one before.
void StepSound(int step);
