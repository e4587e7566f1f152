#pragma once

#include "engine/core/Singleton.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

enum class Counted { coins, gems, bricks, energies, stars };
ENUM_NAMES(Counted, coins, gems, bricks, energies, stars)

// <balance of="gems"/>: the icon and the number of what the player has. It follows the purse by itself, in
// any template: it counts up softly and its icon jumps when there is more. Whatever flies to it flies to its
// "icon"; what stands inside the element (a button to buy some) lies over it, and `room` keeps the number
// away from it.
class BalanceCounter : public Component {
 public:
  // What it stands for after its motion, unabbreviated.
  int64_t Count() const;
  // Something lands on it.
  void Jump();
  Vec2 IconPlace() const { return icon->Object().WorldPosition(); }
  OPTIONAL_FIELDS(of)

 private:
  friend struct BalanceBuilder;
  void OnEnable() override;
  void OnDisable() override;
  void Follow();
  void Show(double count);

  Counted of = Counted::coins;
  Ref<Image> icon;
  Ref<::Text> amount;
  bool isSample = false;
  double seen = 0;  // on its way to Count()
  double enabledAt = 0;
  Tween counting, jump;
};
