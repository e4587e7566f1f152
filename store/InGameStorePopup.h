#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "net/Currencies.h"

struct Packs;

// A few packs of what is missing, over the board while the match goes on, or where a result has led.
//
//   InGameStorePopup::Show(GACHA::CurrencyType::GEMS, price);
class InGameStorePopup : public Component {
 public:
  // Coins or gems; without a price the player only wants some more.
  static void Show(GACHA::CurrencyType currency, int64_t price = 0);
  TEMPLATE_FIELDS(panel, pack, title, need, needIcon, needText, list, packs, backwards, onwards)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnScreen(int screen);
  void Fill();
  std::vector<Packs> Offered() const;
  void PutFewInTheMiddle();
  int64_t Missing() const;

  GACHA::CurrencyType currency = GACHA::CurrencyType::COIN;
  int64_t price = 0, missing = 0;
  std::string pack;  // the template of one
  Ref<::Text> title, needText;
  Ref<Image> needIcon;
  Ref<Scroll> list;
  Ref<SceneObject> panel, need, packs, backwards, onwards;  // the last two move the list
};
