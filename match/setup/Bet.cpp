/*
 * Checks a bet against the purse and, when it falls short, offers coins in the store or a popup.
 */
#include "match/setup/Bet.h"

#include "account/LoginManager.h"
#include "app/Scenes.h"
#include "menu/InsufficientPopups.h"
#include "menu/LastMatch.h"
#include "net/Purse.h"
#include "store/InGameStorePopup.h"

static void OfferCoinsFor(int64_t bet) {
  if (IsIn(EScene::Ludo) || TheLastMatch().ledToLobby)
    return InGameStorePopup::Show(GACHA::CurrencyType::COIN, bet);
  InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
}

bool CanBet(int64_t coins) {
  if (Of<Purse>().CanPay({.coins = coins})) return true;
  OfferCoinsFor(coins);
  return false;
}

void CantBet(int64_t coins) {
  LoginManager::Instance()->GetUserProfile();
  // If the purse can pay after all, the store gets 0 instead of the bet.
  OfferCoinsFor(Of<Purse>().CanPay({.coins = coins}) ? 0 : coins);
}
