/*
 * Chooses a prompt for the home screen and shows it. On the popup queue's turn CheckForOpen either
 * chooses one that opens at once or gathers others in `waiting`, from which Look takes the first
 * when its moment comes. Both go through Choose before anything opens, because GenericFeaturePopup
 * reads its content from Shown() as it is created.
 */
#include "home/FeaturePopups.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AppNotices.h"
#include "app/FtueFSM.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "base/Text.h"
#include "city/raid/RaidLog.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "engine/template/Templates.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "menu/Promotion.h"
#include "net/PlayerProfile.h"

COMPONENT(FeaturePopupManager);
COMPONENT(GenericFeaturePopup);

namespace {

constexpr float kButton = 188;  // what the panel saves without one
constexpr int kRevenges = 2, kMatchesOfNewcomers = 3;

// Nobody is led to the city while a tutorial leads them.
bool CheckForFtue() {
  using enum eFTUEState;
  constexpr eFTUEState resting[] = {BankCollectCompleteState,     BuildFirstBuilding,
                                    BuildFirstBuildingComplete,   BuiltFirstAreaComplete,
                                    BankRepairStateCompleteState, allFTUECompleted};
  return std::ranges::find(resting, FtueFSM::CurrentState()) != std::end(resting);
}

bool IsHome() {
  return ScreenFlow::Instance()->IsOn(EMenuScreens::MAINMENU);
}

// BANK_FULL and "show" make "bank_full_show".
void Report(const FeaturePrompt& prompt, const char* what) {
  FirebaseAnalyticEvents::LogEventWithBank(ANALYTIC_EVENTS::feature_popup,
                                           ToLower(NameOf(prompt.state)) + "_" + what);
}

const InPopupOrder prompts{{.kind = POPUPORDER::GenericFeaturePopup,
                            .popup = EPopup::GenericFeaturePopup,
                            .isDue = [](const PopupData&) { return true; },
                            .turn =
                                [](const PopupData&) {
                                  // Asking has effects: a yes from CheckForOpen has already marked
                                  // the prompt as shown, so it is asked here and not in isDue.
                                  auto manager = FeaturePopupManager::Instance();
                                  return manager && manager->CheckForOpen() ? PopupKind::Turn::Open
                                                                            : PopupKind::Turn::Skip;
                                }}};

}  // namespace

bool FeaturePopupManager::CheckForOpen() {
  auto& promotion = OfPlayer<Promotion>();
  // What still waits from an earlier turn is dropped, even if nothing may show now; otherwise it
  // would be gathered twice.
  waiting.clear();
  // Newcomers are left alone until they have played, and longer while the lion still has something to show.
  int alone = FtueFSM::IsCurrentState(eFTUEState::allFTUECompleted) ? 1 : kMatchesOfNewcomers;
  // With 2 matches, a player still in the tutorial gets nothing, as 2 < 3; one who has completed
  // it needs a single match.
  bool mayShow = CheckForFtue() && IsHome() && ThePlayer().totalMatches >= alone &&
                 !promotion.isPromotionPopupShowOnceForSession && !AppNotices::Is_UnderMaintainance();
  if (!mayShow) return false;
  for (auto& prompt : FeaturePrompts()) {
    if (!prompt.IsDue()) continue;
    if (prompt.when == FeaturePrompt::AtOnce) {
      Choose(prompt);
      return true;
    }
    // `waiting` keeps the table's order, and Look takes its front.
    if (prompt.when == FeaturePrompt::AtItsMoment) waiting.push_back(&prompt);
    if (prompt.when == FeaturePrompt::AsksServer)
      RaidRequests::Instance()->GetRevengeList(Handler(this, &FeaturePopupManager::OfferRevenge));
  }
  return false;
}

void FeaturePopupManager::OfferRevenge() {
  // The server fills a short list up with others.
  auto& list = OfPlayer<Raids>().revenges.data;
  if (std::ranges::count_if(list, [](auto& raider) { return raider.isRandom != 1; }) < kRevenges) return;
  auto revenge = std::ranges::find(FeaturePrompts(), PromotionStates::UNLEASH_REVENGE, &FeaturePrompt::state);
  // Goes ahead of what already waits. The row has to stay in the table, as the result of the
  // search isn't checked; the pointer holds because the table is static.
  waiting.insert(waiting.begin(), &*revenge);
}

void FeaturePopupManager::OnFrame() {
  if (!Of<Input>().Pointers().empty()) currentIdleTime = 0;
}

// Once a second.
void FeaturePopupManager::Look() {
  auto queue = PopupOrderManager::Instance();
  auto flow = ScreenFlow::Instance();
  if (waiting.empty() || !IsHome() || flow->IsPopActive() || (queue && queue->Head())) return;
  const FeaturePrompt& next = *waiting.front();
  // Counts the seconds in which something waits on a free home screen; the return above skips the
  // others. With an idleTime of 20, the 21st look without a touch is the first to pass.
  bool isIdle = idleTime > 0 && ++currentIdleTime > idleTime;
  bool isItsMoment = next.when == FeaturePrompt::AsksServer || isIdle || TheLastMatch().firstGameInSession ||
                     OfPlayer<Promotion>().cityVisited;
  if (!isItsMoment) return;
  // `next` refers to the table, not to this list, so it outlives the clearing.
  waiting.clear();
  Choose(next);
  // Its row has no texts or buttons for the generic popup, so it opens another panel.
  if (next.state == PromotionStates::RAID_AWAITS) return RaidLogPanel::Show(RaidLogPanel::RaidAwaits);
  flow->ShowPopup(EPopup::GenericFeaturePopup);
}

void FeaturePopupManager::Choose(const FeaturePrompt& prompt) {
  shown = &prompt;
  currentIdleTime = 0;
  auto& promotion = OfPlayer<Promotion>();
  promotion.isPromotionPopupShowOnceForSession = true;
  // A tapped button sets isFromPromotionPopup again if its way is followed.
  promotion.cityVisited = promotion.isFromPromotionPopup = false;
  prompt.Rest();
  Report(prompt, "show");
}

void GenericFeaturePopup::OnCreate() {
  auto manager = FeaturePopupManager::Instance();
  const FeaturePrompt* prompt = manager ? manager->Shown() : nullptr;
  if (!prompt) return;
  title->SetTerm(prompt->header);
  contentText->SetTerm(prompt->content);
  iconImg->SetArt(prompt->art);
  SetButton(*button1, prompt->first);
  SetButton(*button2, prompt->second);
  if (!prompt->second.go) panel->SetSize(panel->Size() - Vec2{0, kButton});
}

void GenericFeaturePopup::SetButton(Button& button, const FeatureWay& way) {
  button.Object().SetShown(way.go != nullptr);
  if (!way.go) return;
  button.Object().FindBelow("label")->Get<::Text>()->SetTerm(way.label);
  button.Object().FindBelow("icon")->Get<Image>()->SetArt(way.icon);
  // A way that can't be taken now leaves the popup open and reports nothing. `way` is held by
  // reference, which works because it lies in the static table.
  button.onClick += {this, [this, &way] {
                       if (!way.go()) return;
                       Report(*FeaturePopupManager::Instance()->Shown(), way.tap);
                       OfPlayer<Promotion>().isFromPromotionPopup = way.isFollowed;
                       Get<PopupLinker>()->CurrentPopupClose(Object());
                     }};
}
