/*
 * Works as a queue: PushObject hides an object and appends it, and PopObject takes the front one
 * or copies the template when none is left.
 */
#include "app/spare/ObjectPool.h"

#include "engine/template/Templates.h"

COMPONENT(ObjectPool);

void ObjectPool::PushObject(SceneObject& object) {
  object.SetParent(Object());
  object.Hide();
  pool.push_back(&object);
}

SceneObject* ObjectPool::PopObject(SceneObject* parent) {
  if (!parent) parent = &Object();
  std::erase(pool, nullptr);  // destroyed while they were idle
  SceneObject* object = nullptr;
  if (pool.empty()) {
    object = Of<Templates>().Copy(copies, *parent);
    // Callers have to expect null when no copy was made.
    if (!object) return nullptr;
  } else {
    object = pool.front().get();
    pool.pop_front();
    object->SetParent(*parent);
  }
  object->SetLocalPosition({});
  object->Show();
  return object;
}
