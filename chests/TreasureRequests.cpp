/*
 * Fetches and claims the gifts of the treasure event and keeps the server's last answer in the
 * player's TreasureOffer. A good answer to either request goes through Take, which replaces the
 * stored event whole. A claim names the slot found in that stored event and books its gift, and
 * after a failure the profile and the event are fetched again.
 */
#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/OfPlayer.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "menu/PopupOrderManager.h"
#include "net/Purse.h"

// The part of ChestRequests that sees to the treasure event.

namespace {

TreasureOffer& TheTreasure() {
  return OfPlayer<TreasureOffer>();
}

void Take(const CRestResponse& reply) {
  TheTreasure().treasureIAPData.data = reply.As<TreasureData>();
  TheTreasure().sinceTold.Begin();
  // An answer whose EET is 0 switches the event off, though its data is stored all the same.
  TheTreasure().iapTreasureIsActive = TheTreasure().treasureIAPData.data.EET > 0;
}

void CheckAnalytics(const TreasureData& event, const Money& gift) {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::pirate_treasure,
                                   fmt::format("pirate_treasure_position_set{}_slot{}_bank{}", event.CS.CST,
                                               event.CS.CSL, OfPlayer<ReportedBank>().level));
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(GameEconomyKeyEvents::event_piratetreasure, gift);
}

}  // namespace

void ChestRequests::GetTreasureIAPData() {
  auto told = [this](const CRestResponse& reply) {
    Take(reply);
    onTreasure();
    if (auto queue = PopupOrderManager::Instance()) queue->AddPopUpToList(POPUPORDER::IAPTreasurePopup);
  };
  auto over = [this](const CRestErrorResponse& reply) {
    // Only a refusal ends the event. After another error the flag stays as it was, and listeners
    // are told in both cases.
    if (IsRefused(reply)) TheTreasure().iapTreasureIsActive = false;
    onTreasure();
    LoginManager::Instance()->AskAgain(reply, Handler(this, &ChestRequests::GetTreasureIAPData));
  };
  RestAPI::Call(NetworkConstant::treasureEvent, "GET", {this, told}, {this, over});
}

void ChestRequests::ClaimTreasure(HandlerOf<bool> answered) {
  // A copy, because Take overwrites the stored event before the analytics name the slot that was
  // claimed.
  TreasureData event = TheTreasure().treasureIAPData.data;
  if (event.AS.empty()) return answered(false);
  Money gift = MoneyOf(event.AS.front().V);
  auto given = [=](const CRestResponse& reply) {
    Take(reply);
    // The hold is left to whoever asked. If they are gone by now, it is released at once, or the
    // counters would go on hiding the gift.
    Of<Purse>().BookAndHold(kTreasureHeld, gift);
    CheckAnalytics(event, gift);
    answered.IsAlive() ? answered(true) : Of<Purse>().Release(kTreasureHeld);
  };
  // It may have been given all the same, or on another phone.
  auto failed = [=, this](const CRestErrorResponse& reply) {
    TellWhy(reply);
    answered(false);
    LoginManager::Instance()->GetUserProfile();
    GetTreasureIAPData();
  };
  RestAPI::Call(NetworkConstant::treasureClaimEvent, "POST", TreasureClaim{event.CS.CSL}, {this, given},
                {this, failed});
}
