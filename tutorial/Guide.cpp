#include "tutorial/Guide.h"

#include <algorithm>
#include <optional>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AppNotices.h"
#include "app/FtueFSM.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TutorialProgress.h"
#include "chests/ChestSlots.h"
#include "city/MapSceneController.h"
#include "city/StructureController.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tutorial/FTUEManager.h"

COMPONENT(Guide);

// What only some steps need.
struct StepDetails {
  std::optional<FTUE_PARAMETERS> tapped = {}, seen = {};  // for the analytics
  bool once = false;             // a hint: whoever has followed it is free, also when they come again
  double after = 0;              // seconds in which the player looks at the place first
  float away = 0;                // how much farther from it is spoken, where something between is to be read
  const char* unless = nullptr;  // only a hand, beside which all stays free, on devices without that mark
};

struct GuideStep {
  eFTUEState level;
  const char *where, *target;  // a screen, a popup or the map, and what is to be tapped there
  const char* words;           // that the lion says, or the captain those of his ship; none where it is clear
  StepDetails with = {};

  // Nothing else can be tapped meanwhile.
  bool Leads() const { return !with.unless; }
};

namespace {

using enum eFTUEState;
using enum FTUE_PARAMETERS;

constexpr double kParty = 4;  // for a finished city
// Whoever comes behind the first lessons, on another phone, may not have seen where matches begin.
constexpr StepDetails kMatchesBegin{.after = 2, .unless = MyGamePrefs::OnlineLobbyClicked};

// Of a level's steps the last one that can be tapped now is next: a popup's before the map's, and that before
// the one at home.
constexpr GuideStep kSteps[] = {
    {BuildBankState, "MainMenuScreen", "btnBrassmoor", "guide.city", {.tapped = ftue_build_button_tap}},
    {BuildBankState, "mapGrid", "bank", "guide.plot", {.tapped = ftue_cleared_land_click}},
    {BuildBankState, "BuildBankPopup", "buildBtn", nullptr, {.tapped = ftue_bank_build}},

    {BankCollectState, "MainMenuScreen", "btnBrassmoor", "guide.city"},
    {BankCollectState, "mapGrid", "bank", "guide.full"},
    {BankCollectState,
     "BankPopup",
     "collectBtn",
     nullptr,
     {.tapped = ftue_bank_collect, .seen = ftue_bank_full}},

    {SecondLudoFtue, "MapUIScreen", "btn_Home", "guide.play", {.tapped = ftue_ludo_tap}},
    {SecondLudoFtue, "MainMenuScreen", "btnOnline2P", "guide.two"},
    {SecondLudoFtue, "OnlineMultiplayerLobbyScreen", "btnPlay", "guide.stake", {.away = 590}},

    {RaidFTUEState, "MainMenuScreen", "btnBrassmoor", "guide.city"},
    {RaidFTUEState, "mapGrid", "ship", "guide.captain", {.seen = ftue_ship_unlocked}},
    {RaidFTUEState, "ShipPopup", "raidButton", nullptr, {.tapped = ftue_raid_tap}},
    {RaidFTUEState, "PlayRaid", "fireButton", "guide.captain-fire"},

    {PoliceHireState,
     "RaidResultPopUp",
     "btnMap",
     "guide.captain-won",
     {.seen = ftue_raid_success, .away = 390}},
    {PoliceHireState, "MainMenuScreen", "btnBrassmoor", "guide.city"},
    {PoliceHireState, "MapUIScreen", "btn_DownArrow", "guide.shield"},
    {PoliceHireState, "MapUIScreen", "btn_Shield", nullptr, {.tapped = ftue_shield_tap}},
    {PoliceHireState, "ShieldPopup(Clone)", "hireApolice", nullptr, {.tapped = ftue_shield_activated}},

    {BuildFirstBuilding, "MainMenuScreen", "btnBrassmoor", "guide.city"},
    {BuildFirstBuilding, "mapGrid", "business1", "guide.business", {.tapped = ftue_tap_business_area}},
    {BuildFirstBuilding, "MainUI", "BtnBusiness", "guide.hammer", {.tapped = ftue_hammer_tap}},
    {BuildFirstBuilding, "BuildScreen", "buildBtn", nullptr, {.tapped = ftue_build_tap}},

    {BuildFirstBuildingComplete, "MainMenuScreen", "btnOnline2P", nullptr, kMatchesBegin},
    {BuildFirstBuildingComplete, "MainUI", "BtnBusiness", "guide.more", {.once = true}},

    {BuiltFirstAreaComplete, "MainMenuScreen", "btnOnline2P", nullptr, kMatchesBegin},
    {BuiltFirstAreaComplete,
     "CityCompletionScreen",
     "nextButton",
     "guide.next-city",
     {.once = true, .after = kParty, .away = 130}},

    {BankRepairState, "MainMenuScreen", "btnBrassmoor", "guide.raided"},
    {BankRepairState, "mapGrid", "bank", "guide.repair", {.seen = ftue_bank_raided_info_shown}},
    {BankRepairState, "BankPopup", "repairBtn", nullptr, {.tapped = ftue_bank_repair}},

    {allFTUECompleted, "MainMenuScreen", "btnOnline2P", nullptr, kMatchesBegin},

    // It drops in first.
    {GachaChestFTUEState, "MainMenuScreen", "ChestElement", "guide.chest", {.after = 1.5}},
    {GachaChestFTUEState, "ChestPopup(Clone)", "HatchButton", "guide.unlock", {.away = 350}},
};

// The finger touches the lower corner, so that the words on a button stay free.
constexpr Vec2 kFingertip{-13, 63};  // from the hand's middle
constexpr Vec2 kIntoTarget{0.2f, 0.25f}, kFarthestIn{90, 45}, kIntoBuilding{0.36f, 0.62f};
constexpr float kLowestTip = 100;
constexpr float kAround = 16, kToWords = 40, kFromEdge = 100;

struct Edges {
  float left = 0, below = 0, right = 0, above = 0;
};
constexpr Edges kScreenEdge{26, 26, 26, 26};  // room for the light's frame
constexpr Edges kMapButtons{0, 280, 0, 310};  // they lie over the city
constexpr double kAnswerTakes = 3, kAnswerIsLost = 7, kCloudsPart = 0.45, kSettles = 0.3;

// What of a place on the screen lies that far from its edges.
Rect Within(Rect place, const Edges& edges) {
  Vec2 screen = Of<Stage>().ScreenSize();
  float left = std::max(place.x, edges.left), low = std::max(place.y, edges.below);
  float right = std::min(place.x + place.w, screen.x - edges.right);
  float high = std::min(place.y + place.h, screen.y - edges.above);
  return {left, low, right - left, high - low};
}

// A building can be brought into view; a button that has slid away can't.
bool IsInReach(const SceneObject& target) {
  auto place = Of<Painter>().PlaceToTap(target);
  Vec2 screen = Of<Stage>().ScreenSize();
  return place && (target.GetBelow<StructureController>() || Rect{0, 0, screen.x, screen.y}.Contains(*place));
}

// The last step of a level is the deed that leads on from it.
bool IsDeed(const GuideStep& step) {
  auto next = &step + 1;
  return next == std::end(kSteps) || next->level != step.level;
}

// A player's first chest waits for them, at whatever step they are. While it hatches they are free.
bool IsFirstChestDue() {
  if (ThePlayer().gachaFTUECompletionState != "false" || !IsIn(EScene::Menu)) return false;
  auto& slots = OfPlayer<ChestSlots>();
  using enum GACHA::ChestState;
  return slots.GetHachingChestCount() == 0 && std::ranges::any_of(slots.told.SS.S, [&](auto& chest) {
           auto state = slots.StateOf(chest);
           return state == LOCKED || state == READY;
         });
}
bool IsDue(const GuideStep& step) {
  return step.level == GachaChestFTUEState ? IsFirstChestDue() : FtueFSM::IsCurrentState(step.level);
}

std::string FollowedKey(const GuideStep& hint) {
  return std::string("Followed ") + hint.words;
}
bool IsFollowed(const GuideStep& step) {
  if (step.with.unless) return Of<Device>().Protected().Has(step.with.unless);
  return step.with.once && Of<Device>().Protected().GetBool(FollowedKey(step));
}

}  // namespace

// From this level on there are login rewards, and the answer brings the first.
void Guide::TellLevel() {
  int& told = OfPlayer<TutorialProgress>().ftueLevel;
  int now = int(FtueFSM::CurrentState()), before = std::exchange(told, now);
  if (before != now && now == int(SecondLudoFtue)) FTUEManager::Instance()->UpdateFtueLevel();
  if (now != int(BankRepairState) && now != int(BuiltFirstAreaComplete)) return;
  auto& store = Of<Device>().Protected();
  if (!store.Has(kSignInOffer)) store.Set(kSignInOffer, true);
}

void Guide::OnFrame() {
  TellLevel();
  // The first bricks fly before anything is said.
  if (FtueFSM::IsCurrentState(BuildBankState) && ItemCollectAnimationManager::Instance()->itemAnimating())
    restsUntil = Of<Stage>().Time() + kSettles;
  auto& input = Of<Input>();
  bool isTapped = std::ranges::any_of(input.Pointers(), [this](auto& pointer) {
    return pointer.phase == Pointer::Phase::Ended && reach.Contains(pointer.began) &&
           reach.Contains(pointer.position);
  });
  if (step && step->Leads() && isTapped) OnFollowed();
  const GuideStep* next = FindNext();
  if (next) Point(*next);
  if (!next || !next->Leads()) light->GoOut();
  hand->SetShown(next != nullptr);
  speech->Object().SetShown(next && next->words);
  step = next;
  if (step && step->Leads()) input.TakeBack();  // there is no other way now
}

void Guide::OnFollowed() {
  if (step->with.tapped) FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, *step->with.tapped);
  if (step->with.once) return Of<Device>().Protected().Set(FollowedKey(*step), true);
  if (!IsDeed(*step)) return;
  deed = step;
  restsUntil = Of<Stage>().Time() + kAnswerTakes;
  answersUntil = Of<Stage>().Time() + kAnswerIsLost;
}

const GuideStep* Guide::FindNext() {
  const GuideStep* next = nullptr;
  target = nullptr;
  double now = Of<Stage>().Time();
  if (SceneTransition::Instance()->IsCovering()) coveredAt = now;
  // Without a connection, or while the servers are being worked on, nothing leads on, and the player must
  // find another way.
  bool isOpen = InternetReachability::Instance()->IsOnline() && !AppNotices::Is_UnderMaintainance();
  bool canLead = isOpen && now >= restsUntil && now >= coveredAt + kCloudsPart;
  auto flow = ScreenFlow::Instance();
  // News of the city point there themselves.
  if (!canLead || !flow || flow->IsOn(EMenuScreens::IntroduceNewChanges)) return nullptr;
  for (auto& one : kSteps) {
    if (!IsDue(one) || IsFollowed(one)) continue;
    // Nobody is sent to do again what is only being answered slowly.
    if (deed && deed->level == one.level && now < answersUntil) continue;
    SceneObject* around = Of<Stage>().FindObject(one.where);
    SceneObject* button = around ? around->FindBelow(one.target, Look::Shown) : nullptr;
    if (!button || !IsInReach(*button)) continue;
    next = &one;
    target = button;
  }
  if (std::exchange(found, next) != next) foundAt = now;
  if (next && now < foundAt + next->with.after) target = nullptr;
  return target && BringIntoView() ? next : nullptr;
}

// What stands in the city is shown from near before the hand points at it.
bool Guide::BringIntoView() {
  auto structure = target->GetBelow<StructureController>();
  if (!structure) return true;
  Vec2 screen = Of<Stage>().ScreenSize();
  Rect inSight = Within({0, 0, screen.x, screen.y}, kMapButtons).Inset(kFromEdge);
  bool isNear = lookedAt >= foundAt && inSight.Contains(*Of<Painter>().PlaceToTap(*target));
  if (!isNear && !view.IsRunning()) {
    view = MapSceneController::Instance()->LookAt(*structure);
    lookedAt = Of<Stage>().Time();
  }
  if (!view.IsRunning()) return true;
  target = nullptr;
  restsUntil = Of<Stage>().Time() + kSettles;
  return false;
}

void Guide::Point(const GuideStep& next) {
  Vec2 now = *Of<Painter>().PlaceToTap(*target);
  if (&next == step && now == place) return;
  if (next.with.seen && !std::ranges::count(reported, &next)) {
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, *next.with.seen);
    reported.push_back(&next);
  }
  place = now;
  reach = Of<Painter>().Reach(*target);
  bool isOnMap = target->GetBelow<StructureController>();
  if (isOnMap) reach = Within(reach, kMapButtons);
  lit = Within(reach.Inset(-kAround), kScreenEdge);
  bool isToBeRead = !next.words || next.with.away > 0 || ScreenFlow::Instance()->IsPopActive();
  if (next.Leads()) light->Light(lit, isToBeRead ? Spotlight::kSoft : Spotlight::kDark);
  Vec2 in{std::min(reach.w * kIntoTarget.x, kFarthestIn.x), std::min(reach.h * kIntoTarget.y, kFarthestIn.y)};
  if (isOnMap) in = reach.Size() * kIntoBuilding;
  Vec2 tip{reach.x + reach.w - in.x, std::max(reach.y + in.y, kLowestTip)};
  hand->SetWorldPosition(tip - kFingertip);
  if (next.words) Explain(next);
}

void Guide::Explain(const GuideStep& next) {
  // On the side where there is more room.
  Vec2 screen = Of<Stage>().ScreenSize();
  bool isAbove = lit.Center().y < screen.y / 2;
  float away = speech->Object().Size().y / 2 + kToWords + next.with.away;
  speech->Object().SetWorldPosition({screen.x / 2, isAbove ? lit.y + lit.h + away : lit.y - away});
  if (&next != step) speech->Say(next.words);
}
