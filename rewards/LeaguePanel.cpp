/*
 * Chooses which page of the league screen is in sight. OpenLeaderboard derives it from the
 * player's level and the shared league record, and Show makes it the only one. Enabling and coming
 * back from a pause ask the server anew, and `onChange` leads back to the choice unless the player
 * is reading.
 */
#include "rewards/LeaguePanel.h"

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueManager.h"

COMPONENT(LeaguePanel);

void LeaguePanel::OnEnable() {
  LeagueManager::Instance()->onChange += Handler(this, &LeaguePanel::OnChange);
  LeagueManager::Instance()->GetPlayerLeagueReward();
  OpenLeaderboard();
}

void LeaguePanel::OnDisable() {
  if (auto leagues = LeagueManager::Instance()) leagues->onChange -= Handler(this, &LeaguePanel::OnChange);
}

// The season has gone on meanwhile, and the countdown hasn't.
void LeaguePanel::OnPause(bool paused) {
  if (!paused) LeagueManager::Instance()->GetPlayerLeagueReward();
}

void LeaguePanel::OnFrame() {
  // TakeBack stands last, so that it is only asked while a page is being read and no popup is
  // active.
  if (IsReading() && !ScreenFlow::Instance()->IsPopActive() && Of<Input>().TakeBack()) OpenLeaderboard();
  LeagueManager::Instance()->GoOnWhenOver();
}

// Nobody who reads is interrupted, and a result stays until the player goes on.
void LeaguePanel::OnChange() {
  // The result page gives way only to rewards that wait to be claimed.
  bool isResultRead = ResultScreen->IsShown() && OfPlayer<PlayersLeague>().PLRData.data.leagueRewards.empty();
  if (!IsReading() && !isResultRead) OpenLeaderboard();
}

void LeaguePanel::OpenLeaderboard() {
  auto& league = OfPlayer<PlayersLeague>();
  bool isNew = ThePlayer().level < kLeagueLevel;
  // The order matters: rewards go before everything else, and a player below the level never waits
  // for data. LeagueAssigned means something only once the details are known.
  if (!league.PLRData.data.leagueRewards.empty()) return Show(*congratulationsScreen);
  if (!isNew && !league.IsKnown()) return Show(*LoadingDataPanel);
  if (isNew || !league.LeagueAssigned) return Show(*RankingScreen);
  Show(league.LeagueUnderWay() ? *LeaderboardScreen : *ResultScreen);
}

void LeaguePanel::Show(SceneObject& page) {
  for (auto& other : {LoadingDataPanel, LeaderboardScreen, RankingScreen, RulesScreen, ResultScreen,
                      congratulationsScreen, RewardsScreen})
    if (other != &page) other->Hide();
  page.Show();
}

void LeaguePanel::GoHomeMenu() {
  EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTFOOTERBUTTON, 0, false);
}
