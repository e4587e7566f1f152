#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/EGameSfx.h"
#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "net/Currencies.h"

struct Money;

// Something won, on its way to where the player has it.
struct CollectFlight {
  EItemCollectAnimation type = EItemCollectAnimation::Coins;
  int64_t amount = 0;
  Vec2 origin;                      // where it was shown, on the screen
  std::string held;                 // the purse holds it under this name, and gives it out as it lands
  HandlerOf<> callback;             // once all has landed
  std::optional<Vec2> destination;  // instead of its counter in the economy header
  bool isDiscarded = false;         // energy that the server dropped: the counter says that it is full
  int count = 0;                    // "+12" flies with the last one
};

// The middle of what shows a reward, where it flies from.
inline Vec2 MiddleOf(const SceneObject& shown) {
  return shown.ToWorld(shown.Bounds().Center());
}

// Whatever is won flies to its counter, and the counter rises as it lands.
//
//   Of<Purse>().BookAndHold("goal", {.coins = 250, .bricks = 10});       // when the server has answered
//   ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(    // when the player takes it
//       "goal", {.coins = 250, .bricks = 10}, btnCollect->Object().WorldPosition(),
//       Handler(this, &GoalRow::OnCollected));
//
// It lives for the whole run, so a scene or popup that closes meanwhile costs nobody anything. Where no
// header is shown, all is there at once.
class ItemCollectAnimationManager : public WholeRun<ItemCollectAnimationManager> {
 public:
  void ItemCollectionAnimation(CollectFlight flight);
  void ItemCollectionAnimation(const std::string& held, const Money& won, Vec2 origin,
                               HandlerOf<> callback = {}, bool isEnergyDiscarded = false);
  // Whether something is in the air, or has landed just now and is looked at: popups that follow a reward
  // wait for it.
  bool itemAnimating() const { return flights > 0; }

  int maxItems = 10;          // of one flight, whatever the amount
  float animDuration = 0.6f;  // of an item
  float betweenTime = 0.06f;  // from one to the next
  OPTIONAL_FIELDS(maxItems, animDuration, betweenTime)

 private:
  Routine PlayInTurn(EGameSfx sound);
  Routine Animate(CollectFlight flight);
  SceneObject& Launch(const CollectFlight& flight, int item);
  void Land(const CollectFlight& flight, int64_t part);

  int flights = 0;
  double nextSound = 0;
};
