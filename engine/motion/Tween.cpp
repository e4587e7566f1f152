/*
 * Moves values of objects over time. A Tween is a handle to a shared State, which its constructor
 * puts on the list in Tweens; Advance goes through that list and has each due State work out its
 * part from 0 to 1, bend it with Eased and pass it to the function that sets the value. A Sequence
 * wraps a Tween whose function moves the parts by its own time. The ready-made motions at the end
 * are built from these pieces.
 */
#include "engine/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"

namespace {

constexpr float kPi = 3.14159265f;
constexpr double kCalm = 0.25;  // seconds; what swings faster needs every frame

// Four arcs of one parabola. Since 7.5625 is 2.75 squared, the first reaches 1 at t = 1 / 2.75;
// the others dip to 0.75, 0.9375 and 0.984375 and come back to 1.
float OutBounce(float t) {
  if (t < 1 / 2.75f) return 7.5625f * t * t;
  if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, 7.5625f * t * t + 0.75f;
  if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, 7.5625f * t * t + 0.9375f;
  return t -= 2.625f / 2.75f, 7.5625f * t * t + 0.984375f;
}

// The curves that speed up; the others are these turned round or put together.
enum class Curve { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

float In(Curve curve, float t, float strength) {
  switch (curve) {
    case Curve::Sine:
      return 1 - std::cos(t * kPi / 2);
    case Curve::Quad:
      return t * t;
    case Curve::Cubic:
      return t * t * t;
    case Curve::Quart:
      return t * t * t * t;
    case Curve::Quint:
      return t * t * t * t * t;
    case Curve::Expo:
      return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
    case Curve::Circ:
      return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case Curve::Back:
      // Goes below 0 on its way: at 0.5 with a strength of 1.70158 it is about -0.088. What sets
      // the value must bear parts outside 0 to 1.
      return t * t * ((strength + 1) * t - strength);
    case Curve::Elastic:
      return t <= 0 || t >= 1 ? t
                              : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * kPi / 0.3f);
    case Curve::Bounce:
      return 1 - OutBounce(1 - t);
  }
  return t;
}

}  // namespace

float Eased(Ease ease, float t, float strength) {
  if (ease == Ease::Linear) return t;
  if (ease == Ease::Flash) {
    // Between the ends and back as often as asked; an odd number of blinks ends at the far end.
    float blinks = std::max(1.f, std::floor(strength)), phase = t * blinks;
    float within = phase - std::floor(phase);
    if (t >= 1) return int(blinks) % 2;
    return int(phase) % 2 ? 1 - within : within;
  }
  // Relies on both enums keeping their order, with In, Out and InOut for each curve: OutBack is
  // 23, so the index is 22, the curve 22 / 3 = 7, Back, and 22 % 3 = 1 picks Out.
  int index = int(ease) - 1;
  auto curve = Curve(index / 3);
  switch (index % 3) {
    case 0:
      return In(curve, t, strength);
    case 1:
      return 1 - In(curve, 1 - t, strength);
    default:
      return t < 0.5f ? In(curve, 2 * t, strength) / 2 : 1 - In(curve, 2 - 2 * t, strength) / 2;
  }
}

struct Tween::State {
  Ref<Entity> target;
  std::function<Apply()> begin;
  Apply apply;
  double startsAt = 0, seconds = 0;
  Ease ease = Ease::OutQuad;
  float strength = 1.70158f;
  int repeats = 1, beats = 0;
  bool returns = false, reversed = false, done = false, inSequence = false;
  std::vector<std::function<void()>> onDone;

  double EndsAt() const { return repeats < 0 ? HUGE_VAL : startsAt + seconds * repeats; }
  // Moves it to that moment of its own time; true when that is its end.
  bool MoveTo(double now) {
    if (now < startsAt) return false;
    // Read here and not when the Tween was made, so a delayed one starts from where its target is
    // by then.
    if (!apply) apply = begin();
    bool atEnd = now >= EndsAt();
    double laps = seconds > 0 ? (now - startsAt) / seconds : repeats;
    float part = atEnd ? 1 : float(laps - std::floor(laps));
    // At the end `laps` would count one too many and turn a returning motion the wrong way. Runs
    // of 0.5 s that return are, after 0.7 s, in lap 1 at 0.4, which becomes 0.6.
    int lap = atEnd ? repeats - 1 : int(laps);
    if (returns && lap % 2) part = 1 - part;
    float eased = Eased(ease, part, strength);
    apply(reversed ? 1 - eased : eased);
    return atEnd;
  }
  void Finish() {
    // Marked first and the list emptied, so a callback that kills this motion can't start the
    // calls again.
    done = true;
    for (auto& call : std::exchange(onDone, {})) call();
  }
};

Tween::Tween(Entity& target, double seconds, std::function<Apply()> begin)
    : state(std::make_shared<State>()) {
  state->target = &target;
  state->begin = std::move(begin);
  state->seconds = std::max(0., seconds);
  state->startsAt = Of<Stage>().Time();
  // The list shares the state, so the motion runs on when the caller drops the Tween.
  Of<Tweens>().running.push_back(state);
}

Tween& Tween::With(Ease ease, float strength) {
  state->ease = ease;
  state->strength = strength;
  return *this;
}
Tween& Tween::After(double delay) {
  state->startsAt += delay;
  return *this;
}
Tween& Tween::Repeat(int times, bool returns) {
  state->repeats = times == 0 ? 1 : times;
  state->returns = returns;
  if (times < 0 && state->seconds >= kCalm) state->beats = std::max(1, state->beats);
  return *this;
}
Tween& Tween::OnBeat(int every) {
  state->beats = every;
  return *this;
}
Tween& Tween::From() {
  state->reversed = true;
  // Begins at once, even with a delay, so that the target waits at the given value; its present
  // value becomes the end.
  state->apply = state->begin();
  state->apply(1);
  return *this;
}
Tween& Tween::OnDone(std::function<void()> call) {
  state->onDone.push_back(std::move(call));
  return *this;
}
bool Tween::IsDone() const {
  return !state || state->done;
}

void Tween::Kill(bool toItsEnd) const {
  if (IsDone()) return;
  if (toItsEnd && state->target && state->repeats > 0) {
    state->MoveTo(state->startsAt + state->seconds * state->repeats);
    state->Finish();
  }
  state->done = true;
}

Tweens::Tweens() {
  Of<Stage>().At(Phase::Motion, [this] { Advance(); });
}

void Tweens::Advance() {
  double now = Of<Stage>().Time();
  // Callbacks may begin new ones, which take their first step in the next frame.
  size_t count = running.size();
  for (size_t i = 0; i < count; ++i) {
    // A copy of the pointer, as a callback that starts a motion may move the list's memory.
    auto tween = running[i];
    if (tween->done || tween->inSequence) continue;
    // The first step and the last don't wait for a beat, so it begins and ends on time.
    bool rests = tween->beats > 0 && !Of<Stage>().IsBeat(tween->beats) && now < tween->EndsAt();
    if (rests && tween->apply) continue;
    Entity* target = tween->target.get();
    bool fine = target && Run::Current().Guard("a motion", target, [&] {
      if (tween->MoveTo(now) && !tween->done) tween->Finish();
    });
    if (!fine) tween->done = true;
  }
  std::erase_if(running, [](auto& t) { return t->done || t->inSequence; });
}

void Tweens::Kill(const Entity& target, bool toTheirEnd) {
  // Goes over a copy, since OnDone calls may add motions. The parts of a sequence are left to the
  // whole.
  for (auto& state : std::vector(running))
    if (state->target == &target && !state->inSequence) {
      Tween tween;
      tween.state = state;
      tween.Kill(toTheirEnd);
    }
}

Sequence::Sequence(Entity& target) : whole(target, 0, [] { return [](float) {}; }) {
  whole.state->ease = Ease::Linear;
  // Its parts are moved by its own time, so that it can repeat and be killed as one.
  parts = std::make_shared<std::vector<std::shared_ptr<Tween::State>>>();
  // The state owns this function, so a shared pointer back to it would keep both alive for ever.
  whole.state->begin = [parts = parts, state = std::weak_ptr(whole.state)] {
    return [parts, state, before = -1.](float part) mutable {
      auto whole = state.lock();
      if (!whole) return;
      double now = part * whole->seconds;
      // Time that runs backwards means a new lap: from 1.9 to 0.1 in a sequence of 2 s. The parts
      // are then made ready to run again.
      bool again = now < before;
      before = now;
      for (auto& p : *parts) {
        if (again) p->done = false;
        if (p->done || now < p->startsAt) continue;
        if (!p->target) {
          p->done = true;
        } else if (p->MoveTo(now)) {
          p->done = true;
          // Copied, not emptied as in Finish, because a repeated sequence calls them in each lap.
          for (auto& call : std::vector(p->onDone)) call();
        }
      }
    };
  };
}

Sequence& Sequence::At(double seconds, Tween tween) {
  auto& part = *tween.state;
  // Needs a tween made in this same frame, as its start is compared with the present time. Added
  // at 0.5 with After(0.2) and 0.3 s long, it starts at 0.7 and the end moves to 1.
  double delay = part.startsAt - Of<Stage>().Time();  // one that was given with After
  part.inSequence = true;
  part.startsAt = seconds + delay;
  last = seconds;
  end = std::max(end, part.startsAt + part.seconds * std::max(1, part.repeats));
  whole.state->seconds = end;
  parts->push_back(tween.state);
  return *this;
}

Sequence& Sequence::Then(Tween tween) {
  return At(end, std::move(tween));
}
Sequence& Sequence::Beside(Tween tween) {
  return At(last, std::move(tween));
}

Sequence& Sequence::Wait(double seconds) {
  whole.state->seconds = end += seconds;
  return *this;
}

Sequence& Sequence::Call(std::function<void()> call) {
  // Takes no time, so it is done as soon as the sequence reaches it; the target has to exist when
  // this is called.
  Tween nothing(*whole.state->target, 0, [] { return [](float) {}; });
  return Then(nothing.OnDone(std::move(call)));
}

namespace {

// From what the object answers to another value of it.
template <class T>
Tween Change(SceneObject& o, T (SceneObject::*get)() const, void (SceneObject::*set)(T), T to,
             double seconds) {
  // The plain reference holds because Advance, Kill and Sequence look whether the target still
  // stands before they move it.
  return Tween(o, std::function([&o, get] { return (o.*get)(); }),
               std::function([&o, set](T v) { (o.*set)(v); }), to, seconds);
}

Tween Move(SceneObject& o, Vec2 (SceneObject::*get)() const, void (SceneObject::*set)(Vec2), Vec2 to,
           double seconds, bool snaps) {
  if (!snaps) return Change(o, get, set, to, seconds);
  return Tween(o, std::function([&o, get] { return (o.*get)(); }), std::function([&o, set](Vec2 v) {
                 (o.*set)({std::round(v.x), std::round(v.y)});
               }),
               to, seconds);
}

}  // namespace

Tween MoveTo(SceneObject& o, Vec2 to, double seconds, bool snaps) {
  return Move(o, &SceneObject::Position, &SceneObject::SetPosition, to, seconds, snaps);
}
Tween MoveLocalTo(SceneObject& o, Vec2 to, double seconds, bool snaps) {
  return Move(o, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, to, seconds, snaps);
}
Tween MoveWorldTo(SceneObject& o, Vec2 to, double seconds, bool snaps) {
  return Move(o, &SceneObject::WorldPosition, &SceneObject::SetWorldPosition, to, seconds, snaps);
}
Tween ScaleTo(SceneObject& o, Vec2 to, double seconds) {
  return Change<Vec2>(o, &SceneObject::Scale, &SceneObject::SetScale, to, seconds);
}
Tween TurnTo(SceneObject& o, float to, double seconds) {
  return Change(o, &SceneObject::Rotation, &SceneObject::SetRotation, to, seconds);
}

Tween JumpWorldTo(SceneObject& o, Vec2 to, float height, double seconds) {
  return Tween(o, seconds, [&o, to, height] {
    // The factor 4 * part * (1 - part) is 0 at both ends and 1 in the middle: a height of 50 adds
    // 37.5 at a quarter.
    return [&o, from = o.WorldPosition(), to, height](float part) {
      o.SetWorldPosition(Between(from, to, part) + Vec2{0, height * 4 * part * (1 - part)});
    };
  });
}

namespace {

enum class Swinging { Scale, Position, Rotation };
struct Punches {
  std::map<std::pair<const SceneObject*, Swinging>, Tween> running;
};

// Swings that die away. What still swings comes to rest first, or it would never find back.
template <class T, class Get, class Set>
Tween Punch(SceneObject& o, Swinging what, Get get, Set set, T by, double seconds, int swings) {
  auto& running = Of<Punches>().running;
  // Brought to its end first, so that `rest` below is where the object belongs and not somewhere
  // in a swing.
  if (auto last = running.find({&o, what}); last != running.end()) last->second.Kill(true);
  std::erase_if(running, [](auto& punch) { return punch.second.IsDone(); });
  Tween tween(o, seconds, [=, &o] {
    // The sine makes `swings` half waves, and 1 - part lets them fade to the resting value. With 5
    // swings, part 0.1 is the first peak, at 0.9 of `by`.
    return [=, &o, rest = (o.*get)()](float part) {
      (o.*set)(rest + by * (std::sin(part * kPi * float(swings)) * (1 - part)));
    };
  });
  return running.insert_or_assign({&o, what}, tween.With(Ease::Linear)).first->second;
}

}  // namespace

Tween PunchScale(SceneObject& o, float by, double seconds, int swings) {
  return Punch(o, Swinging::Scale, &SceneObject::Scale,
               static_cast<void (SceneObject::*)(Vec2)>(&SceneObject::SetScale), Vec2{by, by}, seconds,
               swings);
}
Tween PunchPosition(SceneObject& o, Vec2 by, double seconds, int swings) {
  return Punch(o, Swinging::Position, &SceneObject::Position, &SceneObject::SetPosition, by, seconds, swings);
}
Tween PunchRotation(SceneObject& o, float by, double seconds, int swings) {
  return Punch(o, Swinging::Rotation, &SceneObject::Rotation, &SceneObject::SetRotation, by, seconds, swings);
}
