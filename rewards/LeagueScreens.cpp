/*
 * Fills the pages between which LeaguePanel switches: the way into a league, the result between
 * seasons, the claim of rewards, the table of what can be won, and the rules. Their data comes
 * from `OfPlayer<PlayersLeague>()`, and most buttons lead back to `OpenLeaderboard()`, which picks
 * the next page. The result page also listens to the manager's `onChange` while it is enabled. The
 * congratulations page is the one that changes something on the server, by claiming through
 * LeagueManager.
 */
#include "rewards/LeagueScreens.h"

#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TimerUtility.h"
#include "app/ToastManager.h"
#include "chests/ChestReveal.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueManager.h"
#include "rewards/LeaguePanel.h"

COMPONENT(LeagueRankingScreen);
COMPONENT(LeagueResultScreen);
COMPONENT(LeagueResultCongratulationsScreen);
COMPONENT(LeagueRewardsScreen);
COMPONENT(LeagueRulesScreen);

// --- Not in a league ---

void LeagueRankingScreen::OnCreate() {
  okBtn->onClick += {this, [] { LeaguePanel::GoHomeMenu(); }};
  rulesBtn->onClick += {this, [] { LeaguePanel::Instance()->ShowRules(); }};
  playNowBtn->onClick += Handler(this, &LeagueRankingScreen::OnPlayNowClicked);
}

void LeagueRankingScreen::OnEnable() {
  int level = ThePlayer().level;
  // Level 4 sees what is still to be reached, level 5 the button to play. Exactly one of the two
  // panels is shown.
  bool isNew = level < kLeagueLevel;
  reachText->SetTerm("league.reach", {level});
  ReachLevel5Panel->SetShown(isNew);
  playNowPanel->SetShown(!isNew);
}

void LeagueRankingScreen::OnPlayNowClicked() {
  // When this refuses, the preference stays untouched and the lobby closed.
  if (!MayOpen(Needs::Connection, "ranking")) return;
  Of<Device>().Protected().Set(NameOf(EKey::ONLINE_DEFAULT_NO_PLAYER), 2);
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::ONLINE_LOBBY);
}

// --- Between seasons ---

void LeagueResultScreen::OnCreate() {
  // OnFrame shows this button only once the new season is under way, so the choice no longer falls
  // on this page.
  continueBtn->onClick += {this, [] { LeaguePanel::Instance()->OpenLeaderboard(); }};
}

void LeagueResultScreen::OnEnable() {
  // Listens first and then fills from what is known already, so the page doesn't wait for the next
  // change.
  LeagueManager::Instance()->onChange += Handler(this, &LeagueResultScreen::FillLeagueRedultData);
  FillLeagueRedultData();
}

void LeagueResultScreen::OnDisable() {
  if (auto leagues = LeagueManager::Instance())
    leagues->onChange -= Handler(this, &LeagueResultScreen::FillLeagueRedultData);
}

void LeagueResultScreen::FillLeagueRedultData() {
  auto& league = OfPlayer<PlayersLeague>();
  // The new season's score is another one.
  if (league.LeagueUnderWay() || league.Pdata.data.data.empty()) return;
  auto& last = league.Pdata.data.previousLeagueData;
  // Rank and badge come from the record of the last season, but level, name and score from the
  // player's own entry.
  auto& self = league.Pdata.data.data.front();
  rankIcon->SetArt(ArtOfBadge(last.previousPlayerLeagueGroup));
  rank_text->SetTerm(TermOfBadge(last.previousPlayerLeagueGroup));
  SetPlayerProfilePic(*profileImage);
  profileRankText->Set(std::to_string(last.previousLeagueRank));
  profileLevelText->Set(std::to_string(self.level));
  profileNameText->Set(self.pname);
  profileCoinsText->Set(NumberText(self.score));
  standingText->SetTerm("league.standing", {last.previousLeagueRank});
  // In the order of LeagueZones, by which it is indexed: rank 85 reads "league.demote" and gets
  // the bar of the same zone.
  constexpr const char* kZones[] = {"league.promote", "league.safe", "league.demote"};
  for (auto& image : {leagueZoneImage, leagueZoneRankImage})
    image->SetArt(ArtOfRank(last.previousLeagueRank));
  leagueZoneText->SetTerm(kZones[int(ZoneOf(last.previousLeagueRank))]);
}

void LeagueResultScreen::OnFrame() {
  auto& league = OfPlayer<PlayersLeague>();
  // Looked up in every frame, so the page turns from the countdown to the button as soon as new
  // details report a season.
  bool hasBegun = league.LeagueUnderWay();
  continueBtn->Object().SetShown(hasBegun);
  infoText->SetShown(hasBegun);
  leagueStartsIn->SetShown(!hasBegun);
  leagueStartsTimer->Set(TimerUtility::GetFormattedTime(league.Left()));
}

// --- What a season has brought ---

void LeagueResultCongratulationsScreen::OnCreate() {
  okBtn->onClick += Handler(this, &LeagueResultCongratulationsScreen::OnOKClicked);
}

void LeagueResultCongratulationsScreen::OnEnable() {
  // Ends a wait that an earlier visit may have left behind. Otherwise OnOKClicked would ignore the
  // taps.
  SetWaiting(false);
  auto& league = OfPlayer<PlayersLeague>().Pdata.data;
  rankIcon->SetArt(ArtOfBadge(league.currentLeaguegroup));
  rankText->SetTerm(TermOfBadge(league.currentLeaguegroup));
  // Compares the badge now with that of the last season, so falling to a lower one counts as new
  // too, as does having had none before.
  bool isNewBadge = league.currentLeaguegroup != league.previousLeagueData.previousPlayerLeagueGroup;
  title->SetTerm(isNewBadge ? "league.new-badge" : "league.ended");
  standingText->SetTerm("league.standing", {league.previousLeagueData.previousLeagueRank});
  PlaySound(EGameSfx::LEVEL_UP_SCREEN);
}

void LeagueResultCongratulationsScreen::SetWaiting(bool to) {
  okText->SetShown(!to);
  waiting->SetShown(to);
}

void LeagueResultCongratulationsScreen::OnOKClicked() {
  // The sign of waiting is also the lock: a second tap sends no second claim while the first is
  // open.
  if (waiting->IsShown()) return;
  // Comes before the claim, because the answer's handler is what ends the waiting.
  SetWaiting(true);
  LeagueManager::Instance()->ClaimPlayerLeagueReward(
      {this, &LeagueResultCongratulationsScreen::ShowLeagueRewardsChest});
}

// Without an answer the player can try again: the server gives the same once.
void LeagueResultCongratulationsScreen::ShowLeagueRewardsChest(const Money& won) {
  SetWaiting(false);
  // ClaimPlayerLeagueReward empties the list on any answer with a status. Rewards that are still
  // there mean that none came, and the page stays with its button usable again.
  if (!OfPlayer<PlayersLeague>().PLRData.data.leagueRewards.empty())
    return ToastManager::Instance()->ShowConnectionToast();
  // `held` names the same key under which the manager has booked the win, so the amounts that the
  // purse holds back belong to this chest.
  ChestReveal{.won = won,
              .held = LeagueManager::kHeld,
              .title = "league.rewards",
              .opens = EGameSfx::LEADERBOARD_CHEST_OPEN}
      .Show();
  // The claimed rewards are gone from the record by now, so this leads on to another page and not
  // back here.
  LeaguePanel::Instance()->OpenLeaderboard();
}

// --- What can be won ---

void LeagueRewardsScreen::OnCreate() {
  nextBtn->onClick += {this, [] { LeaguePanel::Instance()->OpenLeaderboard(); }};
}

void LeagueRewardsScreen::OnEnable() {
  RefreshRewards();
}

void LeagueRewardsScreen::RefreshRewards() {
  // The table is built anew on each visit, so the rows of the last one have to go first or they
  // would stand there twice.
  for (auto& old : rewardsContent->Children()) old->DestroyNow();
  auto& all = OfPlayer<PlayersLeague>().RData.data;
  // The rows are made in this order, from the highest badge to the lowest. The pointers lead into
  // the shared record and serve only during this call.
  const std::pair<LeagueBadge, const Badge*> badges[] = {
      {LeagueBadge::LEGEND, &all.LEGEND}, {LeagueBadge::MYTHICAL, &all.MYTHICAL},
      {LeagueBadge::EPIC, &all.EPIC},     {LeagueBadge::GRAND_MASTER, &all.GRAND_MASTER},
      {LeagueBadge::MASTER, &all.MASTER}, {LeagueBadge::ELITE, &all.ELITE}};
  for (auto& [badge, rewards] : badges) {
    SceneObject& made = *Of<Templates>().Copy(row, *rewardsContent);
    // The parts are found by name, so the templates must keep objects called "Icon", "BadgeName"
    // and "RewardValue", and one for each tier that is filled below.
    made.FindBelow("Icon")->Get<Image>()->SetArt(ArtOfBadge(NameOf(badge)));
    made.FindBelow("BadgeName")->Get<::Text>()->SetTerm(TermOfBadge(NameOf(badge)));
    // Puts one cell per reward below the object that bears the tier's name. A tier with an empty
    // list just stays without cells.
    auto fill = [&](const char* tier, const std::vector<LReward>& list) {
      for (auto& reward : list) {
        auto currency = CurrencyFromWord(reward.type);
        // Without a currency there is no picture to show, so such a reward gets no cell.
        if (!currency) continue;
        SceneObject& cell = *Of<Templates>().Copy(element, *made.FindBelow(tier));
        cell.FindBelow("Icon")->Get<Image>()->SetArt(ArtOf(*currency));
        cell.FindBelow("RewardValue")->Get<::Text>()->Set(NumberText(reward.value));
      }
    };
    fill("Reward_1", rewards->RANK_1);
    fill("Reward_2", rewards->RANK_2);
    fill("Reward_4", rewards->RANK_4);
  }
}

// --- Rules ---

void LeagueRulesScreen::OnCreate() {
  nextBtn->onClick += {this, [this] { ShowPage(RulesState + 1); }};
}

// Pages count from 0. With three of them, the button on page 2 asks for page 3, which doesn't
// exist and so closes the rules.
void LeagueRulesScreen::ShowPage(int page) {
  // Kept before the test for the end, since the button derives the next page from it.
  RulesState = page;
  if (page >= int(pages.size())) return LeaguePanel::Instance()->OpenLeaderboard();
  for (int i = 0; i < int(pages.size()); ++i) pages[size_t(i)]->SetShown(i == page);
}
