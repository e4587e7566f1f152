/*
 * Shows the raids that others made on the player's bank, as a list of rows, as the news popup with
 * its two pages, and as a summary of the last raid. The raids come from the player's Raids record,
 * which RaidRequests fills; the list draws what is there and draws again when a newer answer
 * arrives. Two entries in the popup order decide between list and summary by the number of raids.
 * Showing either one marks its raids as told through RaidRequests, which keeps them from being
 * announced again.
 */
#include "city/raid/RaidLog.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/FtueFSM.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/CityBanners.h"
#include "city/raid/RaidPlayer.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "menu/PopupOrderManager.h"
#include "menu/Promotion.h"
#include "net/TimeSynchronizer.h"

COMPONENT(RaidLogList);
COMPONENT(RaidLogElement);
COMPONENT(RaidLogPanel);
COMPONENT(PreviousRaidSummery);

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;  // seconds
constexpr size_t kWorthAList = 2, kBesideShip = 2;

const std::vector<UserRaidLog>& AllRaids() {
  return OfPlayer<Raids>().RaidData.data.userRaidLogs;
}

// How long ago that was, in the largest unit. Nothing is younger than a minute.
void LastRaidedTime(int64_t seconds, ::Text& text) {
  // Longest unit first, since the search takes the first that fits. 7500 seconds are less than a
  // day but more than an hour, so they give 7500 / 3600 = 2 and the term for several hours.
  struct Unit {
    int64_t length;
    const char *one, *many;
  };
  constexpr Unit units[] = {{kDay, "386", "386"}, {kHour, "387", "385"}, {kMinute, "384", "384"}};
  // Guarantees that the search below finds a unit, even if the clocks disagree and the raid seems
  // to lie in the future.
  seconds = std::max(seconds, kMinute);
  auto unit = std::ranges::find_if(units, [&](auto& u) { return seconds >= u.length; });
  int64_t count = seconds / unit->length;
  text.SetTerm(count == 1 ? unit->one : unit->many, {count});
}

bool AreRaidsNews() {
  return RaidRequests::Instance()->AreNews() && FtueFSM::CurrentState() >= eFTUEState::BuildFirstBuilding;
}

// The summary tells of a single raid, the list of several: never both of the same.
const InPopupOrder log{{.kind = POPUPORDER::RaidLog,
                        .popup = EPopup::RAID_LOG,
                        .isDue = [](const PopupData&) { return AreRaidsNews(); },
                        .turn =
                            [](const PopupData&) {
                              // A single raid is left to the summary, whose turn makes the
                              // opposite choice under the same conditions.
                              return AllRaids().size() < kWorthAList ? PopupKind::Turn::Skip
                                                                     : PopupKind::Turn::Open;
                            }}};
const InPopupOrder summary{{.kind = POPUPORDER::PreviousRaidSummery,
                            .popup = EPopup::PREVIOUSRAIDPOPUP,
                            .isDue =
                                [](const PopupData&) {  // once the log has it as well
                                  auto& last = OfPlayer<Raids>().lastRaid.data;
                                  // The turn below counts the raids in the log, so the log must
                                  // have caught up with the summary first.
                                  return last && !AllRaids().empty() && AllRaids().front()._id == last->_id;
                                },
                            .turn =
                                [](const PopupData&) {
                                  // With one raid the summary opens. With three that are news the
                                  // list opens instead; with three that aren't, the list isn't due
                                  // and the summary opens after all.
                                  if (!AreRaidsNews() || AllRaids().size() < kWorthAList)
                                    return PopupKind::Turn::Open;
                                  return PopupKind::Turn::Skip;
                                }}};

}  // namespace

// --- The list ---

void RaidLogList::OnEnable() {
  // Draws what is already known, so that the popup needn't wait for an answer.
  ShowRaids();
  // Home asks for them by itself; on the map somebody may have come since.
  if (!IsIn(EScene::Menu)) RaidRequests::Instance()->GetRaidLog(Handler(this, &RaidLogList::ShowRaids));
  if (AdsManager::Instance()->ShowBanner(Placements_BannerAd::RaidLog))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::banner_ads,
                                     IsIn(EScene::Menu) ? "city_news_screen" : "raid_logs_screen");
}

void RaidLogList::ShowRaids() {
  Text_NotRided->SetShown(AllRaids().empty());
  // The rows are built anew each time, as a fresh answer may have replaced the whole log.
  for (auto& old : Content->Children()) old->DestroyNow();
  for (auto& raid : AllRaids())
    Of<Templates>().Copy<RaidLogElement>(RaidLogElementPref, *Content)->Show(raid);
  onRaids();
  // In the menu the server is told as well; elsewhere the latest raid is only remembered here.
  // Both drop the last raid, so the summary is no longer due for it.
  IsIn(EScene::Menu) ? RaidRequests::Instance()->HaveReadAll() : RaidRequests::Instance()->HaveSeenAll();
}

// Its raids are longer ago by then.
void RaidLogList::OnPause(bool paused) {
  if (!paused && IsActive()) RaidRequests::Instance()->GetRaidLog(Handler(this, &RaidLogList::ShowRaids));
}

void RaidLogList::OnDisable() {
  // The ads may already be gone when the list is switched off.
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::RaidLog);
}

void RaidLogElement::Show(const UserRaidLog& raid) {
  auto& raider = raid.userProfile;
  Get<RaidPlayer>()->Show(raider.name, raider.pImg, raider.equippedItem.frameId);
  // Both times are in milliseconds, and LastRaidedTime wants seconds.
  LastRaidedTime((TimeSynchronizer::Instance()->CurrentTimeStamp() - raid.raidTime) / 1000, *whenRaided);
  raidTextParent->SetShown(raid.isRaidWin);
  WarningText->Object().SetShown(!raid.isRaidWin);
  // The player's loss: a raid that took 500 coins is shown as -500. The parent hides it if the
  // raid failed.
  raidText->Set(NumberText(-raid.raidCoins));
  RaidIcon->SetArt(raid.isRaidWin ? "raid/bomb" : "icons/shield");
}

// --- City news ---

void RaidLogPanel::Show(Tab tab) {
  ScreenFlow::Instance()->ShowPopup(EPopup::RAID_LOG);
  if (auto popup = ScreenFlow::Instance()->Find(EPopup::RAID_LOG)) popup->Get<RaidLogPanel>()->Check_Tab(tab);
}

void RaidLogPanel::OnCreate() {
  RaidButton->onClick += {this, &RaidLogPanel::BtnAct_Raid};
  // This one toggle switches both pages; nothing here listens to the other.
  Btn_RaidAwait->onChange += {this, [this](bool isOn) { BtnAct_Tab(isOn ? RaidAwaits : RaidLog); }};
  Get<PopupLinker>()->onClosed += {this, [this](EPopup) { OnClosed(); }};
  Txt_raid->SetTerm(RaidRequests::CheckForLastRaidTime() ? "395" : "396");
  Obj_RaidLog->GetBelow<RaidLogList>()->onRaids += Handler(this, &RaidLogPanel::ShowShip);
  ShowShip();
  // Goes round Check_Tab, so defaultTab stays -1 until somebody asks for a page through Show.
  Btn_RaidLog->SetOn(true);
  BtnAct_Tab(RaidLog);
}

void RaidLogPanel::ShowShip() {
  Text_RaidAwait->SetTerm(AllRaids().empty() ? "raid.sail" : "439");  // nobody to pay back, or somebody
  // The ship appears beside one or two raids, but not with an empty log or from three on.
  ship->SetShown(!AllRaids().empty() && AllRaids().size() <= kBesideShip);
}

void RaidLogPanel::Check_Tab(Tab tab) {
  // Only the first request counts as the page it was opened on; later ones just switch.
  if (defaultTab == -1) defaultTab = tab;
  (tab == RaidAwaits ? Btn_RaidAwait : Btn_RaidLog)->SetOn(true);
  BtnAct_Tab(tab);
}

void RaidLogPanel::BtnAct_Tab(Tab tab) {
  Obj_RaidAwait->SetShown(tab == RaidAwaits);
  Obj_RaidLog->SetShown(tab == RaidLog);
}

void RaidLogPanel::BtnAct_Raid() {
  // If the way is refused the popup stays open, and nothing is logged or changed.
  if (!CurrencyWays::Go(Options::RaidNeighbours)) return;
  FirebaseAnalyticEvents::LogEventWithBank(ANALYTIC_EVENTS::feature_popup, "raid_tap");
  // Must be read before the next line overwrites defaultTab, which in turn must happen before
  // closing, as OnClosed looks at it.
  OfPlayer<Promotion>().isFromPromotionPopup = defaultTab == RaidAwaits;
  defaultTab = RaidAwaits;  // whoever sets sail isn't warned on the way
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

// Whoever has read of raids is warned when nobody guards the bank.
void RaidLogPanel::OnClosed() {
  auto banners = CityBanners::Instance();
  // A popup that was opened without a chosen page still has -1 here and warns too.
  if (defaultTab != RaidAwaits && banners) banners->WarnOfRaids();
}

// --- The last one ---

void PreviousRaidSummery::OnCreate() {
  auto close = [this] { Get<PopupLinker>()->CurrentPopupClose(Object()); };
  okBtn->onClick += {this, close};
  revengeBtn->onClick += {this, [close] {
                            if (CurrencyWays::Go(Options::RaidNeighbours)) close();
                          }};
  // Taking the raid out of the shared record makes the popup due no more. The buttons are wired
  // before this, so they work even if there was nothing to take.
  auto raid = std::exchange(OfPlayer<Raids>().lastRaid.data, {});
  if (!raid) return;
  RaidRequests::Instance()->HaveRead(raid->_id);
  // The summary's profile carries no equipped item, hence -1 in place of a frame.
  Get<RaidPlayer>()->Show(raid->userProfile.name, raid->userProfile.pImg, -1);
  raidSuccessPanel->SetShown(raid->isRaidWin);
  raidFailedPanel->SetShown(!raid->isRaidWin);
  CoinsWon1->Set(NumberText(-raid->raidCoins));
}
