#pragma once

#include <memory>
#include <string>
#include <vector>

class Speaker;

// A sound by its name. An empty one stands for a sound that isn't there: it can be played and is silence.
struct AudioClip {
  std::string name;
  double seconds = 0;

  explicit operator bool() const { return seconds > 0; }
  bool operator==(const AudioClip& other) const { return name == other.name; }
};

// A place that sounds come from: one clip of its own, and any number of one-shots over it. Copies are the
// same source; it falls silent with the last of them.
class SoundSource {
 public:
  void SetClip(const AudioClip& clip);  // ends what the source's own clip plays
  const AudioClip& Clip() const;
  void SetLoop(bool loop);
  bool IsLoop() const;
  void SetVolume(float volume);  // 0 to 1, for the one-shots too
  void SetMute(bool mute);       // time goes on, unheard

  void Play();  // from the beginning; a paused source goes on where it was
  void PlayOneShot(const AudioClip& clip, float volume = 1);
  void Pause();
  void Resume();  // only what was paused
  void Stop();    // the one-shots too; the clip stays
  bool IsPlaying() const;
  double Position() const;  // seconds into its own clip

 private:
  friend class Mixer;
  struct Voice;
  struct State;
  explicit SoundSource(std::shared_ptr<State> state) : state(std::move(state)) {}
  std::shared_ptr<State> state;
};

// Keeps time for all sources, and lets them be heard when there is a device. What plays and for how long is
// the same without one.
class Mixer {
 public:
  Mixer();
  ~Mixer();
  Mixer(const Mixer&) = delete;
  Mixer& operator=(const Mixer&) = delete;

  // Where the sounds are. The device is opened at the first Advance that has something to play.
  void Open(const std::string& folder, bool audible);

  // The sounds of one name that may stand for each other: "NAME-0.wav", "NAME-1.wav" and so on.
  std::vector<AudioClip> Clips(const std::string& name);
  // One sound by its file's name without the ending. A missing or broken one is logged once.
  AudioClip Clip(const std::string& name);

  SoundSource NewSource();
  // One that is heard alone: all else goes on in silence as long as it exists.
  SoundSource NewSolo();

  // Holds everything, as when the game is in the background; no source changes its state.
  void SetHeld(bool held);
  // Once a frame, after it was drawn.
  void Advance(double seconds);

 private:
  void Hear(const SoundSource::State& source, SoundSource::Voice& voice);

  std::string folder;
  bool audible = false, held = false;
  std::vector<AudioClip> known;
  std::vector<std::shared_ptr<SoundSource::State>> sources;
  std::weak_ptr<SoundSource::State> solo;
  std::unique_ptr<Speaker> speaker;
};
