/*
 * Draws a player record into one panel, the device's own player as well as others. ShowOnlyWho
 * fills in picture, frame, name and level and hides the rest; Show starts with it, then uncovers
 * the rest and passes the record on for deeds, badge and gear. The record isn't kept, so new data
 * needs another Show. The tooltips run apart from this: one at most is open, until a tap, a timer
 * or the panel's closing hides it.
 */
#include "social/profile/ProfilePanel.h"

#include <algorithm>
#include <cmath>

#include "app/AbbrevationUtility.h"
#include "app/ConfiguredWords.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemEffect.h"
#include "match/rules/Experience.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueManager.h"
#include "social/Countries.h"

COMPONENT(ProfilePanel);

namespace {

constexpr double kTooltipStays = 7;
constexpr Color kFilled = Color::Hex(0xFFD43B), kEmpty = Color::Hex(0x5B3FC4);

// Lights the first value shades and darkens the others: 5 lights five, zero or less none, too much
// all.
void Fill(std::vector<Ref<Shade>>& bar, int value) {
  for (int i = 0; i < int(bar.size()); ++i) bar[size_t(i)]->SetTint(i < value ? kFilled : kEmpty);
}

// What an item is called, and how rare it is.
void ShowItem(EquipmentItemType kind, int id, CardPreview& preview, Image& face, Text& name, Text& rarity) {
  constexpr const char* kFaces[] = {"ui/face-standard", "ui/face-rare", "ui/face-epic"};
  constexpr const char* kRarities[] = {"93", "94", "95"};
  auto item = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id);
  // An item that isn't found counts as card 0 and takes the classic name below. The card indexes
  // both arrays, so it has to stay within 0 to 2.
  int card = item ? int(item->card) : 0;
  preview.Show(kind, id);
  face.SetArt(kFaces[card]);
  name.Set(ConfiguredWords(item && !item->title.empty() ? item->title : "items.classic"));
  rarity.SetTerm(kRarities[card]);
}

// Nothing chosen is the plain thing.
int IdOf(const std::string& id) {
  // Text that is no number gives 0 in atoi, and max lifts a negative id to 0 too: 12 stays 12, -1
  // becomes 0.
  return std::max(0, std::atoi(id.c_str()));
}

}  // namespace

GetUserProfile::Data ProfilePanel::OwnProfile() {
  auto& profile = ThePlayer();
  GetUserProfile::Data own;
  // The record goes over by way of its JSON form; name and picture are set afterwards from the
  // profile itself.
  ReadJson(ToTree(static_cast<const PlayerProfileData&>(profile)), own);
  own.name = profile.Name;
  own.pImg = profile.ProfileImageData();
  return own;
}

int ProfilePanel::WinPercentage(int won, int matches) {
  // With 1 won of 8, 12.5 becomes 12; with 3 of 8, 37.5 becomes 38. Counting at least one match
  // keeps 0 of 0 at 0 instead of dividing by zero.
  return int(std::nearbyint(won * 100.0 / std::max(1, matches)));
}

void ProfilePanel::OnCreate() {
  for (size_t i = 0; i < tooltipButtons.size(); ++i)
    tooltipButtons[i]->onClick += HandlerOf<>(this, [this, i] { OpenTooltip(i); });
}

void ProfilePanel::ShowOnlyWho(const GetUserProfile::Data& player) {
  GetProfileImageByPImg(player.pImg, *profileImage);
  ShowFrame(*frame, IdOf(player.equippedItem.frameId));
  playerName->Set(PlayerNameUtils::FacebookName(player.name));
  level_2->Set(std::to_string(player.level));
  ShowRest(false);
}

void ProfilePanel::ShowRest(bool isKnown) {
  for (SceneObject* part : {&countryFlag->Object(), &playerId->Object(), xpBar.get(), details.get()})
    part->SetShown(isKnown);
}

void ProfilePanel::Show(const GetUserProfile::Data& player) {
  ShowOnlyWho(player);
  ShowWaiting(false);
  // Has to come before the id's own check, which may hide the id again.
  ShowRest(true);
  // The server's own players have no number that anybody could look for.
  playerId->Object().SetShown(!player.playerId.empty() && player.playerId != GetUserProfile::Data().playerId);
  playerId->SetTerm("settings.player-id", {player.playerId});
  countryFlag->Set(Countries::FlagOf(player.country));
  // A newcomer's isn't counted yet.
  int needed = player.xpData.cumulative_xp > 0 ? player.xpData.cumulative_xp : ExperienceOf(player.level);
  // Experience beyond what is needed fills the bar and no more: 50 of 200 gives 0.25, 250 of 200
  // gives 1.
  imgXpFillBar->SetFill(std::clamp(float(player.xp) / float(std::max(1, needed)), 0.f, 1.f));
  xpValues->Set(NumberText(player.xp) + " / " + NumberText(needed));
  ShowDeeds(player);
  ShowBadge(player.badges);
  ShowGear(player.equippedItem);
}

void ProfilePanel::ShowDeeds(const GetUserProfile::Data& player) {
  int won = player.won2p + player.won4p;
  int share = WinPercentage(won, player.totalMatches);
  winRing->SetFill(float(share) / 100);
  winPercentage->Set(std::to_string(share) + "%");
  totalMatchWon->Set(::Fill("{0} / {1}", won, player.totalMatches));
  for (auto& [text, number] : {std::pair(cityStars, player.stars),
                               {won2p, player.won2p},
                               {won4p, player.won4p},
                               {winStreak, player.winStreak},
                               {bestWinStreak, player.bestWinStreak},
                               {tokenCaptured, player.kills},
                               {totalWinBricks, player.totalWonBricks}})
    text->Set(AbbrevationUtility::AbbreviateNumber(std::max(0, number)));
}

void ProfilePanel::ShowBadge(int badge) {
  // A number outside the leagues has an empty name, which stands for no league here.
  std::string name = NameOf(LeagueBadge(badge));
  bool isIn = !name.empty();
  BadgeIcon->SetArt(isIn ? ArtOfBadge(name) : "icons/trophy");
  badgeName->SetTerm(isIn ? TermOfBadge(name) : "profile.no-league");
  more->SetShown(btnBadge->IsUsable());
}

void ProfilePanel::ShowGear(const EquippedItems& worn) {
  ShowItem(EquipmentItemType::DICE, IdOf(worn.diceId), *DiceImage, *DiceBgFrame, *DiceSubText, *DiceMainText);
  ShowItem(EquipmentItemType::TOKEN, IdOf(worn.tokensId), *tokens, *TokensBgFrame, *TokenSubText,
           *TokenMainText);
  auto& powers = worn.diceItemConfig;
  // Levels are stored from zero but shown from one, so a stored 2 reads 3.
  diceLevelText->Set(std::to_string(IdOf(powers.diceLevel) + 1));
  Fill(coinScale, powers.coinsBar);
  Fill(XpScale, powers.xpBar);
  Fill(RaidScale, powers.raidBar);
}

// The button of the one that is open closes it.
void ProfilePanel::OpenTooltip(size_t which) {
  // Asked before HideTooltips, which would make the answer false each time and open again what the
  // tap should close.
  bool wasOpen = panelTooltips[which]->IsShown();
  HideTooltips();
  if (wasOpen) return;
  panelTooltips[which]->Show();
  PunchScale(*panelTooltips[which], 0.08f, 0.25);
  CallLater(kTooltipStays, &ProfilePanel::HideTooltips);
}

void ProfilePanel::HideTooltips() {
  // Drops the timer of the tooltip before, which would otherwise close a newly opened one too
  // early.
  CancelCalls(&ProfilePanel::HideTooltips);
  for (auto& tip : panelTooltips) tip->Hide();
}
