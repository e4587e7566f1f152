#pragma once

#include "engine/input/Input.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Visual.h"

// A short message that slides in from above over whatever the player is doing. Nothing is darkened, and the
// dice below can be rolled on. It can be read, and goes by itself or with a swipe. However many there are,
// one is seen at a time, in the order in which they came.
//
//   <template name="InGameNotification">
//     <object size="1004 168" anchor="top" pos="0 260">
//       <component type="Banner"/><component type="InGameNotificationUI"/>
//
//   auto banner = Of<Templates>().Copy<InGameNotificationUI>("InGameNotification", Banner::Queue());
class Banner : public Component, public DragHandler {
 public:
  // Where all of them stand and wait for their turn.
  static SceneObject& Queue();

  // What it says is new: it stays as long again.
  void Refresh();
  void Close();
  Event<> onGone;

  double stays = 4;  // seconds
  OPTIONAL_FIELDS(stays)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;
  void OnDrag(const Pointer& pointer) override;
  void SlideIn();
  void FindPlace();
  void SlideOut();
  void SlideTo(float y, Ease ease);
  void Leave() { Object().Destroy(); }

  Tween slide;
  Ref<Fader> fader;
  bool isSeen = false, isLeaving = false, isInMatch = false;
};
