#include "app/EventManager.h"

#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(EventManager);

bool EventManager::HasHandlers(const EventKey& key) const {
  auto found = table.find(key);
  return found != table.end() && !found->second.isEmpty();
}

void EventManager::ClearTable() {
  for (auto& [key, chain] : table)
    if (chain.clearScene) chain.clearScene();
}

std::nullptr_t EventManager::Refuse() {
  Log::Error("EventManager : the key has handlers with other arguments");
  return nullptr;
}

bool EventManager::StandsInScene(const Entity* target) {
  auto component = dynamic_cast<const Component*>(target);
  return component && !component->Object().IsBelow(Of<Stage>().Kept());
}
