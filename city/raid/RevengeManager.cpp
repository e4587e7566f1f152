/*
 * Fills the list of players who can be raided instead of the server's choice, and starts a raid on
 * the one whose button is pressed. Each time the list is enabled it builds its rows anew from
 * `OfPlayer<Raids>().revenges`, so that answer has to be there beforehand. A row keeps its own
 * copy of the record, and a press closes the list before that copy goes to the raid screen.
 */
#include "city/raid/RevengeManager.h"

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/NoInternetPopup.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/raid/PlayRaid.h"
#include "city/raid/RaidPlayer.h"
#include "city/raid/Raids.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"

COMPONENT(RevengeManager);
COMPONENT(RevengePlayerProfile);

namespace {
constexpr size_t kFewest = 2;  // fewer aren't worth a list
}

void RevengeManager::OnCreate() {
  Btn_CloseList->onClick += {this, [] { ScreenFlow::Instance()->CloseCurrentscreen(); }};
}

void RevengeManager::OnEnable() {
  using enum RAIDREVENGE_PARAMETERS;
  // Rows of an earlier showing go first, or each opening would append the same players again.
  for (auto& old : Content_Players->Children()) old->DestroyNow();
  auto& all = OfPlayer<Raids>().revenges.data;
  // With a single entry 1 >= 2 fails, so the notice is shown and no row is made, although one
  // player is known.
  bool isWorthIt = all.size() >= kFewest;
  Obj_NoRevenge->SetShown(!isWorthIt);
  if (!isWorthIt) return FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::pirate_metagame, revenge_no_users);
  for (auto& revenge : all)
    Of<Templates>().Copy<RevengePlayerProfile>(Pref_PlayerProfile, *Content_Players)->SetData(revenge);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::pirate_metagame,
                                   NameOf(revengelist_playercount_) + std::to_string(all.size()));
}

void RevengePlayerProfile::SetData(const RaidRevengeData& revenge) {
  ProfileData = revenge;
  auto& who = revenge.userProfile;
  Get<RaidPlayer>()->Show(who.name, who.pImg, who.equippedItem.frameId);
  balance->Set(NumberText(revenge.bankBalance));
  bool isRandom = revenge.isRandom == 1;
  Txt_PlayerType->SetTerm(isRandom ? "701" : "700");
  Btn_Revenge->Object().FindBelow("icon")->Get<Image>()->SetArt(isRandom ? "raid/bomb" : "icons/sword");
  Btn_Revenge->onClick += {this, &RevengePlayerProfile::BtnAct_Revenge};
}

void RevengePlayerProfile::BtnAct_Revenge() {
  auto again = Handler(this, &RevengePlayerProfile::BtnAct_Revenge);
  // When this check fails, no time is stored and the list stays open.
  if (!PlayRaidScreenController::IsConnected(EConEnums::OnClickRevengeBtn, again)) return;
  Of<Device>().Protected().Set("LastRevengeAttempted", TheLoop().UtcMilliseconds());
  ScreenFlow::Instance()->CloseCurrentscreen();
  // The record is read after the list was told to close, so this row must outlive that call.
  PlayRaidScreenController::Instance()->UpdateOpponentProfileData(ProfileData);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::pirate_metagame,
                                   RAIDREVENGE_PARAMETERS::revengelist_buttonclick);
}
