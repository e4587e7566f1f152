/*
 * Prices one gift, sends it to the table and settles the cost when the answer comes. Init sets the
 * cost for one receiver, ShowPrice turns it into the value that Price, the purse check and the
 * analytics use, and GiftResponce books it.
 */
#include "match_ui/GiftPrefab.h"

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/ChatPayloads.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/Price.h"
#include "app/TellIfOffline.h"
#include "city/City.h"
#include "engine/template/Templates.h"
#include "match/GiftPrice.h"
#include "match/MatchChat.h"

COMPONENT(GiftPrefab);

void GiftPrefab::OnCreate() {
  btnGift->onClick += Handler(this, &GiftPrefab::OnClickGift);
}

void GiftPrefab::Init(int index) {
  const GiftData& data = TheConfig().gift.at(size_t(index));
  id = data.id;
  // Cost of one receiver, which ShowPrice multiplies.
  cost = GetGiftCostAsperLobby(data, City::GetBankLevel());
  isCoins = data.currencyType == "coins";
  gift->SetArt("gifts/" + std::to_string(id));
  currecyType->SetArt(isCoins ? "icons/coin" : "icons/gem");
  ShowPrice(1);
}

Money GiftPrefab::Price() const {
  return Money::Of(isCoins ? GACHA::CurrencyType::COIN : GACHA::CurrencyType::GEMS, value);
}

void GiftPrefab::ShowPrice(int receivers) {
  // A cost of 50 for 3 receivers gives 150. It has to be set before the tint, because Price reads
  // it.
  value = cost * receivers;
  valueText->Set(NumberText(value));
  valueText->SetTint(PriceTint(Price()));
}

void GiftPrefab::OnClickGift() {
  if (TellIfOffline()) return;
  if (!CanPayAtTable(Price())) return;
  // The price is copied now, since ShowPrice can change the value before the answer arrives, and
  // what is booked must be what was sent.
  SendToTable({.type = EChatMsgType::GIFT, .index = id, .receiverId = receiverId, .sendAll = sendAll},
              HandlerOf<bool>(this, [price = Price()](bool wasGiven) { GiftResponce(wasGiven, price); }));
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(
      isCoins ? ANALYTIC_EVENTS::coins_spend : ANALYTIC_EVENTS::gems_spend, GameEconomyKeyEvents::gift_chat,
      value);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::emoji, fmt::format("gift_emoji_{}", id));
  // Closes without waiting for the answer.
  onClose();
}

void GiftPrefab::GiftResponce(bool wasGiven, const Money& price) {
  if (wasGiven)
    Of<Purse>().Book(-price);
  else  // when only the answer got lost, the server has taken the price
    LoginManager::Instance()->GetUserProfile();
}
