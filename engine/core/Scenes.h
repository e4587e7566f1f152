#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/core/SceneObject.h"

// Changes scenes. What is in one comes from the template of its name.
class Scenes {
 public:
  // Adds a scene to the stage and fills it; null when there is none of that name. The templates set it.
  std::function<SceneObject*(const std::string& name)> make;
  // The scenes by number.
  void SetNames(std::vector<std::string> names) { this->names = std::move(names); }
  const std::string& NameOf(int number) const;

  // After the current frame has ended, the old scenes get their last callbacks and go, and then the new scene
  // begins.
  void Load(std::string_view name);
  void Load(int number) { Load(NameOf(number)); }

  // Makes a scene ready without showing it. Whoever waits for it goes on when it can begin; `Activate` then
  // changes to it as `Load` does.
  class Loading {
   public:
    bool IsDone() const { return top != nullptr; }
    float Progress() const { return IsDone() ? 1 : 0.5f; }
    void Activate();

   private:
    friend class Scenes;
    Ref<SceneObject> top;
  };
  std::shared_ptr<Loading> LoadInBackground(std::string_view name);

  // Lays a second scene over those that stand, and takes it away again.
  void LoadOver(std::string_view name);
  void Unload(std::string_view name);

  // The scene that new things belong to: its name, and its number or -1.
  const std::string& Current() const;
  int CurrentNumber() const;
  bool IsLoaded(std::string_view name) const;

  Event<std::string> onLoaded;
  Event<std::string, std::string> onChanged;  // from, to

 private:
  void Replace(SceneObject& top);

  std::vector<std::string> names;
};
