#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/FailedRequest.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/TellIfOffline.h"
#include "chests/ChestAnalytics.h"
#include "chests/ChestClaims.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "chests/OpenedChest.h"

// The part of ChestRequests that sees to videos, and to all that the server may not know of yet.

namespace {

using What = ChestClaim::What;

ChestSlots& Slots() {
  return OfPlayer<ChestSlots>();
}

std::string TypeOf(const std::string& chestId) {
  auto chest = Slots().GetChestInSlot(chestId);
  return chest ? NameOf(ChestType(chest->CHT)) : "";
}

// Also those that the server hasn't heard of.
int VideosWatched(const GACHA::Slot& chest) {
  int watched = chest.WAC;
  for (auto& claim : ChestClaims::OfThisPlayer())
    watched += claim.what == What::Time && claim.chestId == chest._id;
  return watched;
}

}  // namespace

void ChestRequests::WatchAdForParallelUnlock(const std::string& chestId) {
  WatchVideo({What::Unlock, chestId}, "unlock_parallel_" + TypeOf(chestId));
}

void ChestRequests::AskToReduceTimeOfSlotChest(const std::string& chestId) {
  auto chest = Slots().GetChestInSlot(chestId);
  if (chest) WatchVideo({What::Time, chestId, VideosWatched(*chest)}, "chest_time_skip_" + TypeOf(chestId));
}

void ChestRequests::WatchAdForMysteryCard(const OpenChestResponse& opened, HandlerOf<> failed) {
  WatchVideo({What::MysteryCard, opened.CID}, "extra_item_" + NameOf(ChestType(opened.CHT)), failed);
}

// Whoever asked for it may be closed by the end of the video.
void ChestRequests::WatchVideo(const ChestClaim& claim, const std::string& key, HandlerOf<> failed) {
  if (TellIfOffline()) return failed();
  auto send = [=, this] {
    claim.what == What::MysteryCard ? SendMysteryCard(claim, failed) : SendNext(claim.chestId);
  };
  // One that only the server hasn't heard of needn't be watched again.
  for (auto& open : ChestClaims::OfThisPlayer())
    if (open.what == claim.what && open.chestId == claim.chestId && open.watched == claim.watched)
      return send();
  using enum ANALYTIC_EVENTS;
  FirebaseAnalyticEvents::LogEvent(rewarded_video_start, key);
  auto over = [=](AdStatus outcome) {
    if (!AdsManager::IsRewarded(outcome)) return failed();
    FirebaseAnalyticEvents::LogEvent(rewarded_video_complete, key);
    ChestClaims::Keep(claim);
    send();
  };
  AdsManager::Instance()->Show_RewardedVideo({this, over});
}

// At home, where there is room for what comes back.
void ChestRequests::SendOpenClaims() {
  if (!IsIn(EScene::Menu)) return;
  for (auto& claim : ChestClaims::OfThisPlayer()) {
    if (Slots().asked.contains(claim.chestId)) continue;
    if (claim.what == What::MysteryCard)
      SendMysteryCard(claim);
    else if (claim.what != What::Opened)
      Send(claim);
    else if (Slots().GetChestInSlot(claim.chestId))
      ChestClaims::Forget(claim);  // the server hasn't heard of it: the player may still choose
    else
      Collect(claim.chestId, 0);
  }
}

// In the order in which they were watched: the server tells them apart by how many there were before.
void ChestRequests::SendNext(const std::string& chestId) {
  for (auto& claim : ChestClaims::OfThisPlayer())
    if (claim.chestId == chestId && (claim.what == What::Unlock || claim.what == What::Time))
      return Send(claim);
}

void ChestRequests::Send(const ChestClaim& claim) {
  if (!Begin(claim.chestId)) return;
  auto booked = [=, this](const CRestResponse& reply) {
    ChestClaims::Forget(claim);
    Slots().Take(reply.As<GACHA::ChangedSlot>().S);
    End(claim.chestId);
    SendNext(claim.chestId);
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    if (IsRefused(reply)) ChestClaims::Forget(claim);
    OnSlotFailed(claim.chestId, reply);
  };
  bool isUnlock = claim.what == What::Unlock;
  RestAPI::Call(isUnlock ? NetworkConstant::UnlockChest : NetworkConstant::ReduceTimeByWatchingAd, "POST",
                GACHA::ChestVideo{claim.chestId, std::to_string(claim.watched)}, {this, booked},
                {this, failed});
}

void ChestRequests::SendMysteryCard(const ChestClaim& claim, HandlerOf<> failed) {
  if (!Begin(claim.chestId)) return failed();
  auto answered = [=, this](const CRestResponse& reply) {
    End(claim.chestId);
    if (!IsRoomForReveal()) return;
    ChestClaims::Forget(claim);
    auto revealed = reply.As<OpenChestResponse>();
    ChestAnalytics::TellOfMysteryCard(revealed);
    RevealChest(revealed);
  };
  auto refused = [=, this](const CRestErrorResponse& reply) {
    if (IsRefused(reply)) ChestClaims::Forget(claim);
    End(claim.chestId);
    failed();
    AskAgainLater();
  };
  RestAPI::Call(NetworkConstant::GachaMysteryCard, "POST", GACHA::ChestRequest{claim.chestId},
                {this, answered}, {this, refused});
}
