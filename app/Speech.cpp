/*
 * Shows a term as typed text, fits the bubble to it, and chooses the speaker's picture and sound
 * by the term's prefix.
 */
#include "app/Speech.h"

#include <algorithm>
#include <utility>

#include "app/SoundManager.h"
#include "app/TypedText.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"

COMPONENT(Speech);

void Speech::Say(const std::string& term) {
  words->SetTerm(term);
  words->Get<TypedText>()->Begin();
  constexpr float kAround = 66, kLowest = 150, kHighest = 320;
  // Measured after the term is set. A text 200 high makes a bubble of 266; one of 60 would make
  // 126 and gets 150.
  float height = words->PreferredSize(words->Object().Size().x).y + kAround;
  bubble->SetSize({bubble->Size().x, std::clamp(height, kLowest, kHighest)});
  SpringIn(*bubble);
  // The lion speaks about the game, the captain about his ship. Who has just come greets first.
  bool isCaptain = term.starts_with("guide.captain");
  speaker->SetArt(isCaptain ? "people/captain" : "people/lion");
  EGameSfx greeting = isCaptain ? EGameSfx::SHIP_INTRODUCATION : EGameSfx::LION_VOICE_HELLO;
  // Empty before the first speech, so the first speaker greets; the same one speaking again only
  // gets the message sound.
  bool isNew = std::exchange(greeted, greeting) != greeting;
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1,
                                           isNew ? greeting : EGameSfx::CHAT_MESSAGE);
}
