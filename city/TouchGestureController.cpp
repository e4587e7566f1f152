/*
 * Moves and zooms the camera over the city's map by fingers, wheel or a programmed flight. Each
 * late frame picks one gesture, and a released drag goes on as a glide. All movement passes
 * through Look, which keeps the view within its bounds. `isAnimatingCamera` holds gestures off
 * during a flight, and a new drag, zoom or flight stops the glide, so that two movements don't
 * pull at once.
 */
#include "city/TouchGestureController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(TouchGestureController);

namespace {
constexpr size_t MAX_LAST_MOUSE_POSITIONS = 5;
constexpr double kGlide = 1, kFlight = 2;  // seconds
constexpr float kWorthAll = 5;             // units of the world; a shorter flight takes less
constexpr float kElastic = 0.9f;           // of `minZoom`: so near two fingers can pull it
constexpr float kSpring = 10, kThere = 0.02f;
}  // namespace

void TouchGestureController::SetCameraParameters(float width, float height, float curZoomSize,
                                                 float maxZoomSize, Vec2 cameraPosition) {
  mapWidth = width;
  mapHeight = height;
  maxZoom = maxZoomSize;
  Look(cameraPosition, curZoomSize);
}

float TouchGestureController::WholeMap() const {
  Vec2 size = Of<Stage>().ScreenSize();
  // Size is half the height of the view. A map 20 wide on a screen twice as high as wide needs 10
  // * 2 = 20 to show its full width, even where `maxZoom` is less.
  return std::max(maxZoom, mapWidth / 2 * size.y / size.x);
}

void TouchGestureController::Look(Vec2 at, float zoom) {
  screen = Of<Stage>().ScreenSize();
  float shape = screen.x / screen.y;
  float widest = WholeMap();
  zoom = std::clamp(zoom, std::min(minZoom * kElastic, widest), widest);
  // How far the centre may go from the middle. For a map 20 by 30, `shape` 0.5 and `widest` 20,
  // zoom 8 gives x = 10 - 4 = 6 and y = 20 - 8 = 12. At zoom 20 both are 0 and the view is
  // centred. As zoom never exceeds `widest`, neither falls below 0.
  float x = std::max(mapWidth / 2, widest * shape) - zoom * shape, y = std::max(mapHeight / 2, widest) - zoom;
  targetCamera->SetSize(zoom);
  Object().SetPosition({std::clamp(at.x, -x, x), std::clamp(at.y, -y, y)});
}

void TouchGestureController::OnLateFrame() {
  // The bounds depend on the screen's shape, so a resize or rotation applies them anew.
  if (screen != Of<Stage>().ScreenSize()) Look(Object().Position(), targetCamera->Size());
  auto& input = Of<Input>();
  auto& pointers = input.Pointers();
  bool isOverInterface = std::ranges::any_of(pointers, [&](auto& p) { return input.IsOverInterface(p); });
  bool isPinching = input.Pinch() != 1 || pointers.size() > 1;
  // The wheel turns without a finger.
  if (isPinching && pointers.empty())
    isOverInterface = input.IsOverInterface({.position = input.PinchCenter()});
  if (!isPinching) SpringBack();
  if (isAnimatingCamera || input.IsTouchBlocked() || isOverInterface) {
    curGestureState = GestureState::Idle;
  } else if (isPinching) {
    HandleZoom(input.Pinch(), input.PinchCenter());
  } else if (pointers.size() == 1) {
    HandleDrag(pointers[0]);
  } else {
    curGestureState = GestureState::Idle;
  }
}

// Once no fingers pull it.
void TouchGestureController::SpringBack() {
  float size = targetCamera->Size(), missing = minZoom - size;
  if (missing <= 0) return;
  // At 60 frames a second this closes a sixth of the gap each frame. Below 0.02 it takes the rest
  // at once, as it would otherwise only creep nearer.
  float part = missing < kThere ? 1 : std::min(1.f, kSpring * float(Of<Stage>().Delta()));
  Look(Object().Position(), size + missing * part);
}

void TouchGestureController::HandleZoom(float pinch, Vec2 center) {
  glide.Stop();
  curGestureState = GestureState::Zoom;
  // Two resting fingers still end the drag through the state set above; only the zoom is skipped.
  if (pinch == 1 || pinch <= 0) return;
  Vec2 held = targetCamera->ScreenToWorld(center);
  Look(Object().Position(), targetCamera->Size() / pinch);
  // The point under the fingers has shifted with the new size, so it can only be measured and put
  // back after the first Look.
  Look(Object().Position() + held - targetCamera->ScreenToWorld(center), targetCamera->Size());
}

void TouchGestureController::HandleDrag(const Pointer& pointer) {
  bool isDown = pointer.phase != Pointer::Phase::Ended && pointer.phase != Pointer::Phase::Cancelled;
  if (curGestureState != GestureState::Drag) {
    if (!isDown) return;
    // Also the finger that stays after two.
    glide.Stop();
    curGestureState = GestureState::Drag;
    // The spot of the map under the finger. Each later frame moves the camera until that spot is
    // under the finger again.
    offset = targetCamera->ScreenToWorld(pointer.position);
    lastMousePositions = {pointer.position};
    return;
  }
  if (isDown) {
    Look(Object().Position() + offset - targetCamera->ScreenToWorld(pointer.position), targetCamera->Size());
    if (lastMousePositions.size() == MAX_LAST_MOUSE_POSITIONS) lastMousePositions.pop_front();
    lastMousePositions.push_back(pointer.position);
    return;
  }
  curGestureState = GestureState::Idle;
  // From the newest position back to the oldest of at most five, because the camera moves against
  // the finger: a drag from x 300 to 200 sends it to the right.
  Vec2 way = lastMousePositions.front() - pointer.position;
  float length = std::hypot(way.x, way.y);
  if (length > 0) glide = MoveTowards(way * (1 / length), length * dragSpeedAfterRelease);
}

Routine TouchGestureController::MoveTowards(Vec2 direction, float speed) {
  for (double left = kGlide; left > 0; left -= Of<Stage>().Delta()) {
    co_await NextFrame();
    Vec2 before = Object().Position();
    // `left` falls from 1 to 0 and slows the glide evenly, so it covers about half of `speed`: 6
    // gives some 3 units.
    Look(before + direction * float(speed * Of<Stage>().Delta() * left), targetCamera->Size());
    if (Object().Position() == before) co_return;  // along an edge it goes on
  }
}

Routine TouchGestureController::AnimateCameraTo(Vec2 target, float targetZoom) {
  glide.Stop();
  isAnimatingCamera = true;
  Vec2 from = Object().Position();
  float size = targetCamera->Size();
  // As far as the bounds allow; who is nearly there doesn't wait.
  Look(target, targetZoom);
  Vec2 way = Object().Position() - from;
  float nearer = targetCamera->Size() - size;
  Look(from, size);
  float longest = std::max({std::abs(way.x), std::abs(way.y), std::abs(nearer)});
  // A longest change of 2.5 units takes 1 second, 5 or more take 2. With no change the loop is
  // skipped and gestures are free again at once.
  double flight = std::min(kFlight, double(longest) / kWorthAll * kFlight);
  for (double passed = 0; passed < flight;) {
    co_await NextFrame();
    passed += Of<Stage>().Delta();
    float part = Eased(Ease::InOutSine, float(std::min(1., passed / flight)));
    Look(from + way * part, size + nearer * part);
  }
  isAnimatingCamera = false;
}
