/*
 * Works out which bet lobbies are open to the player and which one to suggest. CurrentLobbies cuts
 * them from the configuration by the level of the bank, Places takes the public ones for some
 * rules and marks the closed ones, and FirstPlace lets FavorableLobby choose among these. They all
 * work on copies, so the configuration stays as it was loaded.
 */
#include "lobby/LobbieConfigManager.h"

#include <algorithm>

#include "app/FtueFSM.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/Price.h"
#include "city/PlayersCity.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "lobby/StoredChoice.h"
#include "net/PlayerProfile.h"

namespace {

// A bet should leave enough for some more matches.
constexpr int kMatchesInPurse = 4;

using Lobbies = std::optional<std::vector<LobbiesModelData>>;

// Copies, so that a screen may mark one as locked.
void Offer(const Lobbies& all, int from, int to, Lobbies& offered) {
  int count = all ? int(all->size()) : 0;
  // Bounds past the end are cut: of 10 lobbies, 8 to 11 gives the last two, and 12 to 15 gives
  // none.
  from = std::clamp(from, 0, count);
  to = std::clamp(to, from, count);
  // Filled even when there is no source, so the result is then an empty list rather than no value.
  offered.emplace();
  if (all) offered->assign(all->begin() + from, all->begin() + to);
}

void Offer(const CLobbiesMode& all, int from, int to, CLobbiesMode& offered) {
  Offer(all.CLASSIC, from, to, offered.CLASSIC);
  Offer(all.QUICK, from, to, offered.QUICK);
  offered.MaxLobbyCap = all.MaxLobbyCap;
  offered.MaxLobbySeen = all.MaxLobbySeen;
}

}  // namespace

ClassicLobbies LobbieConfigManager::CurrentLobbies() {
  auto& all = TheConfig().classicLobbies;
  if (!all || all->BANKLEVELS.levels.empty()) return {};
  auto& bank = OfPlayer<PlayersCity>().bankData;
  auto isPassed = [reached = bank ? bank->level : 1](int level) { return reached >= level; };
  // The sets passed, less one, as an index from 0. With levels 1, 5 and 10, a bank of level 6 has
  // passed two, so set is 1.
  int set = std::max(0, int(std::ranges::count_if(all->BANKLEVELS.levels, isPassed)) - 1);
  // The public ones move up with the bank, the private ones become more.
  ClassicLobbies open;
  Offer(all->PUBLIC, set, set + all->PUBLIC.MaxLobbySeen, open.PUBLIC);
  auto& rooms = all->PRIVATE;
  int seen = set + rooms.MaxLobbySeen;
  // Always from the first room. With set 2 and 3 seen there would be 5, but a cap of 4 leaves 4.
  // The cap doesn't count for the first set.
  Offer(rooms, 0, set > 0 ? std::min(seen, rooms.MaxLobbyCap) : seen, open.PRIVATE);
  return open;
}

// Newcomers begin with the shorter match and learn the classic rules in the tutorial's second one.
EModeType LobbieConfigManager::FirstMode() {
  auto step = FtueFSM::CurrentState();
  if (step > eFTUEState::SecondLudoFtue) return StoredMode(EKey::ONLINE_DEFAULT_MODE);
  return step < eFTUEState::SecondLudoFtue ? EModeType::QUICK : EModeType::CLASSIC;
}

std::vector<LobbiesModelData> LobbieConfigManager::Places(EModeType mode) {
  auto open = CurrentLobbies().PUBLIC;
  auto places =
      (mode == EModeType::QUICK ? open.QUICK : open.CLASSIC).value_or(std::vector<LobbiesModelData>());
  // A LockCoins of 0 means no limit. With a limit of 5000, a player with 5000 coins may still
  // enter, one with 5001 may not.
  for (auto& lobby : places)
    lobby.IsLocked =
        mode == EModeType::CLASSIC && lobby.LockCoins != 0 && lobby.LockCoins < ThePlayer().coins;
  return places;
}

std::optional<LobbiesModelData> LobbieConfigManager::FirstPlace() {
  auto places = Places(FirstMode());
  auto first = size_t(FavorableLobby(places, ThePlayer().coins));
  // If all are locked, or there are none, the index equals the size and there is no first place.
  return first < places.size() ? std::optional(places[first]) : std::nullopt;
}

int FavorableLobby(const std::vector<LobbiesModelData>& lobbies, int64_t coins) {
  // The number of locked places serves as the index of the first open one, which needs the locked
  // ones to stand at the front.
  int best = int(std::ranges::count(lobbies, true, &LobbiesModelData::IsLocked));
  // The last one that fits wins, so the bets must rise along the list. With 1000 coins the limit
  // is 250, and of bets 100, 200 and 500 the second is taken.
  for (int i = best; i < int(lobbies.size()); ++i)
    if (lobbies[size_t(i)].betCoins <= coins / kMatchesInPurse) best = i;
  return best;
}

void ShowPlace(const LobbiesModelData& lobby, Image& picture, Text& name) {
  std::string id;  // "Old Town" is old-town in the texts and the art
  // The cast is needed because tolower is undefined for negative values, which a plain char may
  // hold.
  for (char c : lobby.name) id += c == ' ' ? '-' : char(std::tolower(static_cast<unsigned char>(c)));
  picture.SetArt("lobbies/" + id);
  name.SetTerm("lobby." + id);
}

void ShowBet(const LobbiesModelData& lobby, Text& amount) {
  amount.Set(NumberText(lobby.betCoins));
  amount.SetTint(PriceTint({.coins = lobby.betCoins}, true));
}
