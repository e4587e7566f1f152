/*
 * Offers the player free coins and claims them from the server. The amount lives in the shared
 * RewardVideos record, and Offer gives direct access to it, so the popup order and the popup see
 * the same value. A tap sends the claim; success empties the offer, books the coins and lets them
 * fly before the popup closes. A refusal drops the offer, and any other failure leaves it for
 * another try.
 */
#include "rewards/FreeRewardPopup.h"

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/GameConfig.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "city/PlayersCity.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/Purse.h"
#include "net/RestAPI.h"
#include "rewards/RewardVideos.h"

COMPONENT(FreeRewardPopup);

namespace {

constexpr const char* kHeld = "free coins";

std::optional<int>& Offer() {
  return OfPlayer<RewardVideos>().freeRewardInfoData.data;
}
// No offer and an offer of 0 are the same here: the popup isn't due.
bool IsOffered() {
  return Offer().value_or(0) > 0;
}

const InPopupOrder inOrder{
    {.kind = POPUPORDER::FreeRewardPopup,
     .popup = EPopup::FREE_REWARD_POPUP,
     .isDue = [](const PopupData&) { return IsOffered(); },
     // They may have been collected on another phone while it waited.
     .turn = [](const PopupData&) { return IsOffered() ? PopupKind::Turn::Open : PopupKind::Turn::Skip; },
     .room = PopupKind::Room::AsPresent}};

// Body of POST "/user/free_reward_claim".
struct ClaimedCoins {
  std::string coins;
  RECORD(coins)
};

}  // namespace

void FreeRewardPopup::OnCreate() {
  claimButton->onClick += Handler(this, &FreeRewardPopup::OnClickClaimButton);
  Get<PopupLinker>()->onBack += Handler(this, &FreeRewardPopup::OnBack);
  if (Offer()) coinAmountLabel->Set(NumberText(*Offer()));
}

// They wait until the player comes home again, unless they are being collected.
void FreeRewardPopup::OnBack() {
  // The button is unusable from the tap on, and after a success it stays so, which blocks going
  // back until the flight has ended and closes the popup itself.
  if (claimButton->IsUsable()) ClosePopup();
}

void FreeRewardPopup::OnClickClaimButton() {
  if (!Offer()) return ClosePopup();  // they were collected on another phone
  if (TellIfOffline()) return;
  // Disabled before the call, so that a second tap can't send a second claim.
  claimButton->SetUsable(false);
  RestAPI::Call(NetworkConstant::FREE_REWARD_CLAIM, "POST", ClaimedCoins{std::to_string(*Offer())},
                Handler(this, &FreeRewardPopup::OnClaimedFreeCoins),
                Handler(this, &FreeRewardPopup::OnFailedToClaimFreeCoins));
}

void FreeRewardPopup::OnClaimedFreeCoins(const CRestResponse&) {
  // The offer is emptied as it is read, so the popup order finds nothing more to show. If it was
  // emptied while the request ran, the amount is 0.
  Money won{.coins = std::exchange(Offer(), std::nullopt).value_or(0)};
  Of<Purse>().BookAndHold(kHeld, won);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      kHeld, won, MiddleOf(*coinIcon), Handler(this, &FreeRewardPopup::ClosePopup));
  LogEarnedFreeCoinsEvent(int(won.coins));
}

// Refused: it was collected before, perhaps by a claim whose answer got lost.
void FreeRewardPopup::OnFailedToClaimFreeCoins(const CRestErrorResponse& reply) {
  Log::Warning("the free coins weren't claimed: {} {}", reply.Status, reply.Problem);
  // Asking again would be pointless after a refusal, so the offer goes and the profile is fetched
  // for the true balance.
  if (IsRefused(reply)) {
    Offer().reset();
    LoginManager::Instance()->GetUserProfile();
    return ClosePopup();
  }
  // Here the offer is still there, so the player can tap again or go back.
  claimButton->SetUsable(true);
  ToastManager::Instance()->ShowToast("Something Went Wrong");
}

void FreeRewardPopup::LogEarnedFreeCoinsEvent(int coins) {
  constexpr const char* EARNED_FREE_COINS_FORMAT = "free_reward_claim_b{0}_{1}_{2}_{3}";
  auto& bank = OfPlayer<PlayersCity>().bankData;
  auto& all = TheConfig().classicLobbies;
  auto lobbies = all ? all->PUBLIC.CLASSIC : std::nullopt;
  // The event's name needs the bank's level and the first classic lobby's bet; without them none
  // is sent.
  if (!bank || !lobbies || lobbies->empty()) return;
  // Bank level 3, 500 coins and a bet of 100 give "free_reward_claim_b3_500_100_", followed by the
  // coin range.
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::coins_earned,
      Fill(EARNED_FREE_COINS_FORMAT, bank->level, coins, lobbies->front().betCoins,
           FirebaseAnalyticEvents::GameEconomyCoinRange(coins)));
}

void FreeRewardPopup::ClosePopup() {
  Get<PopupLinker>()->PopupClose();
}
