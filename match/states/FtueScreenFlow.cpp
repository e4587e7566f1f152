/*
 * Steps through the pages of the practice match: current picks the lion's words from kWords, and
 * target is what the hand points at. ShowNextScreen and ShowPrevScreen move current by one and
 * hand over to Show; OnFrame then follows the target until Hide clears it. kWords is indexed by
 * EFtueIngameScreen, so both must keep the same order and length.
 */
#include "match/states/FtueScreenFlow.h"

#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "match/TheMatch.h"
#include "match/board/BoardHand.h"

COMPONENT(FtueScreenFlow);

namespace {

// What the lion says on each.
constexpr const char* kWords[] = {
    nullptr,          "practice.roll",    "first.again",       "first.out",    "practice.walk",
    "practice.ahead", "practice.capture", "practice.captured", "first.again",  "practice.choose",
    "practice.six",   "practice.home",    "practice.last",     "practice.win",
};

}  // namespace

void FtueScreenFlow::OnInstance() {
  Object().SetShown(TheMatch().ISFtueMode);
  cover->Object().Hide();
  Hide();
}

void FtueScreenFlow::ShowNextScreen(SceneObject& next, bool ofDice) {
  // Behind the last one there is only what a developer's tools have brought about.
  if (size_t(current) + 1 < std::size(kWords)) current = EFtueIngameScreen(int(current) + 1);
  isDice = ofDice;
  Show(next);
}

void FtueScreenFlow::ShowPrevScreen(SceneObject& before) {
  current = EFtueIngameScreen(int(current) - 1);
  Show(before);
}

void FtueScreenFlow::Show(SceneObject& next) {
  target = &next;
  speech->Object().Show();
  speech->Say(kWords[size_t(current)]);
  hand->Show();
  // Places the hand at once, so that SpringIn starts at the new target and not where the last page
  // left it.
  OnFrame();
  SpringIn(*hand);
}

void FtueScreenFlow::Hide() {
  target = nullptr;
  hand->Hide();
  speech->Object().Hide();
  light->GoOut();
}

// What is to be tapped may still be on its way.
void FtueScreenFlow::OnFrame() {
  constexpr float kAround = 14;
  if (!target) return;
  PointAt(*hand, *target, isDice);
  if (isDice) light->Light(Of<Painter>().Reach(*target).Inset(-kAround), Spotlight::kSoft);
}

Routine FtueScreenFlow::CoverTable(std::function<void()> change) {
  constexpr double kFades = 0.8, kIsRead = 1;
  cover->Object().Show();
  cover->SetOpacity(0);
  FadeTo(*cover, 1, kFades);
  co_await Seconds(kFades + kIsRead);
  // Runs 1.8 seconds after the start, when the curtain has closed for 0.8 and stood for 1, so
  // nobody sees the tokens jump.
  change();
  FadeTo(*cover, 0, kFades);
  co_await Seconds(kFades);
  cover->Object().Hide();
}
