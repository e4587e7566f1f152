#include <algorithm>

#include "base/Cipher.h"
#include "base/Milliseconds.h"
#include "chests/ChestRecords.h"
#include "server/ChestOpening.h"
#include "server/Chests.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

// The slots for chests: what is won lies in them until it is opened. And the chests of the store.

namespace {

using GACHA::ChestState;
using Milliseconds::kSecond, Milliseconds::kMinute, Milliseconds::kHour, Milliseconds::kDay;

constexpr size_t kRemembered = 8;  // opened chests
constexpr size_t kIdLength = 24;

struct OpenedChest {
  OpenChestResponse won;
  int64_t bet = 0;
  bool hasMystery = false;
  std::optional<OpenChestResponse> mystery;  // once a video has revealed it
  std::optional<GACHA::Slot> slot;           // that it lay in, until one more was bought
  std::string sold;                          // the store's name for it, likewise
  RECORD(won, bet, hasMystery, mystery, slot, sold)
};

struct KeptChests {
  std::vector<GACHA::Slot> slots;
  std::vector<OpenedChest> opened;  // the latest first
  int64_t rentedUntil = 0;
  bool hadFirst = false;
  RECORD(slots, opened, rentedUntil, hadFirst)
  static constexpr const char* kept = "chests";
};

class Chests {
 public:
  Chests(GameServer& server, PlayerAccount& player)
      : server(server),
        player(player),
        kept(server.players.Load<KeptChests>(player.id, KeptChests::kept)) {}
  explicit Chests(Call& call) : Chests(call.server, call.player) {}

  const Economy::Chests& Prices() const { return server.configuration.Prices().chests; }
  void Save() { server.players.Store(player.id, KeptChests::kept, kept); }

  GACHA::Slot* Find(const std::string& id) {
    auto found = std::ranges::find(kept.slots, id, &GACHA::Slot::_id);
    return found == kept.slots.end() ? nullptr : &*found;
  }
  GACHA::Slot& At(const std::string& id) {
    GACHA::Slot* slot = Find(id);
    if (!slot) throw Refusal("there is no such chest");
    return *slot;
  }
  OpenedChest* FindOpened(const std::string& id) {
    auto found = std::ranges::find_if(kept.opened, [&](auto& one) { return one.won.CID == id; });
    return found == kept.opened.end() ? nullptr : &*found;
  }

  bool IsRented() const { return kept.rentedUntil > server.Now(); }
  int Places() const { return Prices().slots + IsRented(); }

  GACHA::FetchSlotResponse Shown() const {
    return {{kept.slots, Places(), Prices().atOnce, IsRented() ? kept.rentedUntil : 0}, server.Now()};
  }
  GACHA::ChangedSlot Shown(GACHA::Slot& slot) {
    slot.CTM = server.Now();
    return {slot};
  }

  bool Hatches(const GACHA::Slot& slot) const {
    return slot.ST == int(ChestState::HATCHING) && slot.UAT > server.Now();
  }
  void Start(GACHA::Slot& slot) {
    if (slot.ST != int(ChestState::LOCKED)) return;
    auto hatches = [this](auto& other) { return Hatches(other); };
    if (std::ranges::count_if(kept.slots, hatches) >= Prices().atOnce) throw Refusal("others come first");
    slot.ST = int(ChestState::HATCHING);
    slot.UAT = server.Now() + slot.SPS.UA;
  }

  OpenChestResponse Remember(OpenedChest chest) {
    kept.opened.insert(kept.opened.begin(), std::move(chest));
    if (kept.opened.size() > kRemembered) kept.opened.resize(kRemembered);
    return kept.opened.front().won;
  }
  void Pay(int gems, const std::string& reason) {
    if (gems && !server.players.Book(player, {.gems = -gems}, reason)) throw Refusal("not_enough_gems");
  }
  void HideMystery(OpenedChest& chest) {
    chest.hasMystery = true;
    CardData card;
    card.RC = CardRewardCategory::MysteryCard;
    card.IT = CardItemType::Inventory;
    chest.won.CA.push_back(card);
  }

  GameServer& server;
  PlayerAccount& player;
  KeptChests kept;
};

const Economy::Chests::Won& KindFor(const Economy::Chests& prices, int64_t bet) {
  const Economy::Chests::Won* found = &prices.won.at(0);
  for (auto& kind : prices.won)
    if (kind.fromBet <= bet) found = &kind;
  return *found;
}

int64_t BetOf(const GameServer& server, int lobby) {
  auto& values = server.configuration.Values();
  const LobbiesModelData* found =
      values.classicLobbies ? values.classicLobbies->PUBLIC.GetClassicLobbyDataByID(lobby) : nullptr;
  if (!found && values.quickLobbies.PUBLIC)
    for (auto& quick : *values.quickLobbies.PUBLIC)
      if (quick.lobbyId == lobby) found = &quick;
  return found ? found->betCoins : server.configuration.Bet(1);
}

bool HasMystery(const Economy::Chests& prices, int type) {
  auto kind = std::ranges::find(prices.won, ChestType(type), &Economy::Chests::Won::type);
  return kind != prices.won.end() && kind->hasMystery;
}

void FinishTutorial(Chests& chests) {
  if (chests.player.profile.gachaFTUECompletionState == "true") return;
  chests.player.profile.gachaFTUECompletionState = "true";
  chests.server.players.Save(chests.player);
}

// --- Requests ---

Json Slots(Call& call) {
  return ToTree(Chests(call).Shown());
}

Json StartUnlock(Call& call) {
  Chests chests(call);
  auto& slot = chests.At(call.Body<GACHA::ChestRequest>().chestId);
  chests.Start(slot);
  chests.Save();
  return ToTree(chests.Shown(slot));
}

Json Shorten(Call& call) {
  Chests chests(call);
  auto video = call.Body<GACHA::ChestVideo>();
  auto& slot = chests.At(video.chestId);
  bool wasCounted = !video.watched.empty() && std::atoi(video.watched.c_str()) < slot.WAC;
  if (!wasCounted) {
    if (slot.ST != int(ChestState::HATCHING) || slot.IF) throw Refusal("there is nothing to shorten");
    if (slot.WAC >= slot.SPS.WA.AC) throw Refusal("no video is left for it");
    ++slot.WAC;
    slot.UAT -= slot.SPS.WA.RT;
    CountForGoals(call.server, call.player, GoalType::Video);
    chests.Save();
  }
  return ToTree(chests.Shown(slot));
}

Json Collect(Call& call) {
  Chests chests(call);
  std::string id = call.Body<GACHA::ChestRequest>().chestId;
  if (auto before = chests.FindOpened(id)) return ToTree(before->won);
  GACHA::Slot slot = chests.At(id);
  int price = slot.PriceNow(slot.UAT - call.server.Now());
  chests.Pay(price, "chest at once");
  OpenedChest opened;
  opened.bet = BetOf(call.server, slot.LID);
  opened.won = OpenChest(call.server, call.player, slot.SPS, opened.bet, "chest");
  opened.won.CID = id;
  opened.won.CHT = slot.CHT;
  opened.won.paid = price;
  opened.won.oneMore = slot.SPS.UAN.A;
  if (HasMystery(chests.Prices(), slot.CHT)) chests.HideMystery(opened);
  opened.slot = slot;
  std::erase_if(chests.kept.slots, [&](auto& other) { return other._id == id; });
  Json answer = ToTree(chests.Remember(std::move(opened)));
  chests.Save();
  FinishTutorial(chests);
  return answer;
}

Json Reveal(Call& call) {
  Chests chests(call);
  OpenedChest* opened = chests.FindOpened(call.Body<GACHA::ChestRequest>().chestId);
  if (!opened || !opened->hasMystery) throw Refusal("it had no mystery card");
  if (!opened->mystery) {
    opened->mystery = OpenMysteryCard(call.server, call.player, opened->bet);
    opened->mystery->CID = opened->won.CID;
    CountForGoals(call.server, call.player, GoalType::Video);
    chests.Save();
  }
  return ToTree(*opened->mystery);
}

Json OneMore(Call& call) {
  Chests chests(call);
  auto wish = call.Body<GACHA::OneMoreChest>();
  auto fits = [&](const OpenedChest& one) {
    return one.slot && std::to_string(one.slot->CHT) == wish.chestType &&
           std::to_string(one.slot->LID) == wish.lobbyId && std::to_string(one.slot->RA) == wish.rank;
  };
  auto before = std::ranges::find_if(chests.kept.opened, fits);
  if (before == chests.kept.opened.end()) throw Refusal("no such chest was opened");
  GACHA::Slot like = *std::exchange(before->slot, std::nullopt);
  chests.Pay(like.SPS.UAN.A, "one more chest");
  OpenedChest opened;
  opened.bet = before->bet;
  opened.won = OpenChest(call.server, call.player, like.SPS, opened.bet, "one more chest");
  opened.won.CHT = like.CHT;
  opened.won.paid = like.SPS.UAN.A;
  if (before->hasMystery) chests.HideMystery(opened);
  Json answer = ToTree(chests.Remember(std::move(opened)));
  chests.Save();
  return answer;
}

GACHA::PurchasableChestData Shown(Call& call, const Economy::Chests::Sold& chest) {
  int bank = City(call.server, call.player).BankLevel();
  GACHA::PurchasableChestData shown{chest.id, chest.name, {}};
  static_cast<GACHA::ChestContents&>(shown.P) =
      Promise(chest, call.server.configuration.Bet(bank), call.server.configuration.Prices().BrickFactor(bank));
  shown.P.A = chest.price;
  shown.P.A2 = chest.priceOfMore;
  return shown;
}

Json OnSale(Call& call) {
  GACHA::StoreChestsConfig sale;
  sale.version = 1;
  for (auto& chest : call.server.configuration.Prices().chests.sold) sale.data.push_back(Shown(call, chest));
  return ToTree(sale);
}

Json Buy(Call& call) {
  Chests chests(call);
  auto wish = call.Body<GACHA::BoughtChest>();
  auto kind = std::ranges::find(chests.Prices().sold, wish.chestType, &Economy::Chests::Sold::id);
  if (kind == chests.Prices().sold.end()) throw Refusal("there is no such chest");
  OpenedChest* before = chests.FindOpened(wish.chestId);
  bool isOneMore = before && before->sold == kind->id;
  if (!wish.chestId.empty() && !isOneMore) throw Refusal("no such chest was bought");
  if (before) before->sold.clear();
  int price = isOneMore ? kind->priceOfMore : kind->price;
  chests.Pay(price, "store chest");
  OpenedChest opened;
  opened.bet = call.server.configuration.Bet(City(call.server, call.player).BankLevel());
  opened.won = OpenChest(call.server, call.player, Shown(call, *kind).P, opened.bet, "store chest");
  opened.won.CHT = int(kind->type);
  opened.won.paid = price;
  opened.won.oneMore = isOneMore ? 0 : kind->priceOfMore;
  if (!isOneMore) opened.sold = kind->id;
  if (kind->hasMystery) chests.HideMystery(opened);
  Json answer = ToTree(chests.Remember(std::move(opened)));
  chests.Save();
  return answer;
}

Json RentSlot(Call& call) {
  Chests chests(call);
  auto& packs = call.server.configuration.Values().iap.chestSlotUnlockPacks;
  int id = std::atoi(call.Body<GACHA::SlotRequest>().type.c_str());
  auto pack = std::ranges::find(packs, id, &ChestSlotUnlockPack::id);
  if (pack == packs.end()) throw Refusal("there is no such offer");
  chests.Pay(pack->gems, "chest slot");
  int64_t now = call.server.Now();
  chests.kept.rentedUntil = std::max(now, chests.kept.rentedUntil) + pack->days * kDay;
  chests.Save();
  return ToTree(GACHA::RentedSlot{now, chests.kept.rentedUntil});
}

Json SetTutorial(Call& call) {
  auto state = call.Body<GACHA::GachaFtueState>().gachaFTUECompletionState;
  if (state != "true" && state != "false") throw Refusal("that is no state");
  call.player.profile.gachaFTUECompletionState = state;
  call.server.players.Save(call.player);
  return Json::MakeObject();
}

}  // namespace

int WinChest(GameServer& server, const PlayerAccount& winner, const LobbiesModelData& lobby, int place) {
  PlayerAccount player = winner;
  Chests chests(server, player);
  int free = 0;
  while (std::ranges::count(chests.kept.slots, free, &GACHA::Slot::I)) ++free;
  if (free >= chests.Places()) return -1;
  auto& prices = chests.Prices();
  auto& kind = KindFor(prices, lobby.betCoins);
  GACHA::Slot slot;
  slot._id = RandomId(kIdLength);
  slot.I = free;
  slot.CHT = int(kind.type);
  slot.LID = lobby.lobbyId;
  slot.RA = place;
  slot.WAC = 0;
  slot.ST = int(ChestState::LOCKED);
  int bank = City(server, player, City::Visitor::Raider).BankLevel();
  static_cast<GACHA::ChestContents&>(slot.SPS) =
      Promise(kind, lobby.betCoins, server.configuration.Prices().BrickFactor(bank));
  slot.SPS.UA = kind.hours * kHour;
  slot.SPS.WA = {prices.videos, prices.minutesPerVideo * kMinute};
  slot.SPS.QU = {GACHA::CurrencyType::GEMS, kind.price, prices.gemsPerHour};
  slot.SPS.UAN = {GACHA::CurrencyType::GEMS, kind.priceOfMore, 0};
  if (!std::exchange(chests.kept.hadFirst, true)) {
    slot.IF = 1;
    slot.SPS.UA = prices.firstSeconds * kSecond;
    slot.SPS.QU.A = 1;
  }
  chests.kept.slots.push_back(slot);
  chests.Save();
  return slot.CHT;
}

Feature ChestFeature(GameServer&) {
  return {{{"GET", NetworkConstant::FetchSlotData, Slots},
           {"POST", NetworkConstant::UnlockChest, StartUnlock},
           {"POST", NetworkConstant::ReduceTimeByWatchingAd, Shorten},
           {"POST", NetworkConstant::OpenChest, Collect},
           {"POST", NetworkConstant::GachaMysteryCard, Reveal},
           {"POST", NetworkConstant::OpenOneMoreChestFromLobby, OneMore},
           {"GET", NetworkConstant::StoreChestsConfig, OnSale},
           {"POST", NetworkConstant::PurchaseChest, Buy},
           {"POST", NetworkConstant::PurchaseSlot, RentSlot},
           {"POST", NetworkConstant::UpdateGachaFTUECompletionState, SetTutorial}},
          {},
          {}};
}
