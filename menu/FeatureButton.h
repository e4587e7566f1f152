#pragma once

#include "engine/core/Operation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

// <feature name="btnDailyGoals" mood="violet" icon="icons/goals" term="home.goals"/>: a way into a feature,
// with its word below and a badge that says how much there is to take.
class FeatureButton : public Component {
 public:
  // 0 for no badge. What has one also moves now and then, and so does what `calls` without one.
  void SetBadge(int count, bool calls = false);
  // Instead of its word: a countdown, how far the player has come.
  void SetLabel(const std::string& text);
  void ResetLabel();
  Event<>& OnClick() { return Get<Button>()->onClick; }

 private:
  friend struct FeatureBuilder;
  Ref<SceneObject> badge;
  Ref<::Text> label, count;
  Ref<Animator> icon;
  std::string term;
  bool isCalling = false;
};

// What a room says of itself on the home screen, and the way into it. It stands on the room's own button
// there, so that the home screen knows none of them:
//
//   <feature name="btnSpinWheel" icon="icons/wheel"><component type="SpinWheelButton"/></feature>
class HomeFeature : public Component {
 public:
  virtual void Open() = 0;
  // When the player comes home, or back to a connection.
  virtual void AskForNews() {}

 protected:
  // Once a second, also while it is hidden: whether it is there at all, its badge and its word.
  virtual void ShowNews() = 0;
  FeatureButton& Own() const { return *Get<FeatureButton>(); }
  // Whether nobody knows what there is to take: without a connection, or before the server has told. Then
  // nothing is shown.
  bool IsInTheDark(bool isTold = true);

 private:
  void OnCreate() override;
};
