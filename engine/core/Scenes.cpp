/*
 * Changes which scenes stand on the stage and tells listeners of it. Every change is queued with
 * `Stage::AfterFrame`, so no scene goes while the frame's callbacks still run in it. `make` fills
 * a sleeping scene, `Replace` or `LoadOver` begins it, and then `onLoaded` is raised before
 * `onChanged`.
 */
#include "engine/core/Scenes.h"

#include "engine/core/Run.h"
#include "engine/core/Stage.h"

const std::string& Scenes::NameOf(int number) const {
  static const std::string none;
  return number >= 0 && size_t(number) < names.size() ? names[number] : none;
}

void Scenes::Replace(SceneObject& top) {
  auto& stage = Of<Stage>();
  std::string before = Current();
  // A scene that still waits to begin isn't active, so it stays. The list is a copy, which lets
  // `RemoveScene` change the stage's own inside the loop.
  for (auto& old : stage.Scenes())
    if (old && old != &top && old->IsActive()) stage.RemoveScene(*old);
  stage.Begin(top);
  onLoaded(top.Name());
  onChanged(before, top.Name());
}

void Scenes::Load(std::string_view name) {
  Of<Stage>().AfterFrame([this, name = std::string(name)] {
    if (SceneObject* top = make(name)) Replace(*top);
  });
}

std::shared_ptr<Scenes::Loading> Scenes::LoadInBackground(std::string_view name) {
  auto loading = std::make_shared<Loading>();
  Of<Stage>().AfterFrame([this, loading, name = std::string(name)] { loading->top = make(name); });
  return loading;
}

void Scenes::Loading::Activate() {
  // Takes the scene as it is now: called before `IsDone`, this holds null and changes nothing.
  Of<Stage>().AfterFrame([top = top] {
    if (top) Of<Scenes>().Replace(*top);
  });
}

void Scenes::LoadOver(std::string_view name) {
  Of<Stage>().AfterFrame([this, name = std::string(name)] {
    SceneObject* top = make(name);
    if (!top) return;
    std::string before = Current();
    Of<Stage>().Begin(*top);
    onLoaded(name);
    onChanged(before, name);
  });
}

void Scenes::Unload(std::string_view name) {
  Of<Stage>().AfterFrame([this, name = std::string(name)] {
    std::string before = Current();
    for (auto& top : Of<Stage>().Scenes())
      if (top && top->Name() == name) Of<Stage>().RemoveScene(*top);
    // Taking away a scene laid over or under the current one raises no event.
    if (Current() != before) onChanged(before, Current());
  });
}

const std::string& Scenes::Current() const {
  return Of<Stage>().Scene().Name();
}

int Scenes::CurrentNumber() const {
  for (size_t i = 0; i < names.size(); ++i)
    if (names[i] == Current()) return int(i);
  return -1;
}

bool Scenes::IsLoaded(std::string_view name) const {
  for (auto& top : Of<Stage>().Scenes())
    if (top->Name() == name && top->IsActive()) return true;
  return false;
}
