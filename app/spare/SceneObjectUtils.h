#pragma once

#include <string>

#include "engine/core/SceneObject.h"

// The T beside a component, made when there is none.
template <class T>
T& GetOrAddComponent(const Component& beside) {
  T* found = beside.Get<T>();
  return found ? *found : beside.Object().Add<T>();
}

// The names from the top of the scene down to the object.
inline std::string GetPath(const SceneObject& object) {
  return object.Path();
}

// The same from below the nearest parent of that name.
inline std::string GetPathUpto(const SceneObject& object, const std::string& root) {
  std::string path = object.Name();
  for (auto above = object.Parent(); above && above->Name() != root; above = above->Parent())
    path = above->Name() + "/" + path;
  return path;
}
