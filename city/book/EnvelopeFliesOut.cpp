/*
 * Fills in a city's letter, flies an envelope from its place in the book to goTo and swaps it for
 * the open letter on arrival. EnvelopMovingAnim starts this, the end of the flight calls
 * ShowEnvelopMsg, and HideEnvelopMsg ends it at either stage.
 */
#include "city/book/EnvelopeFliesOut.h"

#include "app/NumberText.h"
#include "city/CityNames.h"
#include "city/MapRecords.h"
#include "engine/template/Templates.h"

COMPONENT(EnvelopeFliesOut);

namespace {
constexpr float kInBook = 0.25f, kLarge = 3;
constexpr double kAppears = 0.1, kFlies = 1, kOpens = 0.25;
}  // namespace

void EnvelopeFliesOut::OnCreate() {
  HelpButton->onClick += Handler(this, &EnvelopeFliesOut::HideEnvelopMsg);
}

void EnvelopeFliesOut::EnvelopMovingAnim(const SceneObject& from, const CityData& city) {
  TextHelpMsg->Set(LetterOf(city));
  TextYourTruly->Set(SendersOf(city));
  auto& [type, count] = city.letterData.reward;
  auto currency = CurrencyFromNumber(int(type));
  // A number that is no currency, or a count of 0, gives a letter without a reward. The icon is
  // set only for a known currency, as there is no art to ask for otherwise.
  reward->SetShown(currency && count > 0);
  if (currency) rewardIcon->SetArt(ArtOf(*currency));
  TextRewardCount->Set("x" + NumberText(count));
  EnvelopMoving->Show();
  SceneObject& envelope = envelopImage->Object();
  envelope.SetWorldPosition(from.WorldPosition());
  envelope.SetScale(kInBook);
  envelopImage->SetOpacity(0);
  FadeTo(*envelopImage, 1, kAppears);
  // Growth and flight both wait out the 0.1 s of fading in and then take 1 s. So the letter opens
  // after 1.1 s, with the envelope grown from 0.25 to 3, twelve times as large.
  ScaleTo(envelope, kLarge, kFlies).With(Ease::InSine).After(kAppears);
  MoveWorldTo(envelope, goTo->WorldPosition(), kFlies).With(Ease::InSine).After(kAppears).OnDone([this] {
    ShowEnvelopMsg();
  });
}

void EnvelopeFliesOut::ShowEnvelopMsg() {
  EnvelopMoving->Hide();
  EnvelopeReceiveMgs->Show();
  // Full width but no height, so that the letter unfolds.
  letter->SetScale({1, 0});
  ScaleTo(*letter, 1, kOpens).With(Ease::OutBack);
}

void EnvelopeFliesOut::HideEnvelopMsg() {
  Of<Tweens>().Kill(envelopImage->Object());  // or it would still open
  EnvelopMoving->Hide();
  EnvelopeReceiveMgs->Hide();
}
