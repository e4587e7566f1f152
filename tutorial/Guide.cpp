#include "tutorial/Guide.h"

#include <algorithm>
#include <optional>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/OfPlayer.h"
#include "city/MapSceneController.h"
#include "city/StructureController.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/FtueFSM.h"
#include "tutorial/TutorialProgress.h"

COMPONENT(Spotlight);
COMPONENT(Guide);

struct GuideStep {
  eFTUEState level;
  const char *where, *target;  // a screen, a popup or the map, and what is to be tapped there
  const char* words;           // that the lion says, or the captain those of his ship; none where it is clear
  std::optional<FTUE_PARAMETERS> tapped = {};  // for the analytics
  bool once = false;                           // a hint: whoever has followed it is free
};

namespace {

using enum eFTUEState;
using enum FTUE_PARAMETERS;

// Of a level's steps the last one that can be tapped now is next: a popup's before the map's, and that before
// the one at home.
constexpr GuideStep kSteps[] = {
    {BuildBankState, "MainMenuScreen", "btnBrassmoor", "guide.city", ftue_build_button_tap},
    {BuildBankState, "mapGrid", "bank", "guide.plot", ftue_cleared_land_click},
    {BuildBankState, "BuildBankPopup", "buildBtn", nullptr, ftue_bank_build},

    {BankCollectState, "MainMenuScreen", "btnBrassmoor", "guide.city", ftue_build_button_tap},
    {BankCollectState, "mapGrid", "bank", "guide.full", ftue_bank_full},
    {BankCollectState, "BankPopup", "collectBtn", nullptr, ftue_bank_collect},

    {SecondLudoFtue, "MapUIScreen", "btn_Home", "guide.play", ftue_ludo_tap},
    {SecondLudoFtue, "MainMenuScreen", "btnOnline2P", "guide.play", ftue_ludo_tap},
    {SecondLudoFtue, "OnlineMultiplayerLobbyScreen", "btnPlay", nullptr, ftue_first_game_start},

    {RaidFTUEState, "MainMenuScreen", "btnBrassmoor", "guide.city", ftue_build_button_tap},
    {RaidFTUEState, "mapGrid", "ship", "guide.captain", ftue_ship_unlocked},
    {RaidFTUEState, "ShipPopup", "raidButton", nullptr, ftue_raid_tap},
    {RaidFTUEState, "PlayRaid", "fireButton", "guide.captain-fire", ftue_raid_tap},

    {PoliceHireState, "MainMenuScreen", "btnBrassmoor", "guide.city", ftue_build_button_tap},
    {PoliceHireState, "MapUIScreen", "btn_DownArrow", "guide.shield", ftue_shield_tap},
    {PoliceHireState, "MapUIScreen", "btn_Shield", "guide.shield", ftue_shield_tap},
    {PoliceHireState, "ShieldPopup(Clone)", "hireApolice", nullptr, ftue_shield_activated},

    {BuildFirstBuilding, "MainMenuScreen", "btnBrassmoor", "guide.city", ftue_build_button_tap},
    {BuildFirstBuilding, "mapGrid", "business1", "guide.business", ftue_tap_business_area},
    {BuildFirstBuilding, "MainUI", "BtnBusiness", "guide.hammer", ftue_hammer_tap},
    {BuildFirstBuilding, "BuildScreen", "buildBtn", nullptr, ftue_build_tap},

    {BuildFirstBuildingComplete, "MainUI", "BtnBusiness", "guide.more", ftue_hammer_tap, true},

    {BankRepairState, "MainMenuScreen", "btnBrassmoor", "guide.raided", ftue_build_button_tap},
    {BankRepairState, "mapGrid", "bank", "guide.repair", ftue_bank_raided_info_shown},
    {BankRepairState, "BankPopup", "repairBtn", nullptr, ftue_bank_repair},

    {GachaChestFTUEState, "MainMenuScreen", "ChestElement", "guide.chest"},
    {GachaChestFTUEState, "ChestPopup(Clone)", "HatchButton", "guide.unlock"},
};

constexpr float kHandAcross = 0.82f, kHandUp = 0.12f;  // the words on a button stay free
constexpr float kAround = 16, kFrame = 22, kToWords = 40, kFromEdge = 160;
constexpr double kAnswerTakes = 3, kViewMoves = 2.1;

// The last step of a level is the deed that leads on from it.
bool IsDeed(const GuideStep& step) {
  auto next = &step + 1;
  return next == std::end(kSteps) || next->level != step.level;
}

}  // namespace

void Spotlight::Light(Rect place) {
  Vec2 corner = Object().FromWorld({place.x, place.y});
  lit = {corner.x, corner.y, place.w, place.h};
  Changed();
}

void Spotlight::Draw(Canvas& canvas, const DrawPlace& view) const {
  Rect all = Object().Bounds();
  float right = lit.x + lit.w, top = lit.y + lit.h;
  for (Rect dark : {Rect{all.x, all.y, lit.x - all.x, all.h},
                    {right, all.y, all.x + all.w - right, all.h},
                    {lit.x, all.y, lit.w, lit.y - all.y},
                    {lit.x, top, lit.w, all.y + all.h - top}})
    canvas.Rectangle(view.toScreen, dark, color.Faded(view.opacity));
}

// From this level on there are login rewards, and the answer brings the first.
void Guide::TellLevel() {
  int& told = OfPlayer<TutorialProgress>().ftueLevel;
  int now = int(FtueFSM::CurrentState()), before = std::exchange(told, now);
  if (before != now && now == int(SecondLudoFtue)) FTUEManager::Instance()->UpdateFtueLevel();
  if (before != now && now == int(BuildBankState))
    restsUntil = Of<Stage>().Time() + kAnswerTakes;  // bricks fly
  // Behind them all, guests are asked whether they want to keep what they have.
  if (before == int(BankRepairState) && now == int(allFTUECompleted))
    OfPlayer<TutorialProgress>().showFTUEFBLogin = ThePlayer().LoginType == ELoginType::GUEST;
}

void Guide::OnFrame() {
  TellLevel();
  auto& input = Of<Input>();
  for (auto& pointer : input.Pointers()) {
    bool isTap = pointer.phase == Pointer::Phase::Ended && lit.Contains(pointer.began) &&
                 lit.Contains(pointer.position);
    if (!step || !isTap) continue;
    if (step->tapped) FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, *step->tapped);
    if (step->once) followed.push_back(step);
    if (IsDeed(*step)) restsUntil = Of<Stage>().Time() + kAnswerTakes;
  }
  const GuideStep* next = FindNext();
  panel->SetShown(next != nullptr);
  if (next) Point(*next);
  step = next;
  bool isHeld = Of<Stage>().Time() < restsUntil && InternetReachability::Instance()->IsGlobalConnect();
  hold->SetShown(isHeld);
  if (step || isHeld) input.TakeBack();  // there is no other way now
}

const GuideStep* Guide::FindNext() {
  const GuideStep* next = nullptr;
  target = nullptr;
  // Without a connection nothing leads on, and the player must find another way.
  bool canLead = Of<Stage>().Time() >= restsUntil && InternetReachability::Instance()->IsGlobalConnect();
  if (!canLead) return nullptr;
  for (auto& one : kSteps) {
    if (!FtueFSM::IsCurrentState(one.level) || std::ranges::count(followed, &one)) continue;
    SceneObject* around = Of<Stage>().FindObject(one.where);
    SceneObject* found = around ? around->FindBelow(one.target, Look::Shown) : nullptr;
    if (!found || !Of<Painter>().PlaceToTap(*found)) continue;
    next = &one;
    target = found;
  }
  return target && BringIntoView() ? next : nullptr;
}

// The map may show another part of the city.
bool Guide::BringIntoView() {
  auto structure = target->GetBelow<StructureController>();
  Vec2 screen = Of<Stage>().ScreenSize();
  Rect inSight = Rect{0, 0, screen.x, screen.y}.Inset(kFromEdge);
  if (!structure || inSight.Contains(*Of<Painter>().PlaceToTap(*target))) return true;
  target = nullptr;
  restsUntil = Of<Stage>().Time() + kViewMoves;
  MapSceneController::Instance()->LookAt(*structure);
  return false;
}

void Guide::Point(const GuideStep& next) {
  Vec2 now = *Of<Painter>().PlaceToTap(*target);
  if (&next == step && now == place) return;
  place = now;
  lit = Of<Painter>().Reach(*target).Inset(-kAround);
  light->Light(lit);
  Rect framed = lit.Inset(-kFrame);
  frame->SetSize({framed.w, framed.h});
  frame->SetWorldPosition(lit.Center());
  hand->SetWorldPosition({lit.x + lit.w * kHandAcross, lit.y + lit.h * kHandUp});
  speech->SetShown(next.words != nullptr);
  if (!next.words) return;
  words->SetTerm(next.words);
  speaker->SetArt(std::string_view(next.words).starts_with("guide.captain") ? "people/captain"
                                                                            : "people/lion");
  // On the side where there is more room.
  bool isAbove = lit.Center().y < Of<Stage>().ScreenSize().y / 2;
  float away = speech->Size().y / 2 + kToWords;
  speech->SetWorldPosition({Of<Stage>().ScreenSize().x / 2, isAbove ? lit.y + lit.h + away : lit.y - away});
}
