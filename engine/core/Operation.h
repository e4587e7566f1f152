#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <tuple>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Run.h"

// Identifies a member function: two made from the same one are equal.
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

// A member function of an entity, to be called later with a tuple of references to its arguments. Two made
// from the same entity and function are equal, so one can be taken out of a list by naming it again. It does
// nothing once its entity is gone.
class AnyHandler {
 public:
  bool IsAlive() const { return target != nullptr; }
  const Entity* Target() const { return target.get(); }
  void Call(void* arguments) const;
  bool operator==(const AnyHandler& o) const;

 protected:
  AnyHandler() = default;
  AnyHandler(Entity* target, Operation operation, std::function<void(void* arguments)> call);

 private:
  Ref<Entity> target;
  Operation operation;
  std::function<void(void* arguments)> call;
};

// One that takes these arguments. What needn't know them is left to AnyHandler, which is compiled once.
template <class... A>
class HandlerOf : public AnyHandler {
 public:
  HandlerOf() = default;  // nobody
  template <class T, class R, class... B>
  HandlerOf(T* target, R (T::*operation)(B...))
      : AnyHandler(target, operation, Taking([target, operation](A... a) { (target->*operation)(a...); })) {}
  // A free-standing one belongs to the entity and ends with it, but can't be taken out by naming it.
  HandlerOf(Entity* owner, std::function<void(A...)> call) : AnyHandler(owner, {}, Taking(std::move(call))) {}

  void operator()(A... a) const {
    std::tuple<A&...> arguments(a...);
    Call(&arguments);
  }

 private:
  template <class F>
  static auto Taking(F call) {
    return [call = std::move(call)](void* arguments) {
      std::apply(call, *static_cast<std::tuple<A&...>*>(arguments));
    };
  }
};

template <class T, class Base, class... A>
HandlerOf<A...> Handler(T* target, void (Base::*operation)(A...)) {
  return HandlerOf<A...>(static_cast<Base*>(target), operation);
}

// The handlers of an event. The list may change while they are being called.
class AnyEvent {
 public:
  void Add(const AnyHandler& handler);
  void Remove(const AnyHandler& handler);
  void Call(void* arguments);
  void Clear();
  void RemoveIf(bool (*which)(const Entity* target));
  bool IsEmpty() const { return handlers.empty(); }
  size_t Count() const { return handlers.size(); }

 private:
  std::vector<AnyHandler> handlers;
};

template <class... A>
class Event : private AnyEvent {
 public:
  void operator+=(const HandlerOf<A...>& handler) { Add(handler); }
  void operator-=(const HandlerOf<A...>& handler) { Remove(handler); }
  void operator()(A... a) {
    std::tuple<A&...> arguments(a...);
    Call(&arguments);
  }
  using AnyEvent::Clear, AnyEvent::Count, AnyEvent::IsEmpty, AnyEvent::RemoveIf;
};
