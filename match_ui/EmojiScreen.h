#pragma once

#include "engine/ui/Button.h"
#include "net/Purse.h"

struct ChatSendingData;

// One emoji of the picker with its price, a free label or a lock.
class CEmojiElement : public Component {
 public:
  // The emoji at that place of the catalogue.
  void Init(int index, bool isLocked);
  // Red when the player can't pay it.
  void ShowPrice();
  const Money& Price() const { return price; }

  Ref<Button> btnEmoji, btnLock;
  TEMPLATE_FIELDS(btnEmoji, btnLock, emoji, FreeLable, CurrencyObject, Currency_Image, CurrencyAmount_Text)

 private:
  Ref<Image> emoji, Currency_Image;
  Ref<SceneObject> FreeLable, CurrencyObject;
  Ref<::Text> CurrencyAmount_Text;
  Money price;
};

// Ready-made texts and emojis to say at the table, one each time that it is opened.
class EmojiScreen : public Component {
 public:
  TEMPLATE_FIELDS(texts, emojis, btnClose)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void ShowPrices();
  void EmojiSelect(int index);
  void PreTextMsgSelect(int index);
  void Send(const ChatSendingData& message);
  void EmojiResponse(bool wasSent);
  void OnClickClose();

  Ref<SceneObject> texts, emojis;
  Ref<Button> btnClose;
  std::vector<Ref<CEmojiElement>> allemojies;
  bool emojiSent = false;
};

// A notice over the match that only closes again: an emoji is locked, or the chat is off.
class NoticeScreen : public Component {
 public:
  TEMPLATE_FIELDS(btnOk, btnClose)

 private:
  void OnCreate() override;
  void OnClickClose();
  Ref<Button> btnOk, btnClose;
};
