#pragma once

#include <string>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"

struct OpenPurchase;

// What is bought for money. The phone's shop takes the money, and then the server books what was bought:
// until it has, the purchase is kept on the device and told again and again, also by a later run of the game.
// Its end opens a popup, IAPSUCCESS or IAPFAILED.
//
//   ShopPurchases::Instance()->Buy("varnel.gems.2", "110 Gems");
class ShopPurchases : public WholeRun<ShopPurchases> {
 public:
  // `name` is what the shop's page says. `over` is called when nothing is to be waited for any more.
  void Buy(const std::string& productId, const std::string& name, HandlerOf<> over = {});

 private:
  void OnStart() override;
  void SendOpen();
  void Send(const OpenPurchase& purchase, bool isNew, HandlerOf<> over = {});
};
