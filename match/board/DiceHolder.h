#pragma once

#include "engine/input/Input.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "match/board/TumblingDie.h"
#include "match/rules/Position.h"

// A seat's dice: the die that is tapped and tumbles, and the values that wait to be played beside it.
class DiceHolder : public Component, public TapHandler {
 public:
  // The dice that its player has equipped.
  void SetDiceImages(int diceId);
  // Tapped: it shivers until the roll is known.
  void Rattle();
  // Lets the die tumble and shows that face; done when it lies still.
  Routine Roll(int face);
  void ShowFace(int face);
  // The seat may roll now: its die breathes.
  void EnableTouch(bool on);
  // The seats that don't have the turn show an empty well. What was rolled last can still be read for a
  // moment.
  void EnableDice(bool on);
  void ShowAccumulation(const ShortList<int8_t, 10>& values);
  // A six: sparks, and for a while what moves at the player's own dice, until they roll again.
  void ShowDiceVFX();
  // A third six: all that was rolled is lost.
  void ShowVoid();

  Event<> onClick;
  Event<bool> onAccumulation;  // whether values wait beside the die
  Ref<SceneObject> accumulation;
  bool IsTouchable() const { return touchable; }
  TEMPLATE_FIELDS(die, face, tumbling, shadow, halo, accumulation, sparkle)

 private:
  void OnCreate() override;
  void OnTap(const Pointer&) override {
    if (touchable) onClick();
  }

  // How high the die is above its well, and how it is stretched.
  void Pose(float height, Vec2 stretch);
  // One arc of the throw.
  Tween Leap(float height, double seconds);
  // The die turns in the air; its face shows when it is down.
  void Tumble(bool on);

  void AddValue(int value);
  void ShowAsLost(bool on);
  void HideDiceVFX();

  struct Waiting {
    int value = 0;
    Ref<Image> face;
  };
  std::vector<Waiting> waiting;  // beside the die
  Ref<Image> face, shadow, halo;
  Ref<TumblingDie> tumbling;
  Ref<SceneObject> die, sparkle;
  Vec2 rest;
  int dice = 0;
  Tween breath, pulse, presence, leaving;
  bool touchable = false, isOut = false, isVoid = false;
};
