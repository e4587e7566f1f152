#include "menu/Banner.h"

#include <set>

#include "ads/mediation/AdController.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "menu/InGameNotifications.h"

COMPONENT(Banner);

namespace {

constexpr float kAway = 260, kPlace = -176, kPlaceInMatch = -14;  // from the upper edge
constexpr float kSizeInMatch = 0.75f;  // between the buttons that lead out of it and to its settings
constexpr float kSwipe = 30;
constexpr double kSlides = 0.45;

// They go with the player whom they are for.
struct PlayersBanners {
  std::set<const Banner*> all;
};

}  // namespace

SceneObject& Banner::Queue() {
  return InGameNotifications::Instance()->Object();
}

void Banner::OnCreate() {
  fader = &Object().Add<Fader>();
  OfPlayer<PlayersBanners>().all.insert(this);
}

void Banner::OnDestroy() {
  OfPlayer<PlayersBanners>().all.erase(this);
  onGone();
}

void Banner::OnFrame() {
  if (!OfPlayer<PlayersBanners>().all.contains(this)) return Object().Destroy();
  if (isLeaving) return;
  bool isCovered = AdController::CoversScreen();
  if (!isSeen && !isCovered && Object().Index() == 0) SlideIn();
  if (isSeen && isInMatch != IsIn(EScene::Ludo)) FindPlace();
  if (!isSeen || !isCovered) return;
  // What lies under an ad is told anew behind it.
  isSeen = false;
  CancelCalls();
  SlideOut();
}

void Banner::SlideIn() {
  isSeen = true;
  isLeaving = false;
  CancelCalls();
  PlaySound(EGameSfx::IN_GAME_NOTIFICATION);
  CallLater(stays - kSlides, &Banner::Close);
  FindPlace();
}

// Under the counters; in a match over its title, where it hides nobody's dice.
void Banner::FindPlace() {
  isInMatch = IsIn(EScene::Ludo);
  Object().SetScale(isInMatch ? kSizeInMatch : 1);
  SlideTo(isInMatch ? kPlaceInMatch : kPlace, Ease::OutBack);
}

void Banner::Refresh() {
  if (isSeen) SlideIn();
}

// Whoever taps it on its way means what lies below it, or has answered already.
void Banner::SlideTo(float y, Ease ease) {
  slide.Kill();
  fader->touchable = false;
  slide = MoveTo(Object(), {0, y}, kSlides).With(ease, 0.8f).OnDone([this] { fader->touchable = true; });
}

void Banner::SlideOut() {
  SlideTo(kAway, Ease::InCubic);
}

void Banner::Close() {
  if (isLeaving) return;
  isLeaving = true;
  CancelCalls();
  SlideOut();
  CallLater(kSlides, &Banner::Leave);
}

void Banner::OnDrag(const Pointer& pointer) {
  if (pointer.position.y - pointer.began.y > kSwipe) Close();
}
