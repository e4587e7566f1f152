#include "engine/sound/Speaker.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <cmath>

#include "base/Log.h"

namespace {

constexpr int kRate = 44100, kChannels = 32;
constexpr int kBuffer = 1024;  // 23 ms: a tap is heard at once, and a busy phone doesn't stutter

}  // namespace

Speaker::Speaker(const std::string& folder) : folder(folder) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
    Log::Info("No sound: {}", SDL_GetError());
    return;
  }
  open = Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, kBuffer, nullptr, 0) == 0;
  if (!open) {
    Log::Info("No sound: {}", Mix_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return;
  }
  soundOn.resize(Mix_AllocateChannels(kChannels));
}

Speaker::~Speaker() {
  if (!open) return;
  Mix_HaltChannel(-1);
  for (auto& [name, chunk] : loaded) Mix_FreeChunk(chunk);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

int Speaker::Start(const std::string& clip, bool loop, float volume) {
  if (!open) return 0;
  Mix_Chunk* chunk = Load(clip);
  if (!chunk) return 0;
  int channel = Mix_PlayChannel(-1, chunk, loop ? -1 : 0);
  if (channel < 0) return 0;
  soundOn[channel] = ++last;
  SetVolume(last, volume);
  return last;
}

void Speaker::SetVolume(int sound, float volume) {
  if (int channel = ChannelOf(sound); channel >= 0) Mix_Volume(channel, std::lround(volume * MIX_MAX_VOLUME));
}

void Speaker::SetPaused(int sound, bool paused) {
  int channel = ChannelOf(sound);
  if (channel >= 0) paused ? Mix_Pause(channel) : Mix_Resume(channel);
}

void Speaker::Stop(int sound) {
  constexpr int kFade = 15;  // milliseconds: a sound cut off at once clicks
  int channel = ChannelOf(sound);
  if (channel < 0) return;
  if (Mix_Paused(channel)) {
    Mix_HaltChannel(channel);
  } else {
    Mix_FadeOutChannel(channel, kFade);
  }
  soundOn[channel] = 0;
}

Mix_Chunk* Speaker::Load(const std::string& clip) {
  auto [place, isNew] = loaded.try_emplace(clip);
  if (isNew) {
    place->second = Mix_LoadWAV((folder + "/" + clip + ".wav").c_str());
    if (!place->second) Log::Warning("The sound {} can't be played: {}", clip, Mix_GetError());
  }
  return place->second;
}

int Speaker::ChannelOf(int sound) const {
  for (size_t i = 0; sound && i < soundOn.size(); i++) {
    if (soundOn[i] == sound) return i;
  }
  return -1;
}
