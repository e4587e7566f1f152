#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Visual.h"

// Darkens the screen but for one place, and only what lies there can be tapped. The dark comes and goes
// softly.
class Spotlight : public Visual {
 public:
  // Under a popup's own shade a soft one is enough, and what it says stays legible.
  static constexpr float kDark = 0.72f, kSoft = 0.42f;

  void Light(Rect place, float dark);  // on the screen
  void GoOut() { isOn = false; }
  void Draw(Canvas& canvas, const DrawPlace& view) const override;
  bool Touches(Vec2 point) const override { return isOn && !lit.Contains(point); }
  TEMPLATE_FIELDS_BESIDE(Visual, frame)

 private:
  void OnFrame() override;

  bool isOn = false;
  Rect lit;  // from the object's pivot
  Ref<SceneObject> frame;
};
