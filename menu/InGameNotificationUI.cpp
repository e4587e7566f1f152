#include "menu/InGameNotificationUI.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "ads/mediation/AdController.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "base/Text.h"
#include "engine/template/Templates.h"

COMPONENT(InGameNotificationUI);

namespace {

constexpr float kAway = 260, kPlace = -176, kPlaceInMatch = -14;  // from the upper edge
constexpr double kSlides = 0.45, kStays = 4;

struct Look {
  const char *art, *header, *description;  // a description of its own stands in the contents' name
};
constexpr Look kLooks[] = {
    {"icons/info", "", ""},        {"icons/goals", "712", ""},     {"icons/goals", "711", ""},
    {"chests/stop", "717", "723"}, {"chests/stop", "718", "724"},  {"icons/xp", "715", "721"},
    {"icons/star", "713", "720"},  {"icons/shield", "714", "719"}, {"icons/bank", "716", "722"}};

}  // namespace

void InGameNotificationUI::Show(Notification_Type of, const BannerContents& contents) {
  auto& [name, value, target, reached] = contents;
  type = of;
  auto& look = kLooks[size_t(type)];
  Icon->SetArt(look.art);
  off->SetShown(type == Notification_Type::Shield);
  Header->SetTerm(look.header);
  if (name.empty())
    Description->SetTerm(look.description, {value});
  else
    Description->Set(name);
  Text_Level->Set(value > 0 ? std::to_string(value) : "");
  bool hasProgress = reached > 0 && target > 0;
  progress->SetShown(hasProgress);
  if (hasProgress) Slider_Progress->SetFill(std::min(1.f, float(reached) / float(target)));
  Text_Progress->Set(fmt::format("{} / {}", Grouped(reached), Grouped(target)));
  ReShow_Notification();
}

// What lies under an ad is told anew behind it.
void InGameNotificationUI::OnFrame() {
  auto ads = AdController::Instance();
  bool isCovered = ads && ads->CoversScreen();
  if (std::exchange(wasCovered, isCovered) == isCovered) return;
  if (!isCovered) return ReShow_Notification();
  CancelCalls();
  SlideOut();
}

void InGameNotificationUI::ReShow_Notification() {
  CancelCalls();
  wasCovered = false;
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::IN_GAME_NOTIFICATION);
  CallLater(kStays - kSlides, &InGameNotificationUI::SlideOut);
  CallLater(kStays, &InGameNotificationUI::DestroyNotification);
  // Under the counters; in a match over its title, where it hides nobody's dice.
  SlideTo(IsIn(EScene::Ludo) ? kPlaceInMatch : kPlace, Ease::OutBack);
}

void InGameNotificationUI::SlideTo(float y, Ease ease) {
  slide.Kill();
  slide = MoveTo(Object(), {0, y}, kSlides).With(ease, 0.8f);
}

void InGameNotificationUI::SlideOut() {
  SlideTo(kAway, Ease::InCubic);
}

void InGameNotificationUI::BtnAct_Close() {
  CancelCalls();
  SlideOut();
  CallLater(kSlides, &InGameNotificationUI::DestroyNotification);
}
