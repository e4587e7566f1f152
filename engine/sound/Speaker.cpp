/*
 * Mixes the sounds that play into the device's buffer. Two threads meet here: callers start and
 * change voices, while the device's thread runs Fill, which adds up the voices, drops the finished
 * ones and softens the peaks. Both touch the list of voices only under the device's lock, which
 * SDL also holds during the callback. Waves are decoded once and without the lock, and voices only
 * point to them, so a wave must stay as long as a voice uses it.
 */
#include "engine/sound/Speaker.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "base/Log.h"

namespace {

constexpr int kRate = 44100, kChannels = 2;
constexpr int kBuffer = 1024;  // 23 ms: a tap is heard at once, and a busy phone doesn't stutter
constexpr float kStep = 1 / (0.01f * kRate);       // from silence to full volume in 10 ms
constexpr float kFade = 1 / (0.15f * kRate);       // of what is stopped
constexpr size_t kMusic = 15 * kRate * kChannels;  // no effect is that long

// Many sounds at once can be more than the device takes: what would be cut is rounded off.
float Soften(float value) {
  constexpr float kKnee = 0.8f, kRoom = 1 - kKnee;
  float size = std::abs(value);
  // 1.2 is 0.4 above the knee; tanh(0.4 / 0.2) is 0.96, so 0.8 + 0.2 * 0.96 = 0.99 comes out. The
  // curve leaves the knee with slope 1 and so without an edge.
  return size < kKnee ? value : std::copysign(kKnee + kRoom * std::tanh((size - kKnee) / kRoom), value);
}

}  // namespace

Speaker::Speaker(const std::string& folder) : folder(folder) {
  SDL_AudioSpec wanted{};
  wanted.freq = kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = kChannels;
  wanted.samples = kBuffer;
  wanted.userdata = this;
  wanted.callback = [](void* speaker, Uint8* out, int bytes) {
    static_cast<Speaker*>(speaker)->Fill(reinterpret_cast<float*>(out), size_t(bytes) / sizeof(float));
  };
  bool ready = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  // No other format is allowed, so SDL converts if the device differs, and Fill can count on
  // stereo floats.
  if (ready) device = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
  if (!device) Log::Info("No sound: {}", SDL_GetError());
  if (!device && ready) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  SDL_PauseAudioDevice(device, false);
}

Speaker::~Speaker() {
  if (!device) return;
  // The callback no longer runs after this, so the voices and waves can go.
  SDL_CloseAudioDevice(device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

int Speaker::Start(const std::string& clip, bool loop, float volume) {
  if (!device) return 0;
  // Must come before Load: a long wave just loaded has no voice yet and would be dropped at once.
  ForgetMusic();
  // The reference and the voice's pointer stay valid when more is loaded, as a map doesn't move
  // its entries.
  const Wave& wave = Load(clip);
  if (wave.empty()) return 0;
  SDL_LockAudioDevice(device);
  // A loop joins its own end, so it begins in full swing.
  voices.push_back(
      {.sound = ++last, .wave = &wave, .loop = loop, .volume = volume, .level = loop ? 0 : volume});
  SDL_UnlockAudioDevice(device);
  return last;
}

template <class F>
void Speaker::Change(int sound, F change) {
  if (!device) return;
  SDL_LockAudioDevice(device);
  for (Voice& voice : voices) {
    if (voice.sound == sound) change(voice);
  }
  SDL_UnlockAudioDevice(device);
}

void Speaker::SetVolume(int sound, float volume) {
  Change(sound, [&](Voice& voice) { voice.volume = volume; });
}

void Speaker::SetPaused(int sound, bool paused) {
  Change(sound, [&](Voice& voice) { voice.paused = paused; });
}

void Speaker::Stop(int sound) {
  Change(sound, [](Voice& voice) { voice.stopped = true; });
}

const Speaker::Wave& Speaker::Load(const std::string& clip) {
  auto [place, isNew] = loaded.try_emplace(clip);
  Wave& wave = place->second;
  if (!isNew) return wave;
  SDL_AudioSpec found;
  Uint8* bytes = nullptr;
  Uint32 size = 0;
  // The entry stays behind empty, so a broken file is warned of once, and Start returns 0 for it
  // from then on.
  if (!SDL_LoadWAV((folder + "/" + clip + ".wav").c_str(), &found, &bytes, &size)) {
    Log::Warning("The sound {} can't be played: {}", clip, SDL_GetError());
    return wave;
  }
  SDL_AudioStream* stream =
      SDL_NewAudioStream(found.format, found.channels, found.freq, AUDIO_S16SYS, kChannels, kRate);
  SDL_AudioStreamPut(stream, bytes, int(size));
  SDL_AudioStreamFlush(stream);
  wave.resize(size_t(SDL_AudioStreamAvailable(stream)) / sizeof(int16_t));
  SDL_AudioStreamGet(stream, wave.data(), int(wave.size() * sizeof(int16_t)));
  SDL_FreeAudioStream(stream);
  SDL_FreeWAV(bytes);
  return wave;
}

// Once it has ended: effects come again soon, but a piece of music takes megabytes.
void Speaker::ForgetMusic() {
  SDL_LockAudioDevice(device);
  std::erase_if(loaded, [this](const auto& entry) {
    auto plays = [&](const Voice& voice) { return voice.wave == &entry.second; };
    return entry.second.size() > kMusic && std::none_of(voices.begin(), voices.end(), plays);
  });
  SDL_UnlockAudioDevice(device);
}

void Speaker::Fill(float* out, size_t size) {
  std::fill_n(out, size, 0.f);
  for (Voice& voice : voices) Add(voice, out, size);
  std::erase_if(voices, [](const Voice& voice) {
    // A loop is set back to 0 on reaching its end, so only Stop removes it. A paused voice stays,
    // silent, and keeps its place.
    return voice.at == voice.wave->size() || (voice.stopped && voice.level == 0);
  });
  std::transform(out, out + size, out, Soften);
}

void Speaker::Add(Voice& voice, float* out, size_t size) {
  const Wave& wave = *voice.wave;
  float aim = voice.paused || voice.stopped ? 0 : voice.volume, step = voice.stopped ? kFade : kStep;
  for (size_t i = 0; i < size && voice.at < wave.size(); i += kChannels) {
    // The last step is cut to what remains, so the level meets its aim exactly and can be compared
    // with 0. From silence to full volume takes 441 frames.
    voice.level += std::clamp(aim - voice.level, -step, step);
    // The place doesn't move on, so a paused voice later continues from here; one that merely has
    // volume 0 runs on.
    if (voice.level == 0 && (voice.paused || voice.stopped)) return;
    for (size_t side = 0; side < kChannels; ++side)
      out[i + side] += voice.level / 32768 * wave[voice.at + side];
    voice.at += kChannels;
    if (voice.loop && voice.at == wave.size()) voice.at = 0;
  }
}
