#pragma once

#include <map>
#include <string>
#include <vector>

struct Mix_Chunk;

// The device that makes sounds heard. Without one it takes the same calls and stays silent.
class Speaker {
 public:
  explicit Speaker(const std::string& folder);
  ~Speaker();
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;

  // A number for the calls below; 0 when it can't be heard. Numbers of sounds that have ended do nothing.
  int Start(const std::string& clip, bool loop, float volume);
  void SetVolume(int sound, float volume);
  void SetPaused(int sound, bool paused);
  void Stop(int sound);

 private:
  Mix_Chunk* Load(const std::string& clip);
  int ChannelOf(int sound) const;

  std::string folder;
  bool open = false;
  int last = 0;
  std::vector<int> soundOn;  // each channel
  std::map<std::string, Mix_Chunk*> loaded;
};
