#pragma once

#include <deque>

#include "engine/core/Singleton.h"
#include "engine/input/Input.h"
#include "engine/ui/World.h"

// The camera over a city: one finger moves it, and it glides on; two fingers bring it nearer, a little too
// near as long as they pull. Where the screen has another shape than the city's picture, the sea around it
// fills the rest, and no more of it can be seen.
class TouchGestureController : public Component {
 public:
  // The size of the picture, its middle at 0 0, and where the camera begins. It can always go so far out that
  // the whole picture is seen.
  void SetCameraParameters(float width, float height, float curZoomSize, float maxZoomSize,
                           Vec2 cameraPosition);
  // The zoom that shows all of it on this screen.
  float WholeMap() const;
  // Glides there. Fingers do nothing meanwhile.
  Routine AnimateCameraTo(Vec2 target, float targetZoom);

  float minZoom = 11, maxZoom = 24;
  float dragSpeedAfterRelease = 0.2f;  // units a second for each pixel of the last few frames
  OPTIONAL_FIELDS(minZoom, maxZoom, dragSpeedAfterRelease)

 private:
  enum class GestureState { Idle, Drag, Zoom };

  void OnCreate() override { targetCamera = Get<Camera>(); }
  void OnLateFrame() override;
  void SpringBack();
  void HandleZoom(float pinch, Vec2 center);
  void HandleDrag(const Pointer& pointer);
  Routine MoveTowards(Vec2 direction, float speed);
  // What of it lies within the bounds.
  void Look(Vec2 at, float zoom);

  Ref<Camera> targetCamera;
  Vec2 screen;  // its shape when it was looked at last
  float mapWidth = 27, mapHeight = 48;
  GestureState curGestureState = GestureState::Idle;
  Vec2 offset;  // the place in the world that the finger holds
  std::deque<Vec2> lastMousePositions;
  bool isAnimatingCamera = false;
  Routine glide;
};
