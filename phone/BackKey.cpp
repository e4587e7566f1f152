#include "phone/BackKey.h"

#include "engine/core/Stage.h"
#include "engine/input/Input.h"

// Asks before anything in a scene can.
BackKey::BackKey() {
  Of<Stage>().At(Phase::Input, [this] {
    if (page && Of<Input>().TakeBack()) pressed();
  });
}

void BackKey::KeepFor(Component& of, std::function<void()> call) {
  page = &of;
  pressed = std::move(call);
}
