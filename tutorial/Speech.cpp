/*
 * Lets a speaker say a text: sets and types the words, picks picture and voice by the term's
 * beginning, then fits the bubble and springs it in.
 */
#include "tutorial/Speech.h"

#include <algorithm>

#include "app/SoundManager.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "tutorial/TypedText.h"

COMPONENT(Speech);

void Speech::Say(const std::string& term) {
  words->SetTerm(term);
  words->Get<TypedText>()->Begin();
  // The lion speaks about the game, the captain about his ship.
  bool isCaptain = term.starts_with("guide.captain");
  speaker->SetArt(isCaptain ? "people/captain" : "people/lion");
  SoundManager::Instance()->PlaySfxOneShot(
      EAudioSource::AUDIO_SOURCE_SFX1, isCaptain ? EGameSfx::SHIP_INTRODUCATION : EGameSfx::LION_VOICE_HELLO);
  constexpr float kAround = 66, kLowest = 150, kHighest = 320;
  // Measured after the term is set. A text 60 high makes 126 and is raised to 150; one of 300 is
  // held at 320.
  float height = words->PreferredSize(words->Object().Size().x).y + kAround;
  bubble->SetSize({bubble->Size().x, std::clamp(height, kLowest, kHighest)});
  SpringIn(*bubble);
}
