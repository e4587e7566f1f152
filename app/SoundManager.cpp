/*
 * Plays music and effects through a fixed row of sources, one for each EAudioSource. A call names
 * an effect, AnyOf draws one of its clips from the mixer, and the source plays it either over its
 * own sound or as its own sound, which can loop, pause and go on. Whether the player's switch for
 * effects counts is decided in the single calls, not in the sources.
 */
#include "app/SoundManager.h"

#include "app/Settings.h"
#include "base/Log.h"
#include "base/Random.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"

COMPONENT(SoundManager);
COMPONENT(PlayLionHelloSound);

namespace {

using enum EAudioSource;

template <class Sound>
AudioClip AnyOf(Sound sound) {
  // A name without clips gives an empty AudioClip, which the callers below test for before they
  // touch a source.
  auto clips = Of<Mixer>().Clips(NameOf(sound));
  return clips.empty() ? AudioClip() : clips[size_t(Of<Random>().Below(int(clips.size())))];
}

// A loop goes on though it was stopped; a single sound only where it was paused.
void GoOn(SoundSource& source) {
  if (source.IsLoop() && !source.IsPlaying())
    source.Play();
  else
    source.Resume();
}

}  // namespace

void SoundManager::OnInstance() {
  // At() takes the enumerator's value as the index, so there must be a source for each. The
  // background has to stay the first: isBackgroundMusicPlaying asks the front one, and Effects()
  // is all but that.
  for (size_t i = 0; i < AllOf<EAudioSource>().size(); ++i) audioSource.push_back(Of<Mixer>().NewSource());
  At(AUDIO_SOURCE_BACKGROUND).SetLoop(true);
  Of<Buttons>().clicked = [this] { PlaySfxOneShot(AUDIO_SOURCE_SFX, EGameSfx::SFX_CLICK); };
}

void SoundManager::PlayBackgroundMusic(EGameMusic music) {
  auto& source = At(AUDIO_SOURCE_BACKGROUND);
  AudioClip clip = AnyOf(music);
  if (source.IsPlaying() && source.Clip() == clip) return Log::Info("Not playing BG Sound ");
  source.SetClip(clip);
  source.Play();
}

bool SoundManager::isBackgroundMusicPlaying() const {
  return audioSource.front().IsPlaying();
}

void SoundManager::SetBackgroundMusicVolume(double volume) {
  SetSfxVolume(AUDIO_SOURCE_BACKGROUND, volume);
}

void SoundManager::StopBackgroundMusic() {
  At(AUDIO_SOURCE_BACKGROUND).Stop();
}

void SoundManager::PauseBackgroundMusic() {
  At(AUDIO_SOURCE_BACKGROUND).Pause();
}

void SoundManager::ResumeBackgroundMusic() {
  GoOn(At(AUDIO_SOURCE_BACKGROUND));
}

void SoundManager::PlaySfxOneShot(EAudioSource source, EGameSfx effect) {
  // The 1.0 must stay a double. A plain 1 would choose the overload that takes a clip's number and
  // play the effect's second sound.
  if (Of<Settings>().sfxOn) PlaySfxOneShot(source, effect, 1.0);
}

void SoundManager::PlaySfxOneShot(EAudioSource source, EGameSfx effect, double volume) {
  At(source).PlayOneShot(AnyOf(effect), float(volume));
}

void SoundManager::PlaySfxOneShot(EAudioSource source, EGameSfx effect, int clip, double stopDelay) {
  auto clips = Of<Mixer>().Clips(NameOf(effect));
  // A number out of range is silence: with three clips, 0 to 2 play.
  if (clip < 0 || size_t(clip) >= clips.size()) return;
  At(source).PlayOneShot(clips[size_t(clip)]);
  if (stopDelay != 0) MuteAudioSource(source, stopDelay);
}

Routine SoundManager::MuteAudioSource(EAudioSource source, double delay) {
  // The source is stopped, not the one sound, so whatever else began on it during the wait ends
  // too.
  co_await Seconds(delay);
  At(source).Stop();
}

void SoundManager::PlaySfxSound(EAudioSource source, EGameSfx effect) {
  AudioClip clip = AnyOf(effect);
  // Without a clip the source keeps what it has. The loop flag isn't touched below either, so on a
  // source that was set to loop the effect repeats.
  if (!clip) return;
  At(source).SetClip(clip);
  At(source).Play();
}

void SoundManager::PlaySfxLoop(EAudioSource source, EGameSfx effect) {
  // The assignment comes first in the condition, so that the loop is ready on its source even
  // while effects are off.
  if (AssignSfxLoop(source, effect) && Of<Settings>().sfxOn) At(source).Play();
}

bool SoundManager::AssignSfxLoop(EAudioSource source, EGameSfx effect) {
  AudioClip clip = AnyOf(effect);
  if (!clip) return false;
  At(source).SetLoop(true);
  At(source).SetClip(clip);
  return true;
}

void SoundManager::StopSfxLoop(EAudioSource source, EGameSfx effect) {
  // The effect only tells whether there is such a sound; the source is stopped and emptied
  // whatever it holds.
  if (AnyOf(effect)) StopSfxSound(source, true);
}

void SoundManager::PlaySfxForBtn() {
  if (!Of<Settings>().sfxOn) return;
  // Clearing also takes off the loop flag, without which the click would repeat after a loop.
  StopSfxSound(AUDIO_SOURCE_SFX2, true);  // parties go on there, too
  PlaySfxSound(AUDIO_SOURCE_SFX2, EGameSfx::SFX_CLICK);
}

bool SoundManager::isSfxPlaying(EAudioSource source, bool stop) {
  if (stop) At(source).Stop();
  return At(source).IsPlaying();
}

void SoundManager::SetSfxVolume(EAudioSource source, double volume) {
  At(source).SetVolume(float(volume));
}

void SoundManager::SetAllSfxVolume(double volume) {
  SetSfxVolume(AUDIO_SOURCE_SFX, volume);
}

void SoundManager::StopSfxSound(EAudioSource source, bool clear) {
  At(source).Stop();
  if (!clear) return;
  At(source).SetLoop(false);
  At(source).SetClip({});
}

void SoundManager::PauseSfxSound(EAudioSource source) {
  At(source).Pause();
}

void SoundManager::ResumeSfxSound(EAudioSource source) {
  At(source).Play();
}

void SoundManager::PauseAllSfxSound() {
  for (auto& source : Effects()) source.Pause();
}

void SoundManager::ResumeAllSfxSound() {
  for (auto& source : Effects()) GoOn(source);
}

void SoundManager::StopAllSfx() {
  for (auto& source : Effects()) source.Stop();
}

void SoundManager::StopAll() {
  StopBackgroundMusic();
  StopAllSfx();
}

void SoundManager::PauseAll() {
  PauseBackgroundMusic();
  PauseAllSfxSound();
}

void SoundManager::ResumeAll() {
  ResumeBackgroundMusic();
  ResumeAllSfxSound();
}

// To be called only once the manager exists.
void PlaySound(EGameSfx effect) {
  SoundManager::Instance()->PlaySfxOneShot(AUDIO_SOURCE_SFX, effect);
}

void PlayLionHelloSound::OnEnable() {
  SoundManager::Instance()->PlaySfxOneShot(AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
}
