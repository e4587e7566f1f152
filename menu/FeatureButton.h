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
