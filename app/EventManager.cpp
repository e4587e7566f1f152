#include "app/EventManager.h"

#include <cxxabi.h>

#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(EventManager);

static std::string Readable(const char* type) {
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type, nullptr, nullptr, nullptr),
                                              std::free);
  return name ? name.get() : type;
}

std::string EventKey::Description() const {
  return text.empty() ? Readable(type.name()) + " " + std::to_string(number) : text;
}

void EventManager::ClearTable() {
  for (auto& [key, chain] : table)
    if (chain.clearScene) chain.clearScene();
}

std::nullptr_t EventManager::DoesNotFit(const EventKey& key, const std::any& handlers,
                                        const std::type_info& with) {
  Log::Error("EventManager : {} has handlers of an {}, not of an {}", key.Description(),
             Readable(handlers.type().name()), Readable(with.name()));
  return nullptr;
}

bool EventManager::StandsInScene(const Entity* target) {
  auto component = dynamic_cast<const Component*>(target);
  return component && !component->Object().IsBelow(Of<Stage>().Kept());
}
