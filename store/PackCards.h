#pragma once

#include "app/WaitingButton.h"
#include "engine/ui/Button.h"

struct OfferPack;
struct Packs;
namespace GACHA {
enum class CurrencyType;
}

// What costs money, on whatever card: its price, and the way to the phone's shop.
class ForMoney : public Component {
 public:
  // `name` is what the shop's page says.
  void Offer(const std::string& productId, const std::string& name);
  TEMPLATE_FIELDS(card, buying)

 private:
  void OnCreate() override;
  void Buy();
  void OnOver();

  std::string product, name;
  bool isBuying = false;
  Ref<Button> card;
  Ref<WaitingButton> buying;  // on the price
};

// A pack of coins, gems or energy.
class PackData : public Component {
 public:
  void SetValues(const Packs& pack, GACHA::CurrencyType currency);
  TEMPLATE_FIELDS(bestGlow, face, art, newQty, txtQty, flag, flagText)

 private:
  void ShowFlag(const Packs& pack);

  Ref<SceneObject> bestGlow;
  Ref<Image> face, art, flag;
  Ref<::Text> newQty, txtQty, flagText;
};

// The offer that the server has made to this player.
class OffersPackData : public Component {
 public:
  // Null when there is none.
  static const OfferPack* Current();
  // What is in it grows with the player's bank.
  void SetValues(const OfferPack& pack);
  TEMPLATE_FIELDS(coinsAmountText, gemsAmountText, saleOfferObj, saleText, noAdsObj, noAdsPlusSign)

 private:
  Ref<::Text> coinsAmountText, gemsAmountText, saleText;
  Ref<SceneObject> saleOfferObj, noAdsObj, noAdsPlusSign;
};

// The game without ads between the matches.
class NoAdsPackData : public Component {
 public:
  static bool IsOffered();

 private:
  void OnStart() override;
};
