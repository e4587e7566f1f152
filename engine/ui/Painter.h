#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/Visual.h"

// Puts all that can be seen in the order in which it is drawn, draws it, and finds what lies under a finger.
class Painter {
 public:
  Painter();
  // What lies foremost at a point of the screen and catches taps; null when nothing does.
  Visual* At(Vec2 screen);
  // Where a finger can tap the object now, in its middle; none while it is hidden, faded or covered. The
  // place may lie outside the screen.
  std::optional<Vec2> PlaceToTap(const SceneObject& object);
  // The part of the screen where the object, or what lies in it, takes taps.
  Rect Reach(const SceneObject& object);
  // From the object's pivot to the screen, through the camera when it stands in a world.
  static Affine ToScreen(const SceneObject& object);

  // All that is drawn, from the back to the front, each with the part of the screen that masks leave it.
  struct Seen {
    Ref<Visual> visual;
    DrawPlace view;
    Rect within;
    bool touchable;
  };
  std::vector<Seen> All();

  // Hides it. It is seen fading for a moment yet, though nothing of it lives or can be touched any more.
  void FadeAway(SceneObject& object);

  // Draws the whole screen.
  void Draw(Canvas& canvas);
  // The same as a PNG of that width.
  std::string Picture(int width = 720);

 private:
  struct Item {
    Ref<Visual> visual;
    DrawPlace view;
    int order, clip;
    bool touchable;
  };
  // The rectangle that a mask leaves; inside another one when that has an index.
  struct Clip {
    Affine toScreen;
    Rect bounds;
    int around;
  };
  struct Around {
    Affine toScreen;
    float opacity = 1;
    int order = 0, clip = -1;
    bool touchable = true, isLeaving = false;
  };
  void Collect();
  void Add(const SceneObject& object, Around around);
  void ThinVeils();
  Rect Bounds(int clip) const;
  bool IsInside(int clip, Vec2 screen) const;

  std::vector<Item> items;
  std::vector<Clip> clips;
  long collectedAt = -1;
  Ref<SceneObject> leaving;
  double leftAt = 0;
};
