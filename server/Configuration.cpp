/*
 * Reads the configuration files once at the start and answers from memory, except for the notices,
 * whose switches are rows in the database. These are looked up at each question, so a switch shows
 * in the next Document without a restart. Document works on the tree as it was read, while prices
 * and rewards come from the typed records. Bet and Worth turn rewards that are counted in bets
 * into balances.
 */
#include "server/Configuration.h"

#include <algorithm>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"

namespace {

// A version that no installed game has yet.
std::string NextVersion(const std::string& version) {
  return std::to_string(std::atoi(version.c_str()) + 1) + ".0.0.0";
}

}  // namespace

const std::vector<Configuration::Notice>& Configuration::Notices() {
  static const std::vector<Notice> notices = {
      {"forced-update", POPUPORDER::ForceUpdate, "players must update; the only way on is the app store"},
      {"soft-update", POPUPORDER::SoftUpdate, "a new version that players can put off"},
      {"whats-new", POPUPORDER::WhatsNew, "shown at the next start after tapping \"update\" in one of those"},
      {"maintenance", POPUPORDER::UnderMaintenance, "the servers are down for maintenance"},
  };
  return notices;
}

Configuration::Configuration(Database& database, const std::string& folder) : database(database) {
  auto read = [&](const char* name) {
    auto text = Files::Read(folder + "/" + name);
    auto json = text ? Json::Parse(*text) : std::nullopt;
    // A file that is missing or can't be parsed doesn't stop the server: it is logged, and an
    // empty object is used instead.
    if (!json) Log::Error("the server has no configuration: {}/{} can't be read", folder, name);
    return json.value_or(Json::MakeObject());
  };
  builtIn = read("gameconfig.json");
  ReadJson(builtIn, values);
  ReadJson(read("economy.json"), economy);
  ReadJson(read("citymap.json"), map);
  // Map() dereferences this without a check, so it must hold something even when the file gave
  // nothing.
  if (!map.data) map.data.emplace();
  itemsAsTold = read("items.json");
  ReadJson(itemsAsTold, items);
  items.TakeGroups();
}

int64_t Configuration::Bet(int bankLevel, int dearer) const {
  if (!values.classicLobbies || !values.classicLobbies->PUBLIC.CLASSIC) return 0;
  auto& lobbies = *values.classicLobbies->PUBLIC.CLASSIC;
  auto& levels = values.classicLobbies->BANKLEVELS.levels;
  // The levels must be in ascending order. With levels 1, 5 and 10, bank level 6 has passed two,
  // which gives lobby index 1, or 2 with one step dearer. A bank below the first level gets the
  // first lobby, and steps past the last lobby stay at the last.
  auto step = std::ranges::upper_bound(levels, bankLevel) - levels.begin();
  if (lobbies.empty()) return 0;
  return lobbies[std::min(size_t(std::max<int64_t>(step, 1) - 1 + dearer), lobbies.size() - 1)].betCoins;
}

Balances Configuration::Worth(const Economy::Reward& reward, int64_t bet, int brickFactor) {
  // Fractions of a coin are cut off: 1.5 bets of 25 give 37.
  return {.coins = int64_t(reward.bets * double(bet)),
          .gems = reward.gems,
          .bricks = reward.bricks * brickFactor,
          .energies = reward.energies};
}

bool Configuration::IsOn(POPUPORDER notice) const {
  return !database.Ask("SELECT 1 FROM settings WHERE name = ?", {"notice " + std::to_string(int(notice))})
              .empty();
}

void Configuration::Switch(POPUPORDER notice, bool on) {
  std::string name = "notice " + std::to_string(int(notice));
  // A notice is on when its row exists; the value isn't read. Deleting first keeps it to one row
  // when it is switched on twice.
  database.Change("DELETE FROM settings WHERE name = ?", {name});
  if (on) database.Change("INSERT INTO settings VALUES(?, 'on')", {name});
}

std::optional<PopupData> Configuration::Shown(POPUPORDER notice) const {
  const PopupData* data = values.newPopupOrder.GetPopupByEnum(notice);
  if (!data) return std::nullopt;
  // The change is made to a copy. Otherwise each call would raise the version once more.
  PopupData shown = *data;
  if (!IsOn(notice)) return shown;
  shown.active = 1;
  // What's new is told of the version that is installed.
  if (shown.updateInfo && notice != POPUPORDER::WhatsNew)
    shown.updateInfo->version = NextVersion(shown.updateInfo->version);
  return shown;
}

std::string Configuration::Document() const {
  Json document = builtIn, popups = Json::MakeArray();
  for (auto& popup : builtIn["newPopupOrder"]["popupOrder"].Items()) {
    auto notice = POPUPORDER(popup["priority"].Int());
    // Notices that are off pass through exactly as the file has them. Shown is dereferenced
    // unchecked, so a switched-on notice of this list must also be found in the typed values.
    popups.Add(IsOn(notice) ? ToTree(*Shown(notice)) : popup);
  }
  document.Set("newPopupOrder", Json::MakeObject({{"popupOrder", popups}}));
  // This has to be the last change, since the version is a hash of all that was set before it.
  document.Set("conf_ver", ToHex(Sha256(document.Dump())).substr(0, 12));
  return document.Dump();
}
