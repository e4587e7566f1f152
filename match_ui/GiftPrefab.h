#pragma once

#include "engine/ui/Button.h"
#include "net/Purse.h"

// One gift of those that can be given in an online match: its picture, its price, and the giving.
class GiftPrefab : public Component {
 public:
  // The gift at that place of the configuration. The price depends on the player's bank.
  void Init(int index);
  // For so many receivers; red when the player can't pay it.
  void ShowPrice(int receivers);

  std::string receiverId;
  bool sendAll = false;
  bool isCoins = true;
  int value = 0;  // the price as shown
  // It is on its way: the screen around it closes.
  Event<> onClose;

  TEMPLATE_FIELDS(btnGift, gift, valueText, currecyType)

 private:
  void OnCreate() override;
  void OnClickGift();
  Money Price() const;
  static void GiftResponce(bool wasGiven, const Money& price);

  Ref<Button> btnGift;
  Ref<Image> gift, currecyType;
  Ref<::Text> valueText;
  int id = 0, cost = 0;
};
