/*
 * Asks the server for the catalogue and for what the player has, and carries purchases, upgrades,
 * videos and choices to it. Answers go into `EquipmentDataRoot` first, then `onItems` tells the
 * screens to read it again. Begin and End enclose a request for one item, so that a second one for
 * the same item can't start meanwhile. A payment, well or not, and a failed choice end by asking
 * for the whole inventory again.
 */
#include "items/ItemRequests.h"

#include "account/LoginManager.h"
#include "account/Payment.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/AddressableDownloadController.h"
#include "app/FailedRequest.h"
#include "app/ItemArt.h"
#include "app/OfPlayer.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemVideos.h"
#include "items/OfferLabel.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"

COMPONENT(ItemRequests);

namespace {

// Counted from the answer to the last upgrade, not from the first tap.
constexpr double kDoubleTap = 0.6;  // seconds

EquipmentDataRoot& Items() {
  return OfPlayer<EquipmentDataRoot>();
}

void Report(const EquipmentItemData& dice, GACHA::CurrencyType paid) {
  constexpr const char* tiers[] = {"STANDARD", "RARE", "EPIC"};
  using enum ANALYTIC_EVENTS;
  // Runs after the answer was taken, so the level is the one just reached: epic item 4 at level 3
  // gives "dice_upgrade_EPIC_4_level_3".
  FirebaseAnalyticEvents::LogEvent(
      gacha_chest, fmt::format("dice_upgrade_{}_{}_level_{}", tiers[int(dice.card)], dice.id, dice.level));
  if (paid == GACHA::CurrencyType::BRICKS) FirebaseAnalyticEvents::LogEvent(bricks_spend, "dice_upgrade");
}

const char* TooLittleOf(GACHA::CurrencyType currency) {
  if (currency == GACHA::CurrencyType::BRICKS) return "Not Enough Bricks to upgrade!";
  return currency == GACHA::CurrencyType::GEMS ? "Not Enough Gems to upgrade!"
                                               : "Not Enough Coins to upgrade!";
}

}  // namespace

void ItemRequests::OnStart() {
  LoginManager::Instance()->onPlayer += Handler(this, &ItemRequests::OnPlayer);
  LoginManager::Instance()->onProfile += {this, [this] { onItems(); }};  // it says what is worn
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &ItemRequests::OnSocket);
}

void ItemRequests::OnPlayer() {
  auto told = [this](const CRestResponse& reply) {
    auto catalogue = reply.As<EquipmentData>();
    // Kept on the device, so that the next `EquipmentDataRoot` has it before the server answers.
    Of<Device>().Protected().Set(EquipmentDataRoot::kept, ToJson(catalogue));
    Items().TakeCatalogue(catalogue);
    onItems();
    StartPreDownload();
  };
  // Both requests go out without waiting for each other; `EquipmentDataRoot` takes their answers
  // in either order.
  RestAPI::Call(NetworkConstant::GetInventory, "GET", {this, told}, {});
  GetUserInventory();
}

void ItemRequests::StartPreDownload() {
  using enum EquipmentItemType;
  for (auto kind : {DICE, TOKEN, FRAME, AVATAR, THEME})
    for (auto& item : Items().GetEquipmentData(kind)) {
      auto keys = StoredArt(kind, item.id);
      for (auto& key : keys) {
        if (ArtStore::Has(key)) continue;
        auto here = [this](const DownloadData& data) {
          auto picture = std::any_cast<std::shared_ptr<Art>>(data.result);
          // `pictures` shares ownership, so the art stays loaded as long as this component lives.
          pictures.push_back(std::make_shared<StoredPictures>(std::vector{picture}));
          onItems();
        };
        AddressableDownloadController::Instance()->Await<Art>(key, {this, here});
      }
      // An effect is fetched only for an item whose art comes from the store too; without keys,
      // `isVfx` alone isn't enough.
      if (item.isVfx != 1 || keys.empty()) continue;
      AddressableDownloadController::Instance()->Await<StoredTemplate>(
          StoredEffect(kind, item.id), {this, [this](const DownloadData&) { onItems(); }});
    }
}

void ItemRequests::OnSocket(SOCKET_STATE state) {
  // Asks for what may have changed while the connection was gone; the answer also sends the videos
  // that are still kept.
  if (state == SOCKET_STATE::Connected) GetUserInventory();
}

void ItemRequests::GetUserInventory() {
  // `changes` is noted as the request leaves. If it was 4 then and is 5 when the answer comes, the
  // answer may be older than a change already taken, so it is dropped and asked for again.
  auto told = [this, changes = Items().changes](const CRestResponse& reply) {
    if (changes != Items().changes) return GetUserInventory();
    Items().TakeOwned(reply.As<EquipmentData>());
    // The old timer goes first, so that there is one at most. With 90,000 ms left the next
    // question comes after 91 seconds, a second past the return; with 0 left no timer is set.
    CancelCalls(&ItemRequests::OnReturn);
    if (int64_t left = Items().UntilReturn()) CallLater(double(left) / 1000 + 1, &ItemRequests::OnReturn);
    onItems();
    SendVideos();
  };
  auto failed = [this](const CRestErrorResponse& reply) {
    LoginManager::Instance()->AskAgain(reply, Handler(this, &ItemRequests::GetUserInventory));
  };
  RestAPI::Call(NetworkConstant::GetUserInventory, "GET", {this, told}, {this, failed});
}

// What was lent has gone back, and may have been worn.
void ItemRequests::OnReturn() {
  GetUserInventory();
  LoginManager::Instance()->GetUserProfile();
}

bool ItemRequests::Begin(EquipmentItemType kind, int id) {
  // `emplace` tells false when the pair is in the set already, and that turns the caller away.
  if (!Items().asked.emplace(kind, id).second) return false;
  onItems();
  return true;
}

// Call it after the answer has been stored, since `onItems` makes the screens read the items at
// once.
void ItemRequests::End(EquipmentItemType kind, int id) {
  Items().asked.erase({kind, id});
  onItems();
}

// The other offers, such as Lobby or Maxed, ask nothing of the server.
void ItemRequests::TakeOffer(ItemOffer offer, EquipmentItemType kind, int id) {
  using enum ItemOffer;
  if (offer == Price) PurchaseItem(kind, id);
  if (offer == Videos) WatchVideo(kind, id);
  if (offer == Upgrade) UpgradeDiceCard(kind, id);
  if (offer == Use) SelectEquipment(kind, id);
}

// --- For a price ---

void ItemRequests::PurchaseItem(EquipmentItemType kind, int id) {
  auto item = Items().GetEquipmentOnId(kind, id);
  // What is no longer locked isn't paid for again.
  if (item && item->state == EuipmentItemStatus::LOCKED)
    Pay(NetworkConstant::PurchaseItem, kind, *item, {item->currencyType, item->amount},
        [=, this] { onPurchased(kind, id); });
}

void ItemRequests::UpgradeDiceCard(EquipmentItemType kind, int id) {
  // The second of two fast taps isn't meant for the next level, which has its own price.
  if (upgraded == std::pair(kind, id) && TheLoop().Now() - upgradedAt < kDoubleTap) return;
  auto item = Items().GetEquipmentOnId(kind, id);
  if (!item || item->upgrades.empty()) return;
  // GetUpgrade stops at the last step, so with `upgrades` not empty it can't be null here.
  UpgradeCard price = item->GetUpgrade(item->level + 1)->upgradeCurrency;
  auto currency = GACHA::CurrencyType(price.currencyType);
  if (!Of<Purse>().CanPay(Money::Of(currency, price.amount))) {
    if (!TellIfOffline()) ToastManager::Instance()->ShowToast(TooLittleOf(currency));
    return;
  }
  // Runs once the answer was taken: the double-tap span starts when the new level is there, and
  // until then Pay turns taps away through `asked`.
  Pay(NetworkConstant::UpgradeDice, kind, *item, price, [=, this] {
    upgraded = {kind, id};
    upgradedAt = TheLoop().Now();
    Report(*Items().GetEquipmentOnId(kind, id), currency);
    PlaySound(EGameSfx::BANK_LEVEL_UP);
    onUpgraded(kind, id);
  });
}

void ItemRequests::Pay(const char* path, EquipmentItemType kind, const EquipmentItemData& item,
                       const UpgradeCard& price, std::function<void()> done) {
  // The answers come later, so they hold copies of the id and the payment, not the reference
  // `item`.
  int id = item.id;
  SeenItem seen{.level = item.level};
  Payment payment(Fill("item {0} {1}", int(kind), id),
                  Money::Of(GACHA::CurrencyType(price.currencyType), price.amount));
  // The payment begins last, so that being offline or waiting for this item already leaves no
  // payment open.
  if (TellIfOffline() || Items().asked.contains({kind, id}) || !payment.Begin()) return;
  Begin(kind, id);
  auto changed = [=, this](const CRestResponse& reply) {
    auto now = reply.As<ChangedItem>();
    // Balances and item are in place before End tells the screens, and `done` then finds the new
    // state of the item.
    payment.Settle({.coins = now.currency.coins, .gems = now.currency.gems, .bricks = now.currency.bricks});
    Items().Take(now);
    End(kind, id);
    done();
    LoginManager::Instance()->GetUserProfile();  // with what worn dice can do now
    GetUserInventory();                          // a late answer may be older than what has come before it
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    payment.OnFailed(reply);
    End(kind, id);
    // The server may have done it although its answer was lost; the inventory will tell.
    GetUserInventory();
  };
  RestAPI::Call(Fill(path, int(kind), id), "POST", seen, {this, changed}, {this, failed});
}

// --- For videos ---

void ItemRequests::WatchVideo(EquipmentItemType kind, int id) {
  auto item = Items().GetEquipmentOnId(kind, id);
  if (!item || TellIfOffline()) return;
  if (item->count >= item->maxAmount) return SendVideos();  // the server only hasn't heard of the last one
  // Holds the count from before the ad: after 2 videos the third is sent with 2, by which the
  // server knows it from a repeat.
  auto over = [this, video = ItemVideo{kind, id, item->count}](AdStatus outcome) {
    if (!AdsManager::IsRewarded(outcome)) return;
    // Kept before it is sent, so that a lost connection doesn't lose it. UpdateInventoryData then
    // counts it for the player without waiting for the server.
    ItemVideos::Keep(video);
    Items().UpdateInventoryData();
    onItems();
    SendVideos();
  };
  AdsManager::Instance()->Show_RewardedVideo({this, over});
}

// One at a time for each item, in their order: the server tells them apart by how many there were before.
void ItemRequests::SendVideos() {
  // With three kept for one item, Begin lets one through; the answer to it calls this again for
  // the next. Other items don't wait for it.
  for (auto& video : ItemVideos::OfThisPlayer())
    if (Begin(video.kind, video.id)) Send(video);
}

void ItemRequests::Send(const ItemVideo& video) {
  auto counted = [=, this](const CRestResponse& reply) {
    // The count in the answer includes this video, so it must no longer be among the uncounted
    // ones.
    ItemVideos::Forget(video);
    auto now = reply.As<ChangedItem>();
    Items().Take(now);
    End(video.kind, video.id);
    if (EuipmentItemStatus(now.item.state) == EuipmentItemStatus::PURCHASED)
      onPurchased(video.kind, video.id);
    SendVideos();
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    // A refused video is given up and doesn't hold up those behind it. After another kind of
    // failure it stays kept, to be sent again.
    if (IsRefused(reply)) ItemVideos::Forget(video);
    Items().UpdateInventoryData();
    End(video.kind, video.id);
    LoginManager::Instance()->AskAgain(reply, Handler(this, &ItemRequests::SendVideos));
  };
  RestAPI::Call(Fill(NetworkConstant::WatchAdItem, int(video.kind), video.id), "POST",
                SeenItem{.count = video.watched}, {this, counted}, {this, failed});
}

// --- To wear ---

void ItemRequests::SelectEquipment(EquipmentItemType kind, int id) {
  if (TellIfOffline() || !Begin(kind, id)) return;
  wished[kind] = id;
  auto worn = [=, this](const CRestResponse& reply) {
    // After taps on item 3 and then 5, `wished` holds 5, so an answer for 3 that comes late
    // doesn't change what is worn.
    if (wished[kind] == id) Wear(reply.As<EquippedResponse>());
    End(kind, id);
    LoginManager::Instance()->GetUserProfile();  // with the powers of the new dice
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    TellWhy(reply);
    End(kind, id);
    GetUserInventory();
  };
  RestAPI::Call(Fill(NetworkConstant::EquipItem, int(kind), id), "POST", {this, worn}, {this, failed});
}

// Writes the choice into the profile, where OwnItem looks each frame. Frame and picture are each
// held in two places there, which must agree.
void ItemRequests::Wear(const EquippedResponse& chosen) {
  auto& profile = ThePlayer();
  auto& worn = profile.equippedItem;
  for (auto [id, place] : {std::pair(chosen.diceId, &worn.diceId),
                           {chosen.tokensId, &worn.tokensId},
                           {chosen.themeId, &worn.themeId},
                           {chosen.frameId, &worn.frameId},
                           {chosen.frameId, &profile.currentFrame},
                           {chosen.avatarId, &worn.avatarId},
                           {chosen.avatarId, &profile.image}})
    if (id >= 0) *place = id;
  // Without a new picture the profile's image data stays as it is.
  if (chosen.avatarId < 0) return;
  profile.SetProfileImageData(std::to_string(chosen.avatarId));
  if (profile.LoginType == ELoginType::GUEST) profile.GuestImage = chosen.avatarId;
}
