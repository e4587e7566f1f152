/*
 * Looks up ready-made chat texts, sends messages to the table and checks whether the player can
 * pay there. Texts come from the configuration by index and are shown as they stand when no
 * translation exists.
 */
#include "match/MatchChat.h"

#include "app/ChatPayloads.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "net/Purse.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"
#include "store/InGameStorePopup.h"

// "Good luck!" is translated under "chat.say.good-luck".
static std::string TermOf(const std::string& text) {
  std::string id;
  // Digits and punctuation are dropped, so "Good luck!" and "Good luck" share one term.
  for (char c : ToLower(text)) {
    if (c >= 'a' && c <= 'z')
      id += c;
    else if (c == ' ')
      id += '-';
  }
  return "chat.say." + id;
}

static std::string Translated(const std::vector<std::string>& texts, int index) {
  // Checked before the access, because the index may come from another device.
  if (index < 0 || index >= int(texts.size())) return "";
  const std::string &text = texts[size_t(index)], term = TermOf(text);
  auto terms = LocalizationManager::Instance();
  return terms->HasTerm(term) ? terms->GetTerm(term) : text;
}

std::string QuickText(int index) {
  return Translated(TheConfig().quickChat.strMsg, index);
}

std::string ResultText(EChatMsgType type, int index) {
  auto& texts = TheConfig().quickChat;
  switch (type) {
    case EChatMsgType::REMATCH:
      return Translated(texts.strRematchMsg, index);
    case EChatMsgType::TWO_P_RESULT_MSG:
      return Translated(texts.strResultMsg2P, index);
    case EChatMsgType::FOUR_P_RESULT_MSG:
      return Translated(texts.strResultMsg4P, index);
    default:
      return "";
  }
}

void SendToTable(const ChatSendingData& message, HandlerOf<bool> answered) {
  constexpr double kPatience = 5;
  auto onAnswer = [answered](const std::string& answer) {
    int status = FromJson<EventResponceData>(answer).status;
    if (status != SocketStatus::Done) ToastManager::Instance()->ShowToast("Something Went Wrong");
    answered(status == SocketStatus::Done);
  };
  SocketController::Emit(ESocketCallType::InGameChat, message, {ToastManager::Instance().get(), onAnswer},
                         kPatience);
}

bool CanPayAtTable(const Money& price) {
  using enum GACHA::CurrencyType;
  if (Of<Purse>().CanPay(price)) return true;
  // Gems are checked first. For a price of 50 coins and 10 gems, a player with 3 gems is offered
  // gems, with 10 as the amount; one with 10 gems lacks coins and gets 50.
  auto lacking = Of<Purse>().CanPay({.gems = price.gems}) ? COIN : GEMS;
  InGameStorePopup::Show(lacking, price[lacking]);
  return false;
}
