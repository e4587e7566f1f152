#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/Record.h"
#include "engine/core/SceneObject.h"

// How a motion runs between its ends.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
  Flash
};
ENUM_NAMES(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
           InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
           InOutExpo, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic,
           InOutElastic, InBounce, OutBounce, InOutBounce, Flash)
// From 0 to 1; `strength` is how far a back easing overshoots, or how often a flash blinks.
float Eased(Ease ease, float part, float strength = 1.70158f);

// One motion over time, moved once a frame before the routines, so that one of 0.3 s has ended when a
// routine's wait of 0.3 s has. It ends quietly when its target goes. A routine can wait for it. Copies refer
// to the same motion.
class Tween {
 public:
  Tween() = default;
  // A value of the target that is read where the motion begins and set on its way.
  template <class T>
  Tween(Entity& target, std::function<T()> get, std::function<void(T)> set, T to, double seconds)
      : Tween(target, seconds, [get, set, to] {
          return [set, from = get(), to](float part) { set(Between(from, to, part)); };
        }) {}
  // Anything else: `begin` is called when the motion begins and answers what moves it.
  using Apply = std::function<void(float part)>;
  Tween(Entity& target, double seconds, std::function<Apply()> begin);

  Tween& With(Ease ease, float strength = 1.70158f);
  Tween& After(double delay);
  // Runs that often, -1 for ever; there and back again when it returns.
  Tween& Repeat(int times, bool returns = false);
  // Moves only on every so-many-th beat of the stage (see `Stage::IsBeat`), together with all else that does:
  // walkers, clouds. What repeats for ever keeps to the beat by itself, unless it shakes.
  Tween& OnBeat(int every = 1);
  Tween& From();  // swaps the ends: begins at the given value and ends where the target is now
  Tween& OnDone(std::function<void()> call);

  bool IsDone() const;  // ended, killed, or never begun
  // Stops where it is, or jumps to its end first.
  void Kill(bool toItsEnd = false) const;

 private:
  friend class Tweens;
  friend class Sequence;
  struct State;
  std::shared_ptr<State> state;
};

// Motions one after another or side by side, with waits and calls between them.
class Sequence {
 public:
  explicit Sequence(Entity& target);
  Sequence& Then(Tween tween);
  Sequence& Beside(Tween tween);  // begins with the one before it
  Sequence& At(double seconds, Tween tween);
  Sequence& Wait(double seconds);
  Sequence& Call(std::function<void()> call);
  // The whole as one motion, to repeat, to wait for, to kill.
  Tween& Whole() { return whole; }
  operator Tween() const { return whole; }
  bool IsDone() const { return whole.IsDone(); }

 private:
  Tween whole;
  std::shared_ptr<std::vector<std::shared_ptr<Tween::State>>> parts;
  double end = 0, last = 0;
};

// The usual motions of an object. One that snaps goes from one whole unit to the next.
Tween MoveTo(SceneObject& object, Vec2 position, double seconds, bool snaps = false);  // from its anchors
Tween MoveLocalTo(SceneObject& object, Vec2 position, double seconds, bool snaps = false);
Tween MoveWorldTo(SceneObject& object, Vec2 position, double seconds, bool snaps = false);
// To a place in one leap of that height.
Tween JumpWorldTo(SceneObject& object, Vec2 position, float height, double seconds);
Tween ScaleTo(SceneObject& object, Vec2 scale, double seconds);
inline Tween ScaleTo(SceneObject& object, float scale, double seconds) {
  return ScaleTo(object, {scale, scale}, seconds);
}
Tween TurnTo(SceneObject& object, float degrees, double seconds);
// Swings out by that much and back again.
Tween PunchScale(SceneObject& object, float by, double seconds, int swings = 5);
Tween PunchPosition(SceneObject& object, Vec2 by, double seconds, int swings = 5);
Tween PunchRotation(SceneObject& object, float degrees, double seconds, int swings = 5);

// All motions of a run.
class Tweens {
 public:
  Tweens();
  // Those of this target; of everything below it too when asked.
  void Kill(const Entity& target, bool toTheirEnd = false);
  size_t Count() const { return running.size(); }

 private:
  friend class Tween;
  friend class Sequence;
  void Advance();
  std::vector<std::shared_ptr<Tween::State>> running;
};
