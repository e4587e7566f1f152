/*
 * Draws the road of milestones from the player's StarMilestones and keeps it current while the
 * screen is open. CityRequests fetches the data and raises `onStarMilestones`, upon which the
 * markers are filled again from the start. The home button shares the same data for its badge and
 * label, and the entry in the currency ways leads here when a reward of the missing kind is
 * waiting.
 */
#include "city/StarMilestoneScreen.h"

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/CityRequests.h"
#include "city/StarMilestones.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"

COMPONENT(StarMilestoneScreen);

// On the home screen.
class StarMilestoneButton : public HomeFeature {
 public:
  void Open() override {
    if (!MayOpen(Needs::Connection, "startmilestone")) return;
    CityRequests::Instance()->GetStarMilestoneData();
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::STARMILESTONE);
  }
  void AskForNews() override { CityRequests::Instance()->GetStarMilestoneData(true); }

 private:
  void ShowNews() override {
    Own().Object().SetShown(ThePlayer().stars > 1);
    if (IsInTheDark()) return;
    auto& milestones = OfPlayer<StarMilestones>();
    Own().SetBadge(milestones.Waiting());
    // Without milestones WayToNext would give the bare stars, as it does after the last one, so
    // the label waits for data.
    if (!milestones.StarMilestone.data.empty()) Own().SetLabel(milestones.WayToNext());
  }
};
COMPONENT(StarMilestoneButton);

namespace {
const InCurrencyWays milestones{{.way = Options::StarMilestone,
                                 .go = [](auto) { CurrencyWays::GoToMenu({.openStarMilestones = true}); },
                                 .isOpen =
                                     [](auto missing) {
                                       return OfPlayer<StarMilestones>().StarMilestoneRewrdAvailable(
                                           WordOf(CurrencyOf(missing)));
                                     }}};

constexpr double kPatience = 5;  // until milestones that nobody has told are asked for again
}  // namespace

void StarMilestoneScreen::OnEnable() {
  if (Of<Templates>().showSamples) return;  // a designer looks at it alone
  CityRequests::Instance()->onStarMilestones += Handler(this, &StarMilestoneScreen::InitialiseStarMilestone);
  // Drawn at once from what is already known; later answers come through the event.
  InitialiseStarMilestone();
  CallLater(0, &StarMilestoneScreen::ShowPlace);
  CallEvery(kPatience, kPatience, &StarMilestoneScreen::AskAgain);
}

// Ends the repeated asking along with the subscription. CityRequests may be gone by now, hence the
// test.
void StarMilestoneScreen::OnDisable() {
  CancelCalls();
  if (auto requests = CityRequests::Instance())
    requests->onStarMilestones -= Handler(this, &StarMilestoneScreen::InitialiseStarMilestone);
}

void StarMilestoneScreen::InitialiseStarMilestone() {
  auto& milestones = OfPlayer<StarMilestones>();
  auto& all = milestones.StarMilestone.data;
  int stars = std::max(0, ThePlayer().stars), before = 0;
  StarLevelText->Set(milestones.WayToNext());
  StarLevelBar->SetFill(milestones.PartOfWay());
  // Taken before markers are made. It stays true until the first milestones arrive, so the road
  // scrolls to the player's place then, and later answers leave the scroll position alone.
  bool areNew = markList.empty();
  while (markList.size() < all.size()) {
    markList.push_back(Of<Templates>().Copy<MilestoneMarker>(marker, *markers->content));
    // Each new marker goes before the others, which puts the first milestone at the bottom while
    // `markList` still counts from it.
    markList.back()->Object().SetFirst();
  }
  for (size_t i = 0; i < markList.size(); ++i) {
    markList[i]->Object().SetShown(i < all.size());
    // The exchange hands over the previous level and stores this one: levels 10, 25 and 50 give
    // roads from 0, 10 and 25.
    if (i < all.size()) markList[i]->Show(all[i], std::exchange(before, all[i].starLevel), stars);
  }
  waiting->SetShown(all.empty());
  if (areNew) CallLater(0, &StarMilestoneScreen::ShowPlace);
}

// The first reward that can be collected, or else the one that comes next.
void StarMilestoneScreen::ShowPlace() {
  // Needs a marker for each milestone, so InitialiseStarMilestone has to run first. When all is
  // reached and collected, the scroll stays where it is.
  int stars = ThePlayer().stars;
  auto& all = OfPlayer<StarMilestones>().StarMilestone.data;
  for (size_t i = 0; i < all.size(); ++i)
    if (markList[i]->HasRewardToCollect() || all[i].starLevel > stars)
      return markers->ShowChild(markList[i]->Object());
}

void StarMilestoneScreen::AskAgain() {
  if (OfPlayer<StarMilestones>().StarMilestone.data.empty())
    CityRequests::Instance()->GetStarMilestoneData(true);
}
