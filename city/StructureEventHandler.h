#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"

// Makes a structure of the city tappable, whatever of it shows. A finger that rests there, and two of them,
// see to the view.
class StructureEventHandler : public Component, public TapHandler {
 public:
  Event<> onClickStructure;
  // A part that has come since.
  void LetTap(SceneObject& part) {
    for (auto& picture : part.AllBelow<Image>()) picture->SetCatchesTaps(true);
  }

 private:
  void OnCreate() override { LetTap(Object()); }
  void OnFrame() override {
    if (Of<Input>().Pointers().size() > 1) severalAt = Of<Stage>().Time();
  }
  void OnTap(const Pointer& finger) override {
    constexpr double kRests = 0.25;  // seconds
    bool wasAlone = finger.beganAt > severalAt;
    if (wasAlone && Of<Stage>().Time() - finger.beganAt <= kRests) onClickStructure();
  }

  double severalAt = -1;  // when there were several fingers last
};
