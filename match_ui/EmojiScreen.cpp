/*
 * Offers the emojis and ready sentences of the match chat, sends the chosen one and goes back to
 * the board. The buttons are built once in OnCreate, and their prices are tinted again when the
 * purse changes or the screen is enabled. The flag emojiSent lets one message out per opening. The
 * answer comes after the screen has been left: it refreshes the profile and, after a failure,
 * frees the chat buttons early.
 */
#include "match_ui/EmojiScreen.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/ChatPayloads.h"
#include "app/GameConfig.h"
#include "app/NumberText.h"
#include "app/Price.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "city/City.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "match/GiftPrice.h"
#include "match/MatchChat.h"
#include "match_ui/ChatButtons.h"
#include "match_ui/EmojiPreviewScreen.h"

COMPONENT(CEmojiElement);
COMPONENT(EmojiScreen);
COMPONENT(NoticeScreen);

void CEmojiElement::Init(int index, bool isLocked) {
  auto& prices = TheConfig().emojiconfigpack;
  auto found = std::ranges::find(prices, index, &GiftData::id);
  // Without an entry in the price list, the price stays as it was.
  if (found != prices.end()) {
    int cost = GetEmojiCostAsperLobby(*found, City::GetBankLevel());
    // Any currency other than "coins" is taken as gems.
    price = found->currencyType == "coins" ? Money{.coins = cost} : Money{.gems = cost};
  }
  emoji->SetArt("emojis/" + std::to_string(index));
  Currency_Image->SetArt(price.gems > 0 ? "icons/gem" : "icons/coin");
  // Init fills only one of the two amounts, so the sum is the price in either currency.
  CurrencyAmount_Text->Set(NumberText(price.coins + price.gems));
  bool isFree = price == Money();
  FreeLable->SetShown(isFree);
  CurrencyObject->SetShown(!isFree);
  btnLock->Object().SetShown(isLocked);
  ShowPrice();
}

void CEmojiElement::ShowPrice() {
  CurrencyAmount_Text->SetTint(PriceTint(price));
}

void EmojiScreen::OnCreate() {
  btnClose->onClick += Handler(this, &EmojiScreen::OnClickClose);
  Of<Purse>().onChange += Handler(this, &EmojiScreen::ShowPrices);
  auto& sayings = TheConfig().quickChat.strMsg;
  for (int i = 0; i < int(sayings.size()); ++i) {
    auto button = Of<Templates>().Copy<Button>("QuickText", *texts);
    button->Object().GetBelow<::Text>()->Set(QuickText(i));
    button->onClick += HandlerOf<>(this, [this, i] { PreTextMsgSelect(i); });
  }
  auto& catalogue = Of<MatchChat>().emojiConfig.allEmojiList;
  // Gathered before the buttons are made, because each lock button captures the complete list.
  std::vector<int> locked;
  for (int i = 0; i < int(catalogue.size()); ++i)
    if (catalogue[size_t(i)].isLock) locked.push_back(i);
  for (int i = 0; i < int(catalogue.size()); ++i) {
    auto element = Of<Templates>().Copy<CEmojiElement>("EmojiButton", *emojis);
    element->Init(i, catalogue[size_t(i)].isLock);
    element->btnEmoji->onClick += HandlerOf<>(this, [this, i] { EmojiSelect(i); });
    // The place among the locked ones, not the number in the catalogue: with 2, 5 and 7 locked,
    // emoji 5 has place 1. For an unlocked emoji it lies past the end, but Init has hidden that
    // lock button.
    int place = int(std::ranges::find(locked, i) - locked.begin());
    element->btnLock->onClick += HandlerOf<>(this, [locked, place] {
      // The previews get their list before the lock screen comes up, because enabling them reads
      // it.
      for (auto& preview : Of<Stage>().All<EmojiPreviewScreen>(Look::All))
        preview->SetNaivgation(locked, place);
      ScreenFlow::Instance()->ShowScreen(EGameScreens::EMOJI_LOCK_SCREEN);
    });
    allemojies.push_back(element);
  }
}

void EmojiScreen::OnEnable() {
  emojiSent = false;
  ShowPrices();
}

void EmojiScreen::ShowPrices() {
  for (auto& element : allemojies) element->ShowPrice();
}

void EmojiScreen::EmojiSelect(int index) {
  if (emojiSent || TellIfOffline()) return;
  // The elements were added in the order of the catalogue, so its number is also the place here.
  const Money& price = allemojies[size_t(index)]->Price();
  // Nothing is taken from the purse here. The new balance comes with the profile that
  // EmojiResponse asks for.
  if (!CanPayAtTable(price)) return;
  Send({.type = EChatMsgType::EMOJI, .index = index});
  if (price != Money())
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(
        price.coins ? ANALYTIC_EVENTS::coins_spend : ANALYTIC_EVENTS::gems_spend, "emoji",
        price.coins + price.gems);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::emoji, fmt::format("emoji_{}", index));
}

// Everybody reads it in their own language.
void EmojiScreen::PreTextMsgSelect(int index) {
  if (emojiSent || TellIfOffline()) return;
  Send({.type = EChatMsgType::QUICK, .index = index});
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::emoji, fmt::format("pre_text_{}", index));
}

// The way back to the board doesn't wait for the answer.
void EmojiScreen::Send(const ChatSendingData& message) {
  // Set before anything is sent, so a second tap can't send another message while the screen
  // closes.
  emojiSent = true;
  ChatButtons::Instance()->SetResetEmojiAndMsg(false);
  SendToTable(message, Handler(this, &EmojiScreen::EmojiResponse));
  OnClickClose();
}

void EmojiScreen::EmojiResponse(bool wasSent) {
  // The server took the price, perhaps even when its answer got lost.
  LoginManager::Instance()->GetUserProfile();
  // After a failure there are no last words to wait for. The call also cancels the pending one
  // that would have switched the buttons on.
  if (!wasSent) ChatButtons::Instance()->SetResetEmojiAndMsg(true);
}

void EmojiScreen::OnClickClose() {
  auto flow = ScreenFlow::Instance();
  // If another screen has come up meanwhile, going back would close that one instead.
  if (flow->IsOn(EGameScreens::EMOJI)) flow->ShowPrevScreen();
}

void NoticeScreen::OnCreate() {
  for (auto& button : {btnOk, btnClose}) button->onClick += Handler(this, &NoticeScreen::OnClickClose);
}

void NoticeScreen::OnClickClose() {
  // Goes back from whatever screen is on, without the check that EmojiScreen makes.
  ScreenFlow::Instance()->ShowPrevScreen();
}
