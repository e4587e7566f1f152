#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <type_traits>

#include "engine/core/Ref.h"
#include "engine/core/Run.h"

// Which member operation is meant: two made from the same one are equal.
class Operation {
 public:
  Operation() = default;
  template <class T, class R, class... A>
  Operation(R (T::*operation)(A...)) {
    static_assert(sizeof operation <= sizeof bytes);
    std::memcpy(bytes.data(), &operation, sizeof operation);
  }
  bool operator==(const Operation&) const = default;

 private:
  std::array<unsigned char, 16> bytes{};
};

// An operation of an entity, to be called later. Made twice from the same two it is equal, so it can be taken
// out of a list by naming it again. It does nothing once its entity is gone.
template <class... A>
class HandlerOf {
 public:
  HandlerOf() = default;  // nobody
  template <class T, class R, class... B>
  HandlerOf(T* target, R (T::*operation)(B...))
      : target(target),
        operation(operation),
        call([target, operation](A... a) { (target->*operation)(a...); }) {}
  // A free-standing one belongs to the entity and ends with it, but can't be taken out by naming it.
  HandlerOf(Entity* owner, std::function<void(A...)> call) : target(owner), call(std::move(call)) {}

  bool IsAlive() const { return target != nullptr; }
  const Entity* Target() const { return target.get(); }
  void operator()(A... a) const {
    if (Entity* t = target.get()) Run::Current().Guard("a handler", t, [&] { call(a...); });
  }
  bool operator==(const HandlerOf& o) const {
    return target == o.target && operation == o.operation && operation != Operation();
  }

 private:
  Ref<Entity> target;
  Operation operation;
  std::function<void(A...)> call;
};

template <class T, class Base, class... A>
HandlerOf<A...> Handler(T* target, void (Base::*operation)(A...)) {
  return HandlerOf<A...>(static_cast<Base*>(target), operation);
}

// Those who want to know of something. The list may change while it is being told.
template <class... A>
class Event {
 public:
  void operator+=(HandlerOf<A...> handler) { handlers.push_back(std::move(handler)); }
  void operator-=(const HandlerOf<A...>& handler) {
    for (size_t i = handlers.size(); i-- > 0;)
      if (handlers[i] == handler) return void(handlers.erase(handlers.begin() + i));
  }
  void operator()(A... a) {
    std::erase_if(handlers, [](auto& h) { return !h.IsAlive(); });
    for (auto& handler : std::vector(handlers)) handler(a...);
  }
  void Clear() { handlers.clear(); }
  void RemoveIf(bool (*which)(const Entity* target)) {
    std::erase_if(handlers, [&](auto& h) { return which(h.Target()); });
  }
  bool IsEmpty() const { return handlers.empty(); }
  size_t Count() const { return handlers.size(); }

 private:
  std::vector<HandlerOf<A...>> handlers;
};
