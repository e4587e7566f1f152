#pragma once

#include <deque>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/template/Fields.h"

// Keeps objects that are made and put away often.
class ObjectPool : public Component {
 public:
  void PushObject(SceneObject& object);
  // The one that has been idle longest, or a new one, shown in the middle of the parent (or of the pool).
  SceneObject* PopObject(SceneObject* parent = nullptr);

  std::string copies;  // the template of new objects
  TEMPLATE_FIELDS(copies)

 private:
  std::deque<Ref<SceneObject>> pool;
};
