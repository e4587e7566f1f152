#pragma once

#include <span>
#include <vector>

#include "app/EGameSfx.h"
#include "engine/core/Singleton.h"
#include "engine/sound/Mixer.h"
#include "engine/template/Fields.h"

// Music on one source and effects on four. Where an effect has several sounds, one of them is drawn. A sound
// that isn't there is silence. How loud each is stands in its score.
class SoundManager : public WholeRun<SoundManager> {
 public:
  // Goes on when the same piece plays already.
  void PlayBackgroundMusic(EGameMusic music);
  bool isBackgroundMusicPlaying() const;
  void SetBackgroundMusicVolume(double volume);
  void StopBackgroundMusic();
  void PauseBackgroundMusic();
  void ResumeBackgroundMusic();

  // Once, over whatever the source plays, while the player has effects switched on.
  void PlaySfxOneShot(EAudioSource source, EGameSfx effect);
  // The same as the source's own sound, again and again. While effects are off it is only made ready.
  void PlaySfxLoop(EAudioSource source, EGameSfx effect);
  void PlaySfxForBtn();  // a click, instead of whatever its source plays
  // From here on the calls play even while the player has effects switched off.
  void PlaySfxOneShot(EAudioSource source, EGameSfx effect, double volume);
  // That sound of the effect; with a delay the whole source is stopped so many seconds later.
  void PlaySfxOneShot(EAudioSource source, EGameSfx effect, int clip, double stopDelay = 0);
  // As the source's own sound, which can be paused and played again.
  void PlaySfxSound(EAudioSource source, EGameSfx effect);
  // Without playing; false when there is no such sound.
  bool AssignSfxLoop(EAudioSource source, EGameSfx effect);
  void StopSfxLoop(EAudioSource source, EGameSfx effect);

  // With `stop` what plays is stopped first, and the answer is no.
  bool isSfxPlaying(EAudioSource source, bool stop = false);
  void stopSfxPlaying(EAudioSource source, bool stop = false) { isSfxPlaying(source, stop); }
  void SetSfxVolume(EAudioSource source, double volume);
  void SetAllSfxVolume(double volume);  // of the main source of effects
  void StopSfxSound(EAudioSource source, bool clear = false);
  void PauseSfxSound(EAudioSource source);
  void ResumeSfxSound(EAudioSource source);
  void PauseAllSfxSound();
  void ResumeAllSfxSound();
  void StopAllSfx();
  void StopAll();
  void PauseAll();
  void ResumeAll();

  // How long the sound of a gift or an emoji waits once that is shown, by its number.
  std::vector<float> GiftSfxDelay, EmojiSfxDelay;
  OPTIONAL_FIELDS(GiftSfxDelay, EmojiSfxDelay)

 private:
  void OnInstance() override;
  void OnPause(bool paused) override { Of<Mixer>().SetHeld(paused); }
  Routine MuteAudioSource(EAudioSource source, double delay);
  SoundSource& At(EAudioSource source) { return audioSource[size_t(source)]; }
  std::span<SoundSource> Effects() { return std::span(audioSource).subspan(1); }

  std::vector<SoundSource> audioSource;  // by EAudioSource
};

// What nearly everyone calls: the effect once, on the first source of effects.
void PlaySound(EGameSfx effect);

// The lion says hello whenever its object is shown.
class PlayLionHelloSound : public Component {
 private:
  void OnEnable() override;
};
