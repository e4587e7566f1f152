/*
 * Fills and runs the views of ads: a strip that reserves room on the stage, and a page that plays
 * for a set time. Play sets the page up, OnFrame counts its time, and at the end of a video Pay
 * announces the reward and closes. OnDestroy reports Closed, unless a failure to show has already
 * let go of the listener. One counter, in Shown, picks both the next product and the tune.
 */
#include "phone/AdPages.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "phone/AdConsent.h"
#include "phone/BackKey.h"

COMPONENT(AdView);
COMPONENT(AdStrip);
COMPONENT(AdPage);

namespace {

constexpr double kPageStays = 5, kVideoLasts = 15, kHurriedVideo = 1;  // seconds
constexpr double kThanks = 2;                                          // after the reward

// The last value of each row is forPlayers. At least one must stay true, or Next would search for
// ever when ads are personal.
constexpr AdProduct kProducts[] = {
    {"tea", "Old Harbour Tea", Color::Hex(0x3E8E7E), false},
    {"goat", "Goat Parade", Color::Hex(0x4FA845), true},
    {"shoe", "Zappity", Color::Hex(0xE8792B), false},
    {"icecream", "Brrrilla", Color::Hex(0x6E5BD0), false},
    {"jelly", "Jelly Tower", Color::Hex(0x8A4FD8), true},
    {"umbrella", "Drizzler", Color::Hex(0x3D7FC4), false},
    {"headphones", "Humbuds", Color::Hex(0x23917F), false},
    {"carp", "Captain Carp", Color::Hex(0x1F7FB8), true},
    {"tooth", "Grinwell", Color::Hex(0xD9528A), false},
    {"kite", "Upsy Kites", Color::Hex(0x4C8FE0), false},
    {"marbles", "Marble Town", Color::Hex(0xC2562F), true},
    {"noodles", "Slurpino", Color::Hex(0x2E8F57), false},
};

struct Shown {
  size_t next = 0;
};

// Comes in as if thrown at the screen, a little later than what stands before it.
void Spring(SceneObject& object, double after) {
  object.SetScale(0);
  ScaleTo(object, 1, 0.45).With(Ease::OutBack, 2.2f).After(after);
}

}  // namespace

const AdProduct& AdProduct::Next(bool personal) {
  size_t& next = Of<Shown>().next;
  for (;;) {
    // With personal ads and next at 2, shoe and icecream are passed over, jelly is returned and
    // next ends at 5.
    const AdProduct& product = kProducts[next++ % std::size(kProducts)];
    if (product.forPlayers || !personal) return product;
  }
}

void AdView::Present(const AdProduct& product) {
  picture->SetArt(std::string("ads/") + product.id);
  back->SetTint(product.color);
  brand->Set(product.brand);
  slogan->SetTerm(std::string("ads.slogan-") + product.id);
  notice->SetTerm(Of<AdConsent>().AllowsPersonal() ? "ads.notice-personal" : "ads.notice");
}

void AdView::SayItIsMadeUp() {
  slogan->SetTerm("ads.made-up");
  PunchScale(picture->Object(), 0.2f, 0.6);
  btnGet->SetUsable(false);
  onTapped();
}

void AdStrip::OnEnable() {
  Of<Stage>().SetBanner(Object().Size().y);
}

void AdStrip::OnDisable() {
  Of<Stage>().SetBanner(0);
}

void AdPage::Play(bool video, const std::vector<AdManner>& manners, NetworkAd::Tell listener) {
  auto is = [&](AdManner manner) { return std::ranges::find(manners, manner) != manners.end(); };
  tell = std::move(listener);
  isVideo = video;
  isMuddled = is(AdManner::muddled);
  length = !video ? kPageStays : is(AdManner::reward) ? kHurriedVideo : kVideoLasts;
  if (is(AdManner::broken)) {
    Tell(AdEvent::FailedToShow);
    // Letting go of the listener keeps OnDestroy from adding Closed after FailedToShow.
    tell = {};
    return Close();
  }
  Of<BackKey>().KeepFor(*this, [this] { AskToLeave(); });
  btnClose->onClick += Handler(this, &AdPage::AskToLeave);
  btnStay->onClick += Handler(this, &AdPage::Stay);
  btnLeave->onClick += Handler(this, &AdPage::Close);
  Get<AdView>()->onTapped += Handler(this, &AdPage::Tap);
  question->Hide();
  earned->Hide();
  reward->Object().SetShown(video);

  sound = Of<Mixer>().NewSolo();
  auto tunes = Of<Mixer>().Clips("AD_TUNE");
  if (!tunes.empty()) sound->SetClip(tunes[Of<Shown>().next % tunes.size()]);
  sound->SetLoop(true);
  sound->Play();
  ShowTime();
  BringIn();
  if (is(AdManner::closed)) Close();
}

Routine AdPage::BringIn() {
  auto view = Get<AdView>();
  Spring(view->picture->Object(), 0);
  Spring(view->brand->Object(), 0.35);
  Spring(view->slogan->Object(), 0.7);
  Spring(view->btnGet->Object(), 1.2);
  double after = 2;
  // The faces follow after 2.9, 3.8, 4.7 seconds and so on.
  for (auto& face : faces->Children()) Spring(*face, after += 0.9);
  // Outlasts the picture's spring of 0.45 seconds, so that the rocking starts on a picture at
  // rest.
  co_await Seconds(0.5);
  auto& picture = view->picture->Object();
  picture.SetRotation(-4);
  TurnTo(picture, 4, 1.3).With(Ease::InOutSine).Repeat(-1, true);
}

void AdPage::OnFrame() {
  // Time stands still while the question is open. Pay sets isPaid before its first wait, so a
  // later frame cannot pay again.
  if (isPaid || question->IsActive()) return;
  played += Of<Stage>().Delta();
  ShowTime();
  if (isVideo && played >= length) Pay();
}

void AdPage::ShowTime() {
  // Rounds up: with 0.8 seconds left, 0.8 + 0.999 = 1.799 is cut to 1, and 0 comes only at the
  // very end.
  int left = int(std::max(0., length - played) + 0.999);
  counter->SetShown(!isPaid && left > 0);
  btnClose->Object().SetShown(CanClose());
  seconds->Set(std::to_string(left));
  if (isVideo) reward->SetTerm("ads.reward-in", {left});
  progress->SetFill(float(std::min(1., played / length)));
}

Routine AdPage::Pay() {
  isPaid = true;
  ShowTime();
  reward->Object().Hide();
  earned->Show();
  Spring(*earned, 0);
  if (!isMuddled) Tell(AdEvent::Earned);
  co_await Seconds(kThanks);
  Close();
}

void AdPage::AskToLeave() {
  // The back key gets here even while the close button is hidden.
  if (!CanClose()) return;
  if (!isVideo || isPaid) return Close();
  question->Show();
  Spring(*question->Find("panel"), 0);
}

// However it ends, the game hears of it, and is heard again.
void AdPage::OnDestroy() {
  sound.reset();
  Tell(AdEvent::Closed);
  // Pay has held back its Earned for a muddled ad. A paid one thus tells Closed, Earned, Closed,
  // Earned, and an unpaid one Closed twice.
  if (!isMuddled) return;
  if (isPaid) Tell(AdEvent::Earned);
  Tell(AdEvent::Closed);
  if (isPaid) Tell(AdEvent::Earned);
}

void AdPage::Tell(AdEvent event) {
  if (tell) tell(event);
}
