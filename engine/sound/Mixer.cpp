/*
 * Keeps the time of sounds apart from making them heard. Calls on a SoundSource only change its
 * State; once a frame Mixer::Advance goes over the sources, tells the speaker what has ended, lets
 * Hear start or adjust what still plays, and then moves the positions on. An end follows from the
 * clip's length and not from the device, so the course of play is the same without one. Handles
 * and mixer share the State, and its use count shows when the last handle is gone.
 */
#include "engine/sound/Mixer.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>

#include "base/Log.h"
#include "engine/sound/Speaker.h"

struct SoundSource::Voice {
  AudioClip clip;
  float volume = 1;
  double position = 0;
  bool paused = false;
  // What the speaker knows of it.
  bool started = false, endless = false;
  // The speaker's number for it: 0 until it has started, and also when the speaker can't play it.
  int sound = 0;
};

namespace {

// The length of a WAV file as our synthesiser writes it; 0 for anything else, or when the file is cut short.
double SecondsOf(const std::string& path) {
  struct {
    char riff[4];
    uint32_t size;
    char wave[8];
    uint32_t formatSize;
    uint16_t format, channels;
    uint32_t rate, bytesPerSecond;
    uint16_t frame, bits;
    char data[4];
    uint32_t dataSize;
  } header;
  // The struct is filled straight from the file, so padding would shift its fields.
  static_assert(sizeof header == 44);
  std::ifstream file(path, std::ios::binary);
  if (!file.read(reinterpret_cast<char*>(&header), sizeof header)) return 0;
  if (std::memcmp(header.riff, "RIFF", 4) || std::memcmp(header.wave, "WAVEfmt ", 8) ||
      std::memcmp(header.data, "data", 4) || header.bytesPerSecond == 0) {
    return 0;
  }
  std::error_code error;
  // The sum is 64 bits wide, as a data size near 4 GB would wrap in 32.
  if (std::filesystem::file_size(path, error) < sizeof header + uint64_t{header.dataSize}) return 0;
  // At 176400 bytes a second, 352800 bytes of data last 2 seconds.
  return double(header.dataSize) / header.bytesPerSecond;
}

}  // namespace

struct SoundSource::State {
  AudioClip clip;
  bool loop = false, mute = false;
  float volume = 1;
  std::optional<Voice> own;
  std::vector<Voice> shots;
  std::vector<int> ended;  // sounds that the speaker is still to stop

  template <class F>
  void Each(F&& call) {
    if (own) call(*own);
    for (Voice& shot : shots) call(shot);
  }
  void EndOwn() {
    // A voice that never started has the number 0, which the speaker gives to no voice, so
    // stopping it does nothing.
    if (own) ended.push_back(own->sound);
    own.reset();
  }
  bool IsEndless(const Voice& voice) const { return loop && own && &voice == &*own; }

  void Advance(double seconds) {
    Each([&](Voice& voice) {
      if (!voice.paused) voice.position += seconds;
    });
    // One-shots are never endless, so the speaker ends them by itself and nothing goes to ended.
    std::erase_if(shots, [](const Voice& shot) { return shot.position >= shot.clip.seconds; });
    if (!own || own->position < own->clip.seconds) return;
    if (loop) {
      // A clip of 2 seconds that has come to 2.2 goes on at 0.2, so that slow frames don't shift
      // the rounds.
      own->position = std::fmod(own->position, own->clip.seconds);
      // The speaker lets a single one run out, so Hear has to start it again, now as a loop.
      if (!own->endless) own->started = false;  // it began as a single one
    } else {
      // The loop was switched off midway; the speaker still repeats it and must be told.
      if (own->endless) ended.push_back(own->sound);
      own.reset();
    }
  }
};

void SoundSource::SetClip(const AudioClip& clip) {
  state->EndOwn();
  state->clip = clip;
}
const AudioClip& SoundSource::Clip() const {
  return state->clip;
}
void SoundSource::SetLoop(bool loop) {
  state->loop = loop;
}
bool SoundSource::IsLoop() const {
  return state->loop;
}
void SoundSource::SetVolume(float volume) {
  state->volume = std::clamp(volume, 0.f, 1.f);
}
void SoundSource::SetMute(bool mute) {
  state->mute = mute;
}

void SoundSource::Play() {
  // Asked before Resume, which clears the flag.
  bool wasPaused = state->own && state->own->paused;
  Resume();
  if (wasPaused) return;
  state->EndOwn();
  if (state->clip) state->own = Voice{.clip = state->clip};
}

void SoundSource::PlayOneShot(const AudioClip& clip, float volume) {
  if (clip) state->shots.push_back({.clip = clip, .volume = std::clamp(volume, 0.f, 1.f)});
}

void SoundSource::Pause() {
  state->Each([](Voice& voice) { voice.paused = true; });
}

void SoundSource::Resume() {
  state->Each([](Voice& voice) { voice.paused = false; });
}

void SoundSource::Stop() {
  state->EndOwn();
  for (Voice& shot : state->shots) state->ended.push_back(shot.sound);
  state->shots.clear();
}

bool SoundSource::IsPlaying() const {
  bool playing = false;
  state->Each([&](Voice& voice) { playing |= !voice.paused; });
  return playing;
}

double SoundSource::Position() const {
  return state->own ? state->own->position : 0;
}

Mixer::Mixer() = default;
Mixer::~Mixer() = default;

void Mixer::Open(const std::string& folder, bool audible) {
  this->folder = folder;
  this->audible = audible;
  known.clear();
  speaker.reset();
}

std::vector<AudioClip> Mixer::Clips(const std::string& name) {
  std::vector<AudioClip> clips;
  auto next = [&] { return name + "-" + std::to_string(clips.size()); };
  do {
    // Broken clips stay in the list until the loop is over, because its size gives the next
    // number. The first is asked for even when its file is missing, so that this gets logged.
    clips.push_back(Clip(next()));
  } while (std::filesystem::exists(folder + "/" + next() + ".wav"));
  std::erase_if(clips, [](const AudioClip& clip) { return !clip; });
  return clips;
}

AudioClip Mixer::Clip(const std::string& name) {
  // Clips compare by name alone. Broken ones are remembered too, so their file isn't read again.
  auto place = std::find(known.begin(), known.end(), AudioClip{name});
  if (place != known.end()) return *place;
  AudioClip clip{name, SecondsOf(folder + "/" + name + ".wav")};
  if (!clip) Log::Warning("The sound {} is missing or broken", name);
  known.push_back(clip);
  return clip;
}

SoundSource Mixer::NewSource() {
  sources.push_back(std::make_shared<SoundSource::State>());
  return SoundSource(sources.back());
}

SoundSource Mixer::NewSolo() {
  SoundSource source = NewSource();
  // A weak pointer, as a shared one would count as a handle and keep the source from ever being
  // dropped.
  solo = source.state;
  return source;
}

void Mixer::SetHeld(bool held) {
  this->held = held;
}

void Mixer::Advance(double seconds) {
  for (auto& source : sources) {
    // Only the mixer's own pointer is left. Stop puts the sounds into ended, and they reach the
    // speaker just below, before the source is erased.
    if (source.use_count() == 1) SoundSource(source).Stop();
    if (speaker) {
      for (int sound : source->ended) speaker->Stop(sound);
    }
    source->ended.clear();
    source->Each([&](SoundSource::Voice& voice) { Hear(*source, voice); });
    if (!held) source->Advance(seconds);
  }
  std::erase_if(sources, [](auto& source) { return source.use_count() == 1; });
}

// Tells the speaker what has changed. A sound begins before its time is counted: so even one that is shorter
// than a slow frame is heard.
void Mixer::Hear(const SoundSource::State& source, SoundSource::Voice& voice) {
  bool silent = held || voice.paused;
  auto only = solo.lock();
  bool unheard = source.mute || (only && only.get() != &source);
  // At volume 0 a sound still starts and runs on, so it is at the right place when it is heard
  // again.
  float volume = unheard ? 0 : source.volume * voice.volume;
  if (!voice.started && !silent && audible) {
    if (!speaker) speaker = std::make_unique<Speaker>(folder);
    // Set even if Start returns 0, so that a sound that can't be played isn't tried again every
    // frame.
    voice.started = true;
    voice.endless = source.IsEndless(voice);
    voice.sound = speaker->Start(voice.clip.name, voice.endless, volume);
  }
  if (!voice.sound) return;
  speaker->SetVolume(voice.sound, volume);
  speaker->SetPaused(voice.sound, silent);
}
