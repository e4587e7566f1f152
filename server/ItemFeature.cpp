/*
 * Translates item requests into calls to Items, which holds the rules and stores the results. Kind
 * and id come from the path, and the answer pairs the changed item with the player's new balances.
 */
#include "server/GameServer.h"
#include "server/Items.h"

// The catalogue of items, and what a player has, buys, makes stronger and wears.

namespace {

struct Named {
  EquipmentItemType kind;
  int id;
};
Named NamedBy(const Call& call) {
  // The kind is checked because it is cast to the enum and serves as an index in Wear. An unknown
  // id is left to Items, which refuses it.
  int kind = std::atoi(call.places.at(0).c_str());
  if (kind < 0 || kind > int(EquipmentItemType::EMOJI)) throw Refusal("there is no such item");
  return {EquipmentItemType(kind), std::atoi(call.places.at(1).c_str())};
}

Json Catalogue(Call& call) {
  return call.server.configuration.ItemsAsTold();
}

Json Inventory(Call& call) {
  return ToTree(Items(call.server, call.player).Changed());
}

// The item is an argument, so the purchase is over before the balances are read here.
Json Changed(const Call& call, EquipmentItemType kind, const EquipmentItemData& item) {
  auto& now = call.player.profile;
  return ToTree(ChangedItem{kind,
                            {item.level, item.count, item.id, int(item.state), item.amount},
                            {now.coins, now.bricks, now.gems}});
}

Json Buy(Call& call) {
  auto [kind, id] = NamedBy(call);
  return Changed(call, kind, Items(call.server, call.player).Buy(kind, id));
}

Json WatchVideo(Call& call) {
  auto [kind, id] = NamedBy(call);
  // The count that the game last saw lets Items recognise a repeated report.
  int seen = call.Body<SeenItem>().count;
  return Changed(call, kind, Items(call.server, call.player).WatchVideo(kind, id, seen));
}

Json Upgrade(Call& call) {
  auto [kind, id] = NamedBy(call);
  int seen = call.Body<SeenItem>().level;
  return Changed(call, kind, Items(call.server, call.player).Upgrade(kind, id, seen));
}

Json Wear(Call& call) {
  auto [kind, id] = NamedBy(call);
  Items(call.server, call.player).Wear(kind, id);
  EquippedResponse worn;
  // The order must follow the values of EquipmentItemType. EMOJI has no field here; Items::Wear
  // has refused it by now.
  int* kinds[] = {&worn.diceId, &worn.frameId, &worn.tokensId, &worn.themeId, &worn.avatarId};
  *kinds[int(kind)] = id;
  return ToTree(worn);
}

}  // namespace

Feature ItemFeature(GameServer&) {
  return {{{"GET", NetworkConstant::GetInventory, Catalogue},
           {"GET", NetworkConstant::GetUserInventory, Inventory},
           {"POST", NetworkConstant::PurchaseItem, Buy},
           {"POST", NetworkConstant::WatchAdItem, WatchVideo},
           {"POST", NetworkConstant::UpgradeDice, Upgrade},
           {"POST", NetworkConstant::EquipItem, Wear}},
          {},
          {}};
}
