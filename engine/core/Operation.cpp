/*
 * Calls the handlers of an event one by one, passing over those whose entity is gone and logging a
 * failure without stopping the rest.
 */
#include "engine/core/Operation.h"

AnyHandler::AnyHandler(Entity* target, Operation operation, std::function<void(void* arguments)> call)
    : target(target), operation(operation), call(std::move(call)) {}

void AnyHandler::Call(void* arguments) const {
  if (Entity* t = target.get()) Run::Current().Guard("a handler", t, [&] { call(arguments); });
}

bool AnyHandler::operator==(const AnyHandler& o) const {
  return target == o.target && operation == o.operation && operation != Operation();
}

void AnyEvent::Add(const AnyHandler& handler) {
  handlers.push_back(handler);
}

void AnyEvent::Remove(const AnyHandler& handler) {
  // Searched from the back: of two equal handlers the one added last goes and the other stays.
  for (size_t i = handlers.size(); i-- > 0;)
    if (handlers[i] == handler) return void(handlers.erase(handlers.begin() + i));
}

void AnyEvent::Call(void* arguments) {
  std::erase_if(handlers, [](auto& h) { return !h.IsAlive(); });
  // Walks a copy, so one removed during the call still gets it this time if its entity lives, and
  // one added waits for the next.
  for (auto& handler : std::vector(handlers)) handler.Call(arguments);
}

void AnyEvent::Clear() {
  handlers.clear();
}

void AnyEvent::RemoveIf(bool (*which)(const Entity* target)) {
  std::erase_if(handlers, [&](auto& h) { return which(h.Target()); });
}
