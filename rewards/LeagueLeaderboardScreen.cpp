/*
 * Draws the group of the player's league as a list by rank, with borders between the zones, three
 * badges above it and the player's own row apart. It reads from `OfPlayer<PlayersLeague>()` and
 * sends no requests itself: LeagueManager fills that record and fires `onChange`, to which the
 * screen listens while it is enabled. A refresh sorts the shared players and builds `rows` from
 * them, which the list's callback turns into elements. ShowOwn searches the same `rows`, so they
 * have to match the sorted order.
 */
#include "rewards/LeagueLeaderboardScreen.h"

#include <algorithm>

#include "app/ItemArt.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/TimerUtility.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueManager.h"
#include "rewards/LeaguePanel.h"

COMPONENT(LeagueRankingElement);
COMPONENT(LeagueLeaderboardScreen);

namespace {

// Values from 0 on in `rows` are places in the list of players, so the borders must stay negative
// and differ from each other.
constexpr int kUp = -1, kDown = -2;  // borders
constexpr int kMedals = 3;

const std::string& OwnId() {
  return ThePlayer().UserId();
}

}  // namespace

// One element serves as player and as border, so this undoes what ShowBorder has hidden or shown.
void LeagueRankingElement::Show(const PlayerData& player) {
  person->Show();
  upBorder->Hide();
  downBorder->Hide();
  bool isOwn = player.pid == OwnId(), hasMedal = player.rank <= kMedals;
  face->SetArt(isOwn ? "ui/tile-gold" : "ui/tile-cream");
  medal->Object().SetShown(hasMedal);
  // A rank below 1, such as the default 0, counts as a medal too and takes the art of the first.
  if (hasMedal) medal->SetArt("icons/medal-" + std::to_string(std::max(1, player.rank)));
  rankElmBG->Object().SetShown(!hasMedal);
  rankElmBG->SetArt(ArtOfRank(player.rank));
  playerRankText->Set(std::to_string(player.rank));
  // Another player's picture goes by `pImg`, or by the number in `image` when that is empty: 7 is
  // passed as "7".
  if (isOwn)
    SetPlayerProfilePic(*playerProfile);
  else
    GetProfileImageByPImg(player.pImg.empty() ? std::to_string(player.image) : player.pImg, *playerProfile);
  frame->SetArt(FrameArt(player.frameId, "gold"));
  playerLevelText->Set(std::to_string(player.level));
  if (isOwn)
    playerNameText->SetTerm("chat.you");
  else
    playerNameText->Set(player.pname);
  playerEarningText->Set(NumberText(player.score));
}

void LeagueRankingElement::ShowBorder(bool up) {
  person->Hide();
  upBorder->SetShown(up);
  downBorder->SetShown(!up);
}

void LeagueLeaderboardScreen::OnCreate() {
  infoBtn->onClick += {this, [] { LeaguePanel::Instance()->ShowRules(); }};
  rewardsBtn->onClick += {this, [] { LeaguePanel::Instance()->ShowRewards(); }};
  ownBtn->onClick += Handler(this, &LeagueLeaderboardScreen::ShowOwn);
}

void LeagueLeaderboardScreen::OnEnable() {
  LeagueManager::Instance()->onChange += Handler(this, &LeagueLeaderboardScreen::RefreshLeaderboadData);
  RefreshLeaderboadData();
  // Opening starts at the top. RefreshLeaderboadData doesn't set the position, so a change that
  // comes later doesn't do this.
  leaderboardContent->Get<Scroll>()->SetPosition(0);
}

void LeagueLeaderboardScreen::OnDisable() {
  if (auto leagues = LeagueManager::Instance())
    leagues->onChange -= Handler(this, &LeagueLeaderboardScreen::RefreshLeaderboadData);
}

void LeagueLeaderboardScreen::RefreshLeaderboadData() {
  auto& league = OfPlayer<PlayersLeague>();
  // An empty or unknown name counts as the lowest badge.
  auto badge = EnumFrom<LeagueBadge>(league.Pdata.data.currentLeaguegroup).value_or(LeagueBadge::ELITE);
  auto show = [](Image& image, ::Text& name, LeagueBadge of) {
    // Below ELITE the cast gives -1, above LEGEND 6. Neither is a badge, and NameOf mustn't be
    // asked for it.
    bool isThere = of >= LeagueBadge::ELITE && of <= LeagueBadge::LEGEND;
    image.Object().SetShown(isThere);
    if (!isThere) return;
    image.SetArt(ArtOfBadge(NameOf(of)));
    name.SetTerm(TermOfBadge(NameOf(of)));
  };
  show(*lowerRank, *lowerRankText, LeagueBadge(int(badge) - 1));
  show(*prevRank, *prevRankText, badge);
  show(*nextRank, *nextRankText, LeagueBadge(int(badge) + 1));

  auto& players = league.Data.data.data;
  // Sorts the shared record in place, since the places in `rows` refer to this order. Equal ranks
  // stay as the server sent them.
  std::ranges::stable_sort(players, {}, &PlayerData::rank);
  rows.clear();
  for (int i = 0; i < int(players.size()); ++i) {
    int rank = players[size_t(i)].rank;
    // With ranks 1 to 100 the upper border follows rank 20 and the lower one precedes rank 81.
    // Nobody falls from ELITE or rises from LEGEND, so these badges lack that border.
    if (rank == kSafe + 1 && badge != LeagueBadge::ELITE) rows.push_back(kDown);
    rows.push_back(i);
    if (rank == kPromoted && badge != LeagueBadge::LEGEND) rows.push_back(kUp);
  }
  leaderboardContent->Show(int(rows.size()), [this](SceneObject& row, int item) {
    // Looked up anew, as the list may be a shorter one by now than when `rows` was built. The
    // check of `place` below covers that.
    auto& players = OfPlayer<PlayersLeague>().Data.data.data;
    int place = rows[size_t(item)];
    if (place < 0)
      row.Get<LeagueRankingElement>()->ShowBorder(place == kUp);
    else if (place < int(players.size()))
      row.Get<LeagueRankingElement>()->Show(players[size_t(place)]);
  });
  auto self = std::ranges::find(players, OwnId(), &PlayerData::pid);
  ownBtn->Object().SetShown(self != players.end());
  if (self != players.end()) own->Show(*self);
}

void LeagueLeaderboardScreen::OnFrame() {
  int64_t left = OfPlayer<PlayersLeague>().Left();
  if (left > 0)
    leagueTimerText->SetTerm("league.ends", {TimerUtility::GetFormattedTime(left)});
  else
    leagueTimerText->SetTerm("league.ended");
}

// The own place comes to the middle of the list.
void LeagueLeaderboardScreen::ShowOwn() {
  auto& players = OfPlayer<PlayersLeague>().Data.data.data;
  // The test for borders comes first, because their negative values can't serve as an index.
  auto row = std::ranges::find_if(
      rows, [&](int place) { return place >= 0 && players[size_t(place)].pid == OwnId(); });
  if (row == rows.end()) return;
  auto list = leaderboardContent;
  float step = list->height + list->gap, seen = list->Object().Size().y;
  // What can be scrolled is the whole length less the part in sight. With a step of 110, a gap of
  // 10, 20 rows and 1190 in sight it is 2190 - 1190 = 1000. Row 10 has its middle at 1155, less
  // half the view gives 560, so the position is 0.56. The clamp holds rows near either end, and a
  // list that fits leaves no room and isn't moved.
  float room = step * float(rows.size()) - list->gap - seen;
  if (room > 0)
    list->Get<Scroll>()->SetPosition(
        std::clamp((step * (float(row - rows.begin()) + 0.5f) - seen / 2) / room, 0.f, 1.f));
}
