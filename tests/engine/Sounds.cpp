/*
 * Plays small WAV files, made on the spot, through a Mixer and checks what sounds, at which
 * position, and what is logged. The mixer's clock moves by Advance alone, so ten-second clips cost
 * no real waiting. The fixture opens the mixer without a device; two tests open it again with one,
 * first a driver that doesn't exist, then one that writes the output to a file. Those two choose
 * the driver through environment variables, which have to be set before Open and unset afterwards.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <cstring>
#include <fstream>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/sound/Mixer.h"
#include "tests/TestFolder.h"

namespace {

// One level all along as a WAV file, 1000 bytes a second.
std::string Wav(double seconds, char level = 0) {
  uint32_t size = seconds * 1000;
  std::string bytes = "RIFF....WAVEfmt ";
  auto add = [&](uint32_t value, int length) { bytes.append(reinterpret_cast<char*>(&value), length); };
  // One channel of 16-bit samples, 500 a second, which makes the 1000 bytes a second. add copies
  // the first bytes of the number, so the two-byte fields rely on a little-endian machine.
  add(16, 4), add(1, 2), add(1, 2), add(500, 4), add(1000, 4), add(2, 2), add(16, 2);
  bytes += "data";
  add(size, 4);
  return bytes + std::string(size, level);
}

struct Sounds : testing::Test {
  Sounds() {
    Files::Write(folder + "/click-0.wav", Wav(0.1));
    Files::Write(folder + "/step-0.wav", Wav(0.5));
    Files::Write(folder + "/step-1.wav", Wav(0.6));
    Files::Write(folder + "/tune-0.wav", Wav(10));
    // The header still promises 10000 bytes of sound, but only 4956 follow its 44.
    Files::Write(folder + "/cut-0.wav", Wav(10).substr(0, 5000));
    mixer.Open(folder, false);
  }

  // The order matters: source is made from mixer, and going in reverse it ends before the mixer,
  // and the mixer before the folder.
  TestFolder folder;
  Mixer mixer;
  SoundSource source = mixer.NewSource();
};

}  // namespace

TEST_F(Sounds, ASourcePlaysItsClipToTheEndOrInALoop) {
  source.SetClip(mixer.Clip("tune-0"));
  EXPECT_FALSE(source.IsPlaying()) << "a clip is assigned without playing";
  source.Play();
  mixer.Advance(9);
  EXPECT_TRUE(source.IsPlaying());
  // 9 and 1.5 seconds make 10.5, past the clip's 10.
  mixer.Advance(1.5);
  EXPECT_FALSE(source.IsPlaying());

  source.SetLoop(true);
  source.Play();
  // Two whole rounds of 10 seconds and 5 more, hence the position below.
  mixer.Advance(25);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Position(), 5, 1e-6);
  source.SetLoop(false);
  mixer.Advance(6);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Sounds, APausedSourceGoesOnWhereItWasAndAStoppedOneBeginsAnew) {
  source.SetClip(mixer.Clip("tune-0"));
  source.Play();
  mixer.Advance(3);
  source.Pause();
  EXPECT_FALSE(source.IsPlaying());
  // Far longer than the clip, so a pause that let time run would show as an ended source.
  mixer.Advance(100);
  source.Play();
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Position(), 3, 1e-6);
  source.Play();
  EXPECT_EQ(source.Position(), 0) << "playing a source that plays starts it again";

  mixer.Advance(3);
  source.Stop();
  source.Resume();
  EXPECT_FALSE(source.IsPlaying()) << "nothing was paused";
  source.Play();
  EXPECT_EQ(source.Clip().name, "tune-0");
  EXPECT_EQ(source.Position(), 0);
  source.SetClip(mixer.Clip("step-0"));
  EXPECT_FALSE(source.IsPlaying()) << "another clip ends the old one";
}

TEST_F(Sounds, OneShotsSoundOverEachOtherAndOverTheClip) {
  source.SetClip(mixer.Clip("tune-0"));
  source.Play();
  source.PlayOneShot(mixer.Clip("click-0"));
  source.PlayOneShot(mixer.Clip("step-0"), 0.5);
  // The click of 0.1 seconds is over by now, while the step of 0.5 has 0.3 left; the 0.4 further
  // down ends it.
  mixer.Advance(0.2);
  EXPECT_NEAR(source.Position(), 0.2, 1e-6) << "one-shots leave the clip alone";
  source.SetClip({});
  EXPECT_TRUE(source.IsPlaying()) << "the longer one-shot still sounds";
  mixer.Advance(0.4);
  EXPECT_FALSE(source.IsPlaying());
  source.PlayOneShot(mixer.Clip("step-0"));
  source.Stop();
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Sounds, HoldingTheMixerStopsTimeAndChangesNoSource) {
  SoundSource other = mixer.NewSource();
  source.SetClip(mixer.Clip("tune-0"));
  source.Play();
  other.PlayOneShot(mixer.Clip("click-0"));
  // The pause has to hold one-shots as well: the click lasts 0.1 seconds and would be gone after
  // the full second below.
  other.Pause();
  mixer.SetHeld(true);
  mixer.Advance(60);
  EXPECT_TRUE(source.IsPlaying());
  mixer.SetHeld(false);
  mixer.Advance(1);
  EXPECT_NEAR(source.Position(), 1, 1e-6);
  EXPECT_FALSE(other.IsPlaying()) << "it was paused before";
  other.Resume();
  EXPECT_TRUE(other.IsPlaying());
}

TEST_F(Sounds, AMissingOrBrokenFileIsOneLineInTheLogAndSilence) {
  int lines = 0;
  Log::Listener listener([&](Log::Level, const std::string&) { lines++; });
  EXPECT_EQ(mixer.Clips("step").size(), 2);
  EXPECT_EQ(lines, 0);
  for (const char* name : {"nowhere", "cut"}) {
    lines = 0;
    EXPECT_TRUE(mixer.Clips(name).empty());
    // Looking up the same broken clip again and trying to play it must add no second line to the
    // log.
    source.SetClip(mixer.Clip(name + std::string("-0")));
    source.Play();
    source.PlayOneShot(source.Clip());
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(lines, 1) << name;
  }
}

TEST_F(Sounds, AMachineWithoutADeviceSaysSoOnceAndPlaysInSilence) {
  int lines = 0;
  Log::Listener listener([&](Log::Level, const std::string&) { lines++; });
  setenv("SDL_AUDIODRIVER", "none-such", 1);
  mixer.Open(folder, true);
  for (int i = 0; i < 3; i++) {
    source.PlayOneShot(mixer.Clip("click-0"));
    mixer.Advance(0.01);
    // Three steps of 0.01 seconds are less than one click, so each check finds it sounding.
    EXPECT_TRUE(source.IsPlaying());
  }
  EXPECT_EQ(lines, 1);
  unsetenv("SDL_AUDIODRIVER");
}

// SDL's "disk" device writes down what would be heard.
TEST_F(Sounds, ReachTheDeviceUntilTheirSourceIsGone) {
  std::string heard = folder + "/heard";
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  setenv("SDL_DISKAUDIODELAY", "5", 1);
  // Both bytes of a sample are 0x20, which is 8224 of 32768, a steady level of about 0.25. Nothing
  // in the clip itself changes, so a step in the output comes from starting or stopping it.
  Files::Write(folder + "/loud-0.wav", Wav(10, '\x20'));
  mixer.Open(folder, true);
  source.SetClip(mixer.Clip("loud-0"));
  source.SetLoop(true);
  source.Play();

  // Whether the next stretch of time is silence.
  auto isSilent = [&] {
    mixer.Advance(0.01);
    // The first wait lets what was already on its way reach the file. Opening it at its end then
    // leaves only the bytes of the second wait to be read.
    usleep(100'000);
    std::ifstream file(heard, std::ios::binary | std::ios::ate);  // of a long file, only what is new
    usleep(100'000);
    std::string now(1 << 16, '?');
    file.read(now.data(), long(now.size()));
    // A short read is expected; cutting to what arrived keeps the question marks from passing for
    // sound.
    now.resize(size_t(file.gcount()));
    EXPECT_FALSE(now.empty());
    return now.find_first_not_of('\0') == std::string::npos;
  };
  EXPECT_FALSE(isSilent());
  source.Pause();
  EXPECT_TRUE(isSilent());
  source.Play();
  EXPECT_FALSE(isSilent());
  mixer.SetHeld(true);
  EXPECT_TRUE(isSilent());
  mixer.SetHeld(false);
  source.SetMute(true);
  EXPECT_TRUE(isSilent());
  source.SetMute(false);
  EXPECT_FALSE(isSilent());
  // This gives up the old source while its loop is still playing, and the sound has to end with
  // it.
  source = mixer.NewSource();
  EXPECT_TRUE(isSilent());

  std::string bytes = *Files::Read(heard);
  std::vector<float> wave(bytes.size() / sizeof(float));
  std::memcpy(wave.data(), bytes.data(), wave.size() * sizeof(float));
  float jump = 0;
  // Samples of two channels alternate, so i - 2 is the same channel one moment earlier. Cutting a
  // level of 0.25 off at once would be far above the limit; a short fade stays below it.
  for (size_t i = 2; i < wave.size(); ++i) jump = std::max(jump, std::abs(wave[i] - wave[i - 2]));
  EXPECT_LT(jump, 0.01) << "it clicks where a sound begins or ends";
  for (const char* name : {"SDL_AUDIODRIVER", "SDL_DISKAUDIOFILE", "SDL_DISKAUDIODELAY"}) unsetenv(name);
}
