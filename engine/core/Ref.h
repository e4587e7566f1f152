#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

// Shared by an entity and every reference to it; tells whether it is still in its scene.
struct Life {
  bool alive = true;
  int holders = 1;
};

// Something that can be destroyed while others still refer to it: a scene object or a component.
class Entity : public std::enable_shared_from_this<Entity> {
 public:
  Entity() : life(new Life) {}
  virtual ~Entity() {
    life->alive = false;
    if (--life->holders == 0) delete life;
  }
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  // False from the moment of its destruction; the memory may stay a little longer.
  bool IsAlive() const { return life->alive; }
  // What a log line calls it: where it stands in its scene, and its type.
  virtual std::string Description() const = 0;

 protected:
  void EndLife() { life->alive = false; }

 private:
  template <class T>
  friend class Ref;
  Life* life;
};

struct EmptyReference : std::runtime_error {
  using runtime_error::runtime_error;
};
[[noreturn]] void ThrowEmptyReference(const std::type_info& type);

// Refers to an entity without keeping it alive: reads as null once that is destroyed. Using it then throws.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target(target), life(target ? target->Entity::life : nullptr) { Hold(); }
  Ref(const Ref& o) : target(o.target), life(o.life) { Hold(); }
  Ref(Ref&& o) noexcept : target(std::exchange(o.target, nullptr)), life(std::exchange(o.life, nullptr)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& o) : Ref(static_cast<T*>(o.get())) {}
  ~Ref() {
    if (life && --life->holders == 0) delete life;
  }
  Ref& operator=(Ref o) noexcept {
    std::swap(target, o.target);
    std::swap(life, o.life);
    return *this;
  }

  // The entity, or null when there is none any more.
  T* get() const { return life && life->alive ? target : nullptr; }
  explicit operator bool() const { return get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* t = get()) return *t;
    ThrowEmptyReference(typeid(T));
  }
  bool operator==(const Ref& o) const { return get() == o.get(); }
  bool operator==(const T* o) const { return get() == o; }
  bool operator==(std::nullptr_t) const { return get() == nullptr; }

 private:
  void Hold() {
    if (life) ++life->holders;
  }
  T* target = nullptr;
  Life* life = nullptr;
};
