/*
 * Sorts the screen into one of five shapes and adapts objects to it. The controller compares the
 * stage's size with the last one on each frame and raises its event only when the shape changes.
 * The components below have subscribed to that event on creation, and then set the value for the
 * new shape or their usual one. They supply just the reading and writing of one property; the
 * choice is made in ResponsiveParentClass.
 */
#include "app/spare/ResponsiveController.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Layout.h"
#include "engine/ui/World.h"

COMPONENT(ResponsiveController);

ScreenRatio ResponsiveController::RatioOf(Vec2 screen) {
  auto [shortSide, longSide] = std::minmax(screen.x, screen.y);
  // The ratio in tenths, cut off: 1920 by 1080 gives 17 and so Ratio16x9, 2340 by 1080 gives 21
  // and so Ratio18x9. A side of 0 counts as 17, which avoids a division by zero.
  int tenfold = shortSide > 0 ? int(longSide / shortSide * 10) : 17;
  if (tenfold > 22) return ScreenRatio::Ratio21x9;
  if (tenfold >= 20) return ScreenRatio::Ratio18x9;
  if (tenfold >= 17) return ScreenRatio::Ratio16x9;
  return tenfold >= 13 ? ScreenRatio::Ratio4x3 : ScreenRatio::Ratio1x1;
}

void ResponsiveController::CheckScreenRatio() {
  lastScreenSize = Of<Stage>().ScreenSize();
  screenRatio = RatioOf(lastScreenSize);
}

void ResponsiveController::OnFrame() {
  if (Of<Stage>().ScreenSize() == lastScreenSize) return;
  ScreenRatio before = screenRatio;
  CheckScreenRatio();
  // The new size has been noted by now, so a resize within the same shape passes silently and
  // isn't examined again.
  if (screenRatio == before) return;
  Log::Info("Changed Screen Ratio");
  onChangeScreenResolution();
}

namespace {

struct ResponsiveByAnchoredPosition : ResponsiveParentClass<Vec2> {
  Vec2 Value() const override { return Object().Position(); }
  void SetValue(const Vec2& position) override { Object().SetPosition(position); }
};

struct ResponsiveByPosition : ResponsiveParentClass<Vec2> {
  Vec2 Value() const override { return Object().LocalPosition(); }
  void SetValue(const Vec2& position) override { Object().SetLocalPosition(position); }
};

struct ResponsiveByScale : ResponsiveParentClass<Vec2> {
  Vec2 Value() const override { return Object().Scale(); }
  void SetValue(const Vec2& scale) override { Object().SetScale(scale); }
};

// Belongs on an object with a Camera, which is read as soon as the component is created.
struct ResponsiveByCameraSize : ResponsiveParentClass<float> {
  float Value() const override { return Get<Camera>()->Size(); }
  void SetValue(const float& size) override { Get<Camera>()->SetSize(size); }
};

struct ResponsiveByAspectRatioFitter : ResponsiveParentClass<float> {
  float Value() const override { return Get<AspectFitter>()->ratio; }
  void SetValue(const float& ratio) override {
    Get<AspectFitter>()->ratio = ratio;
    // `ratio` is a plain field, so the stage has to be told of the change separately.
    Of<Stage>().Changed();
  }
};

}  // namespace

COMPONENT(ResponsiveByAnchoredPosition);
COMPONENT(ResponsiveByPosition);
COMPONENT(ResponsiveByScale);
COMPONENT(ResponsiveByCameraSize);
COMPONENT(ResponsiveByAspectRatioFitter);
