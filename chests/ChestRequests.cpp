#include "chests/ChestRequests.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "account/Payment.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/TellIfOffline.h"
#include "app/TutorialProgress.h"
#include "app/config/StoreConfig.h"
#include "base/Cipher.h"
#include "chests/ChestAnalytics.h"
#include "chests/ChestClaims.h"
#include "chests/ChestSlots.h"
#include "chests/OpenedChest.h"
#include "chests/StoreChests.h"
#include "chests/TreasureOffer.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"

COMPONENT(ChestRequests);

namespace {

using GACHA::ChestState, GACHA::PurchasableChestData, GACHA::Slot;

constexpr size_t kIdLength = 24;
constexpr double kAsksAgain = 10;  // seconds

ChestSlots& Slots() {
  return OfPlayer<ChestSlots>();
}

// What it costs to have a chest now, under a name of its own in the purse.
Payment HasteOf(const std::string& chestId, int gems) {
  return {"haste " + chestId, {.gems = gems}};
}

// What the analytics know a chest by that was won, in its slot or open.
std::string KeyOf(const auto& chest) {
  return fmt::format("{}_{}_lobby_{}", chest.RA, NameOf(ChestType(chest.CHT)), chest.LID);
}

// The player sees what was in it: the claim is settled.
void Reveal(const ChestClaim& claim, const CRestResponse& reply) {
  ChestClaims::Forget(claim);
  auto chest = reply.As<OpenChestResponse>();
  ChestAnalytics::TellOfCards(chest);
  RevealChest(chest);
  LoginManager::Instance()->GetUserProfile();  // the last one may have told already of what is in it
}

}  // namespace

void ChestRequests::OnStart() {
  LoginManager::Instance()->onPlayer += Handler(this, &ChestRequests::OnPlayer);
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &ChestRequests::OnSocket);
}

void ChestRequests::OnPlayer() {
  constexpr int kNewcomer = 4;  // up to this level of the tutorials the treasure shows after fewer matches
  if (OfPlayer<TutorialProgress>().ftueLevel > kNewcomer)
    OfPlayer<TreasureOffer>().gamesCountToShowIAPTreasure = TheConfig().start.totalgamestoPlayforIAPTreasure;
  FetchSlotData();
}

void ChestRequests::OnSocket(SOCKET_STATE state) {
  if (state != SOCKET_STATE::Connected) return;
  FetchSlotData();
  GetStoreChestsConfig();  // so that the store's shelf isn't empty at first
}

// --- The slots ---

void ChestRequests::FetchSlotData() {
  auto told = [this, changes = Slots().changes](const CRestResponse& reply) {
    if (changes != Slots().changes) return FetchSlotData();
    Slots().Take(reply.As<GACHA::FetchSlotResponse>());
    onSlots();
    SendOpenClaims();
  };
  auto failed = [this](const CRestErrorResponse& reply) {
    onSlots();
    // Until the server tells of them, home shows none of the player's chests.
    if (IsLost(reply) || !ChestClaims::OfThisPlayer().empty()) AskAgainLater();
  };
  RestAPI::Call(NetworkConstant::FetchSlotData, "GET", {this, told}, {this, failed});
}

void ChestRequests::AskAgainLater() {
  CancelCalls(&ChestRequests::FetchSlotData);
  CallLater(kAsksAgain, &ChestRequests::FetchSlotData);
}

bool ChestRequests::Begin(const std::string& chestId) {
  if (!Slots().asked.insert(chestId).second) return false;
  onSlots();
  return true;
}

void ChestRequests::End(const std::string& chestId) {
  Slots().asked.erase(chestId);
  onSlots();
}

// After a no something isn't as this phone believes.
void ChestRequests::OnSlotFailed(const std::string& chestId, const CRestErrorResponse& reply) {
  End(chestId);
  IsRefused(reply) ? FetchSlotData() : AskAgainLater();
}

void ChestRequests::UnlockChest(const std::string& chestId) {
  if (TellIfOffline() || !Begin(chestId)) return;
  auto started = [this, chestId](const CRestResponse& reply) {
    Slots().Take(reply.As<GACHA::ChangedSlot>().S);
    End(chestId);
  };
  auto failed = [this, chestId](const CRestErrorResponse& reply) {
    TellWhy(reply);
    OnSlotFailed(chestId, reply);
  };
  RestAPI::Call(NetworkConstant::UnlockChest, "POST", GACHA::ChestRequest{chestId}, {this, started},
                {this, failed});
}

void ChestRequests::OpenChest(const std::string& chestId) {
  auto chest = Slots().GetChestInSlot(chestId);
  if (!chest || TellIfOffline() || Slots().asked.contains(chestId)) return;
  int price = Slots().OpeningCost(*chest);
  if (!HasteOf(chestId, price).Begin()) return;
  ChestClaims::Keep({ChestClaim::What::Opened, chestId});
  using enum ANALYTIC_EVENTS;
  FirebaseAnalyticEvents::LogEvent(gacha_chest,
                                   (price ? "quick_chest_open_" : "chest_open_") + KeyOf(*chest));
  if (price) FirebaseAnalyticEvents::LogEvent(gems_spend, "quick_open_" + NameOf(ChestType(chest->CHT)));
  Collect(chestId, price);
}

// The server opens it once, and answers alike whenever it is asked for it again.
void ChestRequests::Collect(const std::string& chestId, int price) {
  if (!Begin(chestId)) return;
  Payment payment = HasteOf(chestId, price);
  ChestClaim claim{ChestClaim::What::Opened, chestId};
  auto opened = [=, this](const CRestResponse& reply) {
    payment.Book();
    // Whoever has opened one that they have won needs no tutorial for the next.
    bool isWon = Slots().GetChestInSlot(chestId);
    if (isWon && std::exchange(ThePlayer().gachaFTUECompletionState, "true") == "false")
      UpdateGachaFTUECompletionState(true);
    Slots().RemoveChestFromSlot(chestId);
    End(chestId);
    // Whoever has gone on meanwhile sees it when they come home: it is asked for once more.
    if (!IsIn(EScene::Menu) || !IsRoomForReveal()) return;
    Reveal(claim, reply);
    FetchSlotData();
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    if (IsRefused(reply)) ChestClaims::Forget(claim);
    // One that the store never heard of is no news to the player.
    bool isUnbought = IsRefused(reply) && !Slots().GetChestInSlot(chestId);
    if (!isUnbought) payment.OnFailed(reply);
    OnSlotFailed(chestId, reply);
    // It may be open and paid: then it isn't in its slot any more.
    if (price && !IsRefused(reply)) FetchSlotData();
  };
  RestAPI::Call(NetworkConstant::OpenChest, "POST", GACHA::ChestRequest{chestId}, {this, opened},
                {this, failed});
}

void ChestRequests::PurchaseSlot(const ChestSlotUnlockPack& pack, HandlerOf<bool> answered) {
  constexpr const char* kSlot = "slot";  // where others have a chest's id
  Payment payment("chest slot", {.gems = pack.gems});
  if (TellIfOffline() || Slots().asked.contains(kSlot) || !payment.Begin()) return answered(false);
  Begin(kSlot);
  auto rented = [=, this](const CRestResponse&) {
    payment.Book();
    FirebaseAnalyticEvents::LogEvent(
        ANALYTIC_EVENTS::gems_spend,
        fmt::format("slot_{}d_{}", pack.days, FirebaseAnalyticEvents::GameEconomyGemsRange(pack.gems)));
    End(kSlot);
    FetchSlotData();
    answered(true);
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    payment.OnFailed(reply);
    OnSlotFailed(kSlot, reply);
    if (!IsRefused(reply)) FetchSlotData();  // it may be rented
    answered(false);
  };
  GACHA::SlotRequest wish{std::to_string(pack.id), std::to_string(Slots().told.SS.PCSET)};
  RestAPI::Call(NetworkConstant::PurchaseSlot, "POST", wish, {this, rented}, {this, failed});
}

// --- Chests that never lie in a slot ---

struct ChestRequests::Offer {
  int gems;
  std::string openedKey, paidKey;  // for the analytics
};

template <class Wish>
void ChestRequests::BuyChest(const char* path, Wish wish, const Offer& offer, HandlerOf<> failed) {
  auto& store = OfPlayer<StoreChests>();
  Payment payment("bought chest", {.gems = offer.gems});
  if (store.isPurchasingChestInProgress || TellIfOffline() || !payment.Begin()) return failed();
  store.isPurchasingChestInProgress = true;
  wish.newId = RandomId(kIdLength);
  ChestClaim claim{ChestClaim::What::Opened, wish.newId};
  ChestClaims::Keep(claim);
  Slots().asked.insert(wish.newId);
  auto answered = [=](const CRestResponse& reply) {
    OfPlayer<StoreChests>().isPurchasingChestInProgress = false;
    Slots().asked.erase(claim.chestId);
    payment.Book();
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::gacha_chest, offer.openedKey);
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::gems_spend, offer.paidKey);
    if (!IsRoomForReveal()) return;  // at home there is
    Reveal(claim, reply);
  };
  auto refused = [=, this](const CRestErrorResponse& reply) {
    OfPlayer<StoreChests>().isPurchasingChestInProgress = false;
    Slots().asked.erase(claim.chestId);
    if (IsRefused(reply)) ChestClaims::Forget(claim);
    payment.OnFailed(reply);
    failed();
    if (!IsRefused(reply)) FetchSlotData();  // it may be bought: then it is revealed after that
  };
  RestAPI::Call(path, "POST", wish, {this, answered}, {this, refused});
}

void ChestRequests::GetStoreChestsConfig(HandlerOf<> known) {
  constexpr const char* kKept = "Chest_Config";
  auto& config = OfPlayer<StoreChests>().storeChestsConfig;
  if (config.data.empty()) ReadJson(Of<Device>().Protected().GetText(kKept), config);
  auto told = [known](const CRestResponse& reply) {
    auto& config = OfPlayer<StoreChests>().storeChestsConfig;
    config = reply.As<GACHA::StoreChestsConfig>();
    Of<Device>().Protected().Set(kKept, ToJson(config));
    known();
  };
  RestAPI::Call(NetworkConstant::StoreChestsConfig, "GET", {this, told}, {});
}

void ChestRequests::PurchaseChestFromStore(const PurchasableChestData& chest, HandlerOf<> failed) {
  std::string key = "chest_open_" + chest.N;
  BuyChest(NetworkConstant::PurchaseChest, GACHA::BoughtChest{chest.ID, ""}, {chest.P.A, key, key}, failed);
}

void ChestRequests::OpenOneMore(const OpenChestResponse& opened, HandlerOf<> failed) {
  const std::string key = "similar_chest_open_";
  auto& onSale = OfPlayer<StoreChests>().storeChestsConfig.data;
  auto sold = std::ranges::find(onSale, opened.sold, &PurchasableChestData::N);
  if (!opened.oneMore) return failed();
  if (opened.sold.empty()) {
    GACHA::OneMoreChest like{std::to_string(opened.CHT), std::to_string(opened.LID),
                             std::to_string(opened.RA)};
    BuyChest(NetworkConstant::OpenOneMoreChestFromLobby, like,
             {opened.oneMore, key + KeyOf(opened), key + NameOf(ChestType(opened.CHT))}, failed);
  } else if (sold != onSale.end()) {
    BuyChest(NetworkConstant::PurchaseChest, GACHA::BoughtChest{sold->ID, opened.CID},
             {opened.oneMore, key + sold->N, key + sold->N}, failed);
  } else {
    failed();
  }
}

// --- The rest ---

void ChestRequests::UpdateGachaFTUECompletionState(bool isFinished) {
  RestAPI::Call(NetworkConstant::UpdateGachaFTUECompletionState, "POST",
                GACHA::GachaFtueState{isFinished ? "true" : "false"}, {}, {});
}

void ChestRequests::AssignChestForDebug() {
  auto given = [this](const CRestResponse&) { FetchSlotData(); };
  RestAPI::Call(NetworkConstant::AssignChestForDebug, "POST",
                GACHA::ChestForDebug{ThePlayer().UserId(), "0", "0"}, {this, given}, {this, ShowStatus});
}

void ChestRequests::ReduceTimeForDebug(const std::string& chestId, int seconds) {
  auto given = [this](const CRestResponse&) { FetchSlotData(); };
  RestAPI::Call(NetworkConstant::ReduceTimeForDebug, "POST",
                GACHA::TimeForDebug{ThePlayer().UserId(), chestId, std::to_string(seconds), "s"},
                {this, given}, {this, ShowStatus});
}
