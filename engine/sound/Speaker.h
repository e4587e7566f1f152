#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// The device that makes sounds heard. Without one it takes the same calls and stays silent. Whatever is
// started midway, paused or made louder passes over within a few milliseconds: a jump would click. What is
// stopped dies away a little more slowly: it may be in full swing.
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
  using Wave = std::vector<int16_t>;  // left and right in turn
  struct Voice {
    int sound;
    const Wave* wave;
    bool loop;
    float volume;
    float level;  // on its way to the volume
    bool paused = false, stopped = false;
    size_t at = 0;
  };

  const Wave& Load(const std::string& clip);
  void ForgetMusic();
  template <class F>
  void Change(int sound, F change);
  // Called by the device, in a thread of its own.
  void Fill(float* out, size_t size);
  static void Add(Voice& voice, float* out, size_t size);

  std::string folder;
  unsigned device = 0;
  int last = 0;
  std::map<std::string, Wave> loaded;
  std::vector<Voice> voices;  // only while the device is locked
};
