#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "engine/core/Component.h"

// Where an object is in its parent. Its reference point is its pivot: places of children and of points inside
// it are measured from there. World objects have a parent without size, so only `position` matters.
struct Placement {
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};  // parts of the parent's rectangle that it holds on to
  Vec2 pivot{0.5f, 0.5f};
  Vec2 position;       // of the pivot, from the anchors
  Vec2 size;           // added to the distance between the anchors
  float rotation = 0;  // degrees, counter-clockwise
  Vec2 scale{1, 1};
  bool operator==(const Placement&) const = default;
};

// Which objects a search sees.
enum class Look { Shown, All };

// One thing in a scene: a name, a place, components, and children in their order.
class SceneObject final : public Entity {
 public:
  // A new one, shown, as the last child of the parent.
  static SceneObject* Make(SceneObject& parent, std::string name);
  ~SceneObject() override;

  std::string Description() const override { return Path(); }
  const std::string& Name() const { return name; }
  void SetName(std::string name);
  // Whether it is that template or a copy of it, whose name ends in "(Clone)".
  bool Is(std::string_view templateName) const;
  // The names from the scene's top down to it.
  std::string Path() const;

  // The tree. Searches see hidden objects too where nothing else is said.
  SceneObject* Parent() const { return parent; }
  size_t ChildCount() const;
  SceneObject* Child(size_t index) const;
  std::vector<Ref<SceneObject>> Children() const;
  // By name, "panel/title" by path; null when there is none.
  SceneObject* Find(std::string_view path) const;
  // By name at any depth.
  SceneObject* FindBelow(std::string_view name, Look look = Look::All) const;
  bool IsBelow(const SceneObject& other) const;
  int Index() const;
  void SetIndex(int index);
  void SetFirst() { SetIndex(0); }
  void SetLast();
  // Moves it and what is below it: it stays where it is on the screen, or keeps its place in the parent.
  enum class Keep { OnScreen, InParent };
  void SetParent(SceneObject& parent, Keep keep = Keep::OnScreen);

  // Components.
  template <class T>
  T& Add() {
    auto made = std::make_shared<T>();
    T& added = *made;
    Attach(std::move(made));
    return added;
  }
  Component& Attach(std::shared_ptr<Component> component);
  template <class T>
  T* Get() const {
    for (auto& c : components)
      if (auto t = dynamic_cast<T*>(c.get())) return t;
    return nullptr;
  }
  template <class T>
  T* GetBelow(Look look = Look::All) const {
    T* found = nullptr;
    Visit(look, [&](Component& c) { return !(found = dynamic_cast<T*>(&c)); });
    return found;
  }
  template <class T>
  std::vector<Ref<T>> AllBelow(Look look = Look::All) const {
    std::vector<Ref<T>> found;
    Visit(look, [&](Component& c) {
      if (auto t = dynamic_cast<T*>(&c)) found.push_back(t);
      return true;
    });
    return found;
  }
  template <class T>
  T* GetAbove() const {
    for (auto o = this; o; o = o->parent)
      if (auto t = o->Get<T>()) return t;
    return nullptr;
  }
  const std::vector<std::shared_ptr<Component>>& Components() const { return components; }

  // Showing.
  void SetShown(bool shown);
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  bool IsShown() const { return shown; }
  // Shown with all its parents, in a scene that runs.
  bool IsActive() const { return active; }

  // The end: at once, at the end of the frame (until then it still counts as a child), or after a delay.
  void DestroyNow();
  void Destroy();
  void Destroy(double afterSeconds);
  // It stays for the whole run, whatever scene comes.
  void KeepAcrossScenes();

  // The place.
  const Placement& Place() const { return place; }
  void SetPlace(const Placement& place);
  Vec2 Position() const { return place.position; }  // from its anchors
  void SetPosition(Vec2 position);
  Vec2 LocalPosition() const;  // from the parent's pivot
  void SetLocalPosition(Vec2 position);
  Vec2 WorldPosition() const { return ToWorld({}); }
  void SetWorldPosition(Vec2 position);
  float Rotation() const { return place.rotation; }
  void SetRotation(float degrees);
  Vec2 Scale() const { return place.scale; }
  void SetScale(Vec2 scale);
  void SetScale(float scale) { SetScale({scale, scale}); }
  Vec2 Size() const { return Bounds().Size(); }
  void SetSize(Vec2 size);  // whatever its anchors
  void SetPivot(Vec2 pivot);
  // Its rectangle, from its own pivot.
  Rect Bounds() const;
  Affine InParent() const;
  Affine InWorld() const;
  Vec2 ToWorld(Vec2 inside) const { return InWorld() * inside; }
  Vec2 FromWorld(Vec2 world) const { return InWorld().Inverse() * world; }

  // The top of a template's copy: names inside it belong to that template alone.
  bool isCopy = false;
  // Whether it turns round with the direction of the language: set by templates.
  bool mirrors = false;
  void MirrorPlace();
  // Below this one places are counted in units of the world and seen through a camera, not on the screen.
  bool beginsWorld = false;

 private:
  friend class Stage;
  friend class Component;
  friend class Templates;

  explicit SceneObject(std::string name);
  static std::shared_ptr<SceneObject> MakeTop(std::string name);
  void Visit(Look look, const std::function<bool(Component&)>& visitor) const;
  bool VisitBelow(Look look, const std::function<bool(Component&)>& visitor) const;
  Vec2 AnchorPoint() const;
  void UpdateActive(bool parentActive);
  void Wake(Component& component);
  void Rest(Component& component);
  void End(Component& component);
  void EndAll();
  void Changed();
  template <class T>
  void Set(T& part, const T& to);

  std::string name;
  SceneObject* parent = nullptr;
  std::vector<std::shared_ptr<SceneObject>> children;
  std::vector<std::shared_ptr<Component>> components;
  Placement place;
  bool shown = true, active = false, ending = false;
};

template <class T>
T* Component::Get() const {
  return object->Get<T>();
}
