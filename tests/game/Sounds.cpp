/*
 * Asks the sound manager which audio sources are playing after one-shots, loops, music and button
 * clicks have been started, stopped or resumed. The game runs behind the no-internet popup, whose
 * retry button serves as the button to click, and calls to the manager go through game.In. Do
 * begins from silence, while direct calls keep what earlier steps left playing.
 */
#include <gtest/gtest.h>

#include "app/Settings.h"
#include "app/SoundManager.h"
#include "tests/driver/Driver.h"

namespace {

using enum EAudioSource;

class Sounds : public testing::Test {
 protected:
  bool Plays(EAudioSource source) {
    return game.In([&] { return sounds->isSfxPlaying(source); });
  }
  template <class F>
  void Do(F call) {
    // Silence and call share one In, so a sound from an earlier step can't pass for the effect of
    // this one.
    game.In([&] {
      sounds->StopAll();
      call(*sounds);
    });
  }
  Driver game{{.open = "NoInternetPopup"}};
  Ref<SoundManager> sounds = game.In([] { return SoundManager::Instance(); });
};

TEST_F(Sounds, TheSwitchSilencesOnlyThePlainOneShot) {
  for (bool on : {true, false}) {
    game.In([&] { Of<Settings>().sfxOn = on; });
    Do([](auto& s) { s.PlaySfxOneShot(AUDIO_SOURCE_SFX1, EGameSfx::DICE_ROLL); });
    EXPECT_EQ(Plays(AUDIO_SOURCE_SFX1), on);
    Do([](auto& s) { s.PlaySfxOneShot(AUDIO_SOURCE_SFX1, EGameSfx::DICE_ROLL, 0.5); });
    EXPECT_TRUE(Plays(AUDIO_SOURCE_SFX1));
    Do([](auto& s) { s.PlaySfxOneShot(AUDIO_SOURCE_SFX1, EGameSfx::DICE_ROLL, 1); });
    EXPECT_TRUE(Plays(AUDIO_SOURCE_SFX1));
    Do([](auto& s) { s.PlaySfxOneShot(AUDIO_SOURCE_SFX1, EGameSfx::DICE_ROLL, 99); });
    EXPECT_FALSE(Plays(AUDIO_SOURCE_SFX1)) << "there is no such clip";
    // Only the StopAll inside Do is wanted, so that the click must come from the tap.
    Do([](auto&) {});
    game.Tap("btnRetry");
    EXPECT_EQ(Plays(AUDIO_SOURCE_SFX), on) << "a button clicks";
  }
}

TEST_F(Sounds, MusicGoesOnWhenItIsAskedForAgain) {
  game.In([&] { sounds->PlayBackgroundMusic(EGameMusic::MUSIC_MENU); });
  game.Play(300);
  EXPECT_TRUE(game.In([&] { return sounds->isBackgroundMusicPlaying(); })) << "it repeats";
  game.In([&] { sounds->StopBackgroundMusic(); });
  EXPECT_FALSE(game.In([&] { return sounds->isBackgroundMusicPlaying(); }));
}

TEST_F(Sounds, AButtonsClickIsOneWhateverPlayedThereBefore) {
  Do([](auto& s) {
    // The loop goes first on the click's own source: were the click to inherit the looping, it
    // would still be heard after Play(2).
    s.PlaySfxLoop(AUDIO_SOURCE_SFX2, EGameSfx::BUSINESS_COMPLETION_VFX);
    s.PlaySfxForBtn();
  });
  EXPECT_TRUE(Plays(AUDIO_SOURCE_SFX2));
  game.Play(2);
  EXPECT_FALSE(Plays(AUDIO_SOURCE_SFX2));
}

TEST_F(Sounds, StoppedLoopsComeBackButOldSoundsDont) {
  Do([](auto& s) {
    s.PlaySfxLoop(AUDIO_SOURCE_SFX1, EGameSfx::SHIP_STATIONARY_IDLE_STATE);
    s.PlaySfxSound(AUDIO_SOURCE_SFX3, EGameSfx::DICE_ROLL);
    s.StopAllSfx();
    s.ResumeAllSfxSound();
  });
  EXPECT_TRUE(Plays(AUDIO_SOURCE_SFX1));
  EXPECT_FALSE(Plays(AUDIO_SOURCE_SFX3));
  game.In([&] { sounds->ResumeSfxSound(AUDIO_SOURCE_SFX3); });
  EXPECT_TRUE(Plays(AUDIO_SOURCE_SFX3)) << "asked for by itself it plays again";
  // Unlike StopAllSfx, this takes the clip away, so the resume that follows finds nothing to play.
  game.In([&] { sounds->StopSfxLoop(AUDIO_SOURCE_SFX1, EGameSfx::SHIP_STATIONARY_IDLE_STATE); });
  game.In([&] { sounds->ResumeSfxSound(AUDIO_SOURCE_SFX1); });
  EXPECT_FALSE(Plays(AUDIO_SOURCE_SFX1)) << "its clip is gone";
}

}  // namespace
