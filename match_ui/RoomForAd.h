#pragma once

#include "engine/core/Operation.h"
#include "engine/template/Fields.h"

// On a question whether to leave a match: an ad may lie in the middle of the screen. Then the panel is
// larger, and what stands on it keeps to its edges.
class RoomForAd : public Component {
 public:
  Event<> onAd;  // it is there
  TEMPLATE_FIELDS(panel, sizeWithAd)

 private:
  void OnCreate() override { size = panel->Size(); }
  void OnEnable() override { MakeRoom(); }
  void OnFrame() override;
  void OnDisable() override;
  void MakeRoom();
  Routine ShowAd();

  Ref<SceneObject> panel;
  Vec2 size, sizeWithAd;
  bool isCovered = false;
};
