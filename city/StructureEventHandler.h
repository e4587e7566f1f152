#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"

// Makes a structure of the city tappable, whatever of it shows.
class StructureEventHandler : public Component, public TapHandler {
 public:
  Event<> onClickStructure;

 private:
  void OnCreate() override {
    for (auto& picture : Object().AllBelow<Image>(Look::All)) picture->SetCatchesTaps(true);
  }
  void OnTap(const Pointer&) override { onClickStructure(); }
};
