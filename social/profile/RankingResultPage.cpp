/*
 * Lays the player's league standing over the profile, shown and hidden in place. Open shows the
 * page, which subscribes it to LeagueManager, and then asks for standing and rewards; a change
 * reported there calls Refresh, which draws the page anew from PlayersLeague. OnFrame keeps the
 * countdown going and lets the manager go on once the time is over.
 */
#include "social/profile/RankingResultPage.h"

#include <fmt/format.h>

#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TimerUtility.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueManager.h"

COMPONENT(RankingResultPage);

void RankingResultPage::OnCreate() {
  btnCloseStanding->onClick += Handler(this, &RankingResultPage::OnBack);
  ContinueBtn->onClick += {this, [this] {
                             // Closes first, also when the ranking may not be opened, so the page
                             // isn't left lying over the profile.
                             OnBack();
                             if (MayOpen(Needs::Connection, "ranking"))
                               ScreenFlow::Instance()->ShowScreen(EMenuScreens::RANKING);
                           }};
}

void RankingResultPage::Open() {
  // Shown before anything is asked, so that OnEnable has joined Refresh to onChange when the
  // answers come.
  Object().Show();
  LeagueManager::Instance()->FetchPlayerLeagueDetails();
  LeagueManager::Instance()->FetchLeagueRewards();
}

void RankingResultPage::OnEnable() {
  auto leagues = LeagueManager::Instance();
  if (!leagues) return;  // a designer looks at it alone
  leagues->onChange += Handler(this, &RankingResultPage::Refresh);
  Refresh();
}

void RankingResultPage::OnDisable() {
  if (auto leagues = LeagueManager::Instance())
    leagues->onChange -= Handler(this, &RankingResultPage::Refresh);
}

void RankingResultPage::OnFrame() {
  MenuPage::OnFrame();
  auto& league = OfPlayer<PlayersLeague>();
  // Before the league is known there is no time to count; Refresh hides the timer's parent in that
  // case.
  if (!league.IsKnown()) return;
  LeagueManager::Instance()->GoOnWhenOver();
  std::string left = TimerUtility::GetFormattedTime(league.Left());
  NewSessionTimer->SetTerm(league.LeagueUnderWay() ? "league.ends" : "standing.starts", {left});
}

void RankingResultPage::Refresh() {
  constexpr const char* kZoneArt[] = {"ui/bar-go", "ui/bar-calm", "ui/bar-stop"};
  constexpr const char* kZones[] = {"league.promote", "league.safe", "league.demote"};
  auto& league = OfPlayer<PlayersLeague>();
  auto& told = league.Pdata.data;
  // Until the league is known, the badge comes from the player's profile.
  std::string badge = league.IsKnown() ? told.currentLeaguegroup : NameOf(LeagueBadge(ThePlayer().badges));
  BagdeIcon->SetArt(ArtOfBadge(badge));
  BadgeName->SetTerm(TermOfBadge(badge));
  SetPlayerProfilePic(*PlayerProfileImage);
  PlayerNameText->Set(PlayerNameUtils::FacebookName(ThePlayer().Name));

  // The first entry is taken as the player's own. With none, a default record stands in; a rank of
  // 0 or less hides the zone and leaves the rank blank.
  auto self = told.data.empty() ? PlayerData() : told.data.front();
  bool isRanked = self.rank > 0;
  zoneBg->Object().SetShown(isRanked);
  PlayerRankText->Set(isRanked ? std::to_string(self.rank) : "");
  PlayerScoreText->Set(NumberText(self.score));
  zoneBg->SetArt(kZoneArt[int(ZoneOf(self.rank))]);
  ZoneName->SetTerm(kZones[int(ZoneOf(self.rank))]);

  int last = told.previousLeagueData.previousLeagueRank;
  PreviousStandNum->Object().SetShown(last > 0);
  PreviousStandNum->SetTerm("league.standing", {last});
  NewSessionTimer->Object().Parent()->SetShown(league.IsKnown());

  auto& all = league.RData.data;
  // Has to follow the order of LeagueBadge, whose number is the index below.
  const Badge* badges[] = {&all.ELITE, &all.MASTER, &all.GRAND_MASTER, &all.EPIC, &all.MYTHICAL, &all.LEGEND};
  if (auto badge = EnumFrom<LeagueBadge>(told.currentLeaguegroup))
    ShowRewards(*badges[int(*badge)], self.rank);
}

// A row for each group of ranks that gets something, the player's own lit.
void RankingResultPage::ShowRewards(const Badge& badge, int rank) {
  const struct {
    int first, last;
    const std::vector<LReward>& rewards;
  } tiers[] = {
      {1, 3, badge.RANK_1}, {4, 10, badge.RANK_2}, {11, kPromoted, badge.RANK_3}, {21, kSafe, badge.RANK_4}};
  // Refresh may run several times while the page is open, and without this the rows would pile up.
  for (auto& old : MyRewardslist->Children()) old->DestroyNow();
  for (auto& [first, last, rewards] : tiers) {
    if (rewards.empty()) continue;
    SceneObject& row = *Of<Templates>().Copy(prize, *MyRewardslist);
    // Rank 5 lies in 4 to 10 and lights that row; rank 0 lights none.
    row.Get<Image>()->SetArt(rank >= first && rank <= last ? "ui/tile-gold" : "ui/tile-cream");
    row.FindBelow("ranks")->Get<::Text>()->Set(fmt::format("{} – {}", first, last));
    for (auto& reward : rewards) {
      auto currency = CurrencyFromWord(reward.type);
      // A reward whose word names no currency has no picture to show and is left out.
      if (!currency) continue;
      SceneObject& cell = *Of<Templates>().Copy(element, *row.FindBelow("prizes"));
      cell.FindBelow("Icon")->Get<Image>()->SetArt(ArtOf(*currency));
      cell.FindBelow("RewardValue")->Get<::Text>()->Set(NumberText(reward.value));
    }
  }
}
