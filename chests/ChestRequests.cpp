#include "chests/ChestRequests.h"

#include "app/Unbuilt.h"
#include "chests/TreasureOffer.h"
#include "engine/template/Templates.h"
#include "net/KeepReply.h"

COMPONENT(ChestRequests);

void ChestRequests::GetTreasureIAPData() {
  auto found = [](bool isRunning) {
    auto& offer = OfPlayer<TreasureOffer>();
    offer.iapTreasureIsActive = isRunning;
    offer.sinceTold.Begin();
    if (isRunning) Unbuilt("IAPTreasurePopUp.fetchSlotData");
  };
  RestAPI::Call(NetworkConstant::treasureEvent, "GET",
                KeepReply(this, &TreasureOffer::treasureIAPData, [found] { found(true); }),
                {this, [found](const CRestErrorResponse&) { found(false); }});
}
