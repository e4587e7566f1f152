#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "net/Purse.h"

struct BookedPurchase;

// What was bought for money is the player's now: it flies to its counters.
class BoughtPopup : public Component {
 public:
  // Also the purse learns of it here. What comes while the popup is open joins what it shows.
  static void Show(const BookedPurchase& bought);
  TEMPLATE_FIELDS(goods, noAds, btnCollect)

 private:
  void OnCreate() override;
  void OnDestroy() override;
  void Add(const BookedPurchase& more);
  void Collect();

  Money bought;
  std::string held;  // the purse holds it under this name until it lands
  bool isCollected = false;
  std::vector<Ref<SceneObject>> goods;  // by their currencies
  Ref<SceneObject> noAds;
  Ref<Button> btnCollect;
};
