#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/core/SceneObject.h"
#include "engine/template/Fields.h"

struct AnimatorPlan;

// Moves its object and what is below it as a plan from assets/animations/ says: states, each with the motions
// that belong to it, and the conditions that lead from one to another. Changes take effect in the step that
// asks for them, so the time of a state is never that of the one before it.
//
//   <animator name="Popup">
//     <state name="In" length="0.25">
//       <move what="scale" keys="0:0.6 0.25:1" ease="OutBack"/>
//       <move of="panel/icon" what="rotation" keys="0:-10 0.25:0"/>
//       <event at="0.1" name="sound" value="3"/>
//     </state>
//     <state name="Shown" loop="yes"/>
//     <go from="In" to="Shown"/>                    when In has ended
//     <go to="Out" trigger="Out"/>                  from any state
//     <go from="Shown" to="Sad" if="lost" is="1"/>  a boolean or integer
//   </animator>
//
// What can be moved: x and y (from where the object rests), scale, scaleX, scaleY, rotation, opacity (of a
// Fader, else of what is seen on the object), fill, shown. The first state is the one that it begins with.
class Animator : public Component {
 public:
  void SetTrigger(const std::string& name);
  void ResetTrigger(const std::string& name);
  void SetBool(const std::string& name, bool value) { SetInt(name, value); }
  void SetInt(const std::string& name, int value);
  int GetInt(const std::string& name) const;

  // Begins a state anew, whatever runs.
  void Play(const std::string& state, float from = 0);
  const std::string& State() const;
  // How often the state has run: 1 at its first end. It stays there when the state doesn't loop.
  float NormalizedTime() const;
  float Length(const std::string& state) const;
  bool HasTrigger(const std::string& name) const;
  float speed = 1;

  Event<std::string, float> onEvent;  // name, value
  Event<std::string> onEnter, onLeave;

  std::string plan;
  OPTIONAL_FIELDS(plan, speed)

 private:
  friend class Animators;
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override {}
  void Advance(double seconds);
  void Enter(int state, float from);
  void Follow();
  bool IsLooping() const;
  void Apply();

  std::shared_ptr<const AnimatorPlan> source;
  int state = -1;
  double time = 0;  // a loop may go on for weeks
  std::map<std::string, int> values;
  std::vector<std::string> triggers;
  std::map<const SceneObject*, Vec2> rests;
};

// The plans, read once from their files, and the step of all animators in a frame.
class Animators {
 public:
  Animators();
  void AddFolder(const std::string& folder);
  std::shared_ptr<const AnimatorPlan> Find(const std::string& name) const;
  std::vector<std::string> problems;

 private:
  friend class Animator;
  std::map<std::string, std::shared_ptr<const AnimatorPlan>> plans;
  std::vector<Ref<Animator>> all;
};

// A figure with named animations, each a state of the animator on its object.
class Character : public Component {
 public:
  void Play(const std::string& animation, bool loop = false);
  // Its pictures come from the folder of this name.
  void SetSkin(const std::string& skin);
  Event<std::string> onComplete;  // names the animation that has ended
  OPTIONAL_FIELDS(skin)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnLeft(std::string state);
  std::string playing, skin;
  bool loop = false, hasEnded = false;
};
