/*
 * Lets the player choose rules, place and colour for an online match and turns the choice into a
 * match order. Choosing the rules loads their places and settles on an index; this and each step
 * to another place end in UpdateCurrentLobby, which redraws the card, its neighbours, the buttons,
 * the dots and the bet. The list, the number of locked places and the index belong together, so
 * the first two have to be set before the index is worked out. Play takes the place at the index
 * and checks it, the connection and the coins before it counts anything.
 */
#include "lobby/OnlineMultiPlayerUiScript.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AbbrevationUtility.h"
#include "app/Amount.h"
#include "app/FtueFSM.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/TellIfOffline.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "lobby/GameModeInfoScreenScript.h"
#include "lobby/LobbieConfigManager.h"
#include "match/rules/Earnings.h"
#include "match/setup/Bet.h"
#include "match/setup/MatchOrder.h"
#include "menu/MenuTap.h"
#include "menu/Promotion.h"
#include "net/PlayerProfile.h"
#include "store/StoreOffer.h"

COMPONENT(LobbyPlace);
COMPONENT(OnlineMultiPlayerUiScript);

namespace {

constexpr const char* kPlusClicked = "LobbyPlusClicked";
constexpr const char* kMatchesToday = "PerDayMatchesCount";
constexpr float kSlide = 160;

Preferences& Store() {
  return Of<Device>().Protected();
}

int TableSize() {
  // Only a stored 4 gives a table of four; another number, say 3, falls back to two.
  return Store().GetInt(NameOf(EKey::ONLINE_DEFAULT_NO_PLAYER)) == 4 ? 4 : 2;
}

int First(const std::vector<int>& list) {
  // A place without prices shows 0, since front may not be called on an empty list.
  return list.empty() ? 0 : list.front();
}

}  // namespace

void LobbyPlace::Show(const LobbiesModelData& lobby, int players) {
  auto& prices = PricesFor(lobby.rewards, players);
  ShowPlace(lobby, *picture, *placeName);
  txtWinningAmount->Set(AbbrevationUtility::AbbreviateNumber(First(prices.bricks)));
  ShowAmount(*energyIcon, *txtWinningEnergy, First(prices.energies));
  shieldIcon->SetShown(BringsShield(players) && KnowsPolice(FtueFSM::CurrentState()));
  closed->SetShown(lobby.IsLocked);
  lockCoins->Set(AbbrevationUtility::AbbreviateNumber(lobby.LockCoins));
}

void OnlineMultiPlayerUiScript::OnInstance() {
  // The handler hears of both directions; acting on "off" as well would choose the rules that are
  // just being left.
  ClassicBtn->onChange += {this, [this](bool on) {
                             if (on) SetGametype(EModeType::CLASSIC);
                           }};
  QuickBtn->onChange += {this, [this](bool on) {
                           if (on) SetGametype(EModeType::QUICK);
                         }};
  for (int color = 0; color < int(tglColor.size()); ++color)
    tglColor[size_t(color)]->onChange += {this, [this, color](bool on) {
                                            if (on) SetColor(color);
                                          }};
  btnPlay->onClick += Handler(this, &OnlineMultiPlayerUiScript::OnclickPlay);
  // The new index is not checked here: OnclickLobbyChange lifts one that is too low and ignores
  // one past the end.
  btnMinus->onClick += {this, [this] { OnclickLobbyChange(currentLobbyId - 1); }};
  btnPlus->onClick += {this, [this] {
                         // Stored before the step, because the refresh that follows reads it to
                         // decide whether the hint still shows.
                         Store().Set(kPlusClicked, 1);
                         OnclickLobbyChange(currentLobbyId + 1);
                       }};
  btnGameRuleInfo->onClick += {this, [this] { GameModeInfoScreenScript::Open(mode); }};
}

void OnlineMultiPlayerUiScript::OnEnable() {
  Title->SetTerm("991", {TableSize()});
  // The stored colour is limited to the toggles there are: with four of them, a stored 7 picks
  // index 3. At least one toggle must exist, or the upper bound would lie below the lower one,
  // which clamp forbids.
  int color = std::clamp(Store().GetInt(NameOf(EKey::USER_COLOR)), 0, int(tglColor.size()) - 1);
  for (int i = 0; i < int(tglColor.size()); ++i) tglColor[size_t(i)]->SetOnSilently(i == color);
  auto first = LobbieConfigManager::FirstMode();
  // Both toggles are set silently, so that showing the choice does not load the places;
  // SetGametype does that once, below.
  ClassicBtn->SetOnSilently(first == EModeType::CLASSIC);
  QuickBtn->SetOnSilently(first == EModeType::QUICK);
  SetGametype(first);
}

void OnlineMultiPlayerUiScript::OnDisable() {
  // Forgetting the places makes the next opening start from the present coins again. With the list
  // empty, CurrentLobby gives null until SetGametype fills it.
  chosen.clear();
  currentModeLobbies.clear();
}

// The coins may change while the screen is open.
void OnlineMultiPlayerUiScript::OnFrame() {
  int64_t coins = ThePlayer().coins;
  // exchange stores the new amount and returns the old one, so a change leads to one refresh. The
  // initial -1 differs from a balance of 0, so even an empty purse is noticed on the first frame.
  if (std::exchange(shownCoins, coins) != coins) UpdateCurrentLobby();
}

// Null if the index lies outside the list, as with an empty one. The pointer leads into
// currentModeLobbies and is valid only until that list is replaced or cleared.
const LobbiesModelData* OnlineMultiPlayerUiScript::CurrentLobby() const {
  bool isThere = currentLobbyId >= 0 && currentLobbyId < int(currentModeLobbies.size());
  return isThere ? &currentModeLobbies[size_t(currentLobbyId)] : nullptr;
}

void OnlineMultiPlayerUiScript::SetGametype(EModeType to) {
  mode = to;
  // Before this stage of the tutorial the choice holds for the open screen but is not stored.
  if (FtueFSM::CurrentState() >= eFTUEState::SecondLudoFtue)
    Store().Set(NameOf(EKey::ONLINE_DEFAULT_MODE), int(mode));
  currentModeLobbies = LobbieConfigManager::Places(mode);
  // The count doubles as the lowest index that may be chosen, which relies on the locked places
  // standing first: with two locked, index 2 is the first open one.
  lockedLobbiesCount = int(std::ranges::count(currentModeLobbies, true, &LobbiesModelData::IsLocked));
  // The first look at these rules picks a place by the coins; a later one returns to the place
  // left before, lifted above the locked ones, so 1 becomes 2 when two are locked. If a remembered
  // index meets a list that is locked throughout, it lands past the end and no place is current.
  auto before = chosen.find(mode);
  currentLobbyId = before == chosen.end() ? FavorableLobby(currentModeLobbies, ThePlayer().coins)
                                          : std::max(before->second, lockedLobbiesCount);
  UpdateCurrentLobby();
}

void OnlineMultiPlayerUiScript::OnclickLobbyChange(int index) {
  // With two places locked and index 2 current, a step down asks for 1, is lifted to 2 and ends
  // below as no change.
  index = std::max(index, lockedLobbiesCount);
  if (index >= int(currentModeLobbies.size()) || index == currentLobbyId) return;
  // From where it looked in: in some languages the next one lies at the left.
  auto& neighbour = index > currentLobbyId ? placeAfter : placeBefore;
  float from = neighbour->Object().Position().x > 0 ? kSlide : -kSlide;
  currentLobbyId = index;
  UpdateCurrentLobby();
  SceneObject& card = place->Object();
  // The slide still running is finished before the position is read; otherwise a quick second tap
  // would take a point on the way for the card's resting place.
  Of<Tweens>().Kill(card, true);
  // From makes the shifted point the start, so the card, already showing the new place, ends where
  // it stands now.
  MoveTo(card, card.Position() + Vec2{from, 0}, 0.25).From().With(Ease::OutBack);
}

void OnlineMultiPlayerUiScript::UpdateCurrentLobby() {
  auto lobby = CurrentLobby();
  place->Object().SetShown(lobby != nullptr);
  btnPlay->SetUsable(lobby && !lobby->IsLocked);
  btnMinus->SetUsable(currentLobbyId > lockedLobbiesCount);
  bool hasHigher = currentLobbyId + 1 < int(currentModeLobbies.size());
  btnPlus->SetUsable(hasHigher);
  infoToolTip->SetShown(hasHigher && Store().GetInt(kPlusClicked) == 0);
  // A neighbour only has to be in the list, so a locked place may look in at the side although it
  // can't be chosen.
  ShowNeighbour(placeBefore, currentLobbyId - 1);
  ShowNeighbour(placeAfter, currentLobbyId + 1);
  for (int i = 0; i < int(dots.size()); ++i) {
    dots[size_t(i)]->SetShown(i < int(currentModeLobbies.size()));
    dots[size_t(i)]->FindBelow("here")->SetShown(i == currentLobbyId);
  }
  // Without a place nothing is remembered, so an index outside the list never gets into chosen or
  // the preferences.
  if (!lobby) return;
  chosen[mode] = currentLobbyId;
  place->Show(*lobby, TableSize());
  Store().Set(NameOf(EKey::ONLINE_DEFAULT_LOBBY), currentLobbyId);
  ShowBet(*lobby, *txtEntryAmount);
}

void OnlineMultiPlayerUiScript::ShowNeighbour(Ref<LobbyPlace>& neighbour, int index) {
  bool isThere = index >= 0 && index < int(currentModeLobbies.size());
  neighbour->Object().SetShown(isThere);
  if (isThere) neighbour->Show(currentModeLobbies[size_t(index)], TableSize());
}

void OnlineMultiPlayerUiScript::SetColor(int color) {
  Store().Set(NameOf(EKey::USER_COLOR), color);
}

void OnlineMultiPlayerUiScript::OnclickPlay() {
  bool isTutorial = FtueFSM::IsCurrentState(eFTUEState::SecondLudoFtue);
  if (isTutorial && WaitIfOffline()) return;
  auto lobby = CurrentLobby();
  // The null test has to come first, as CanBet needs the place's bet. Nothing is counted, logged
  // or begun until all three hold.
  if (!lobby || !MayOpen(Needs::Connection) || !CanBet(lobby->betCoins)) return;
  Store().Set(kMatchesToday, Store().GetInt(kMatchesToday) + 1);
  Of<StoreOffer>().SetOnlineGames(Of<StoreOffer>().numberofgames + 1);
  if (isTutorial)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, FTUE_PARAMETERS::ftue_first_game_start);
  OfPlayer<Promotion>().SendOnTapFollowUpEvent("shield_alert_playludo_gamestart");
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_type, TableSize() == 2 ? "2p_online" : "4p_online");
  MatchOrder{.type = EGameType::ONLINE,
             .mode = mode,
             .players = TableSize(),
             .lobby = *lobby,
             .ownTokens = CheatObj_TokenPlacement->Positions()}
      .Begin();
}
