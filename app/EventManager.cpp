/*
 * Keeps a chain of handlers for each key, with the one event type they all take. Registering,
 * removing and raising go through Fits first, because the arguments travel as a bare pointer to
 * the raiser's tuple, which says nothing of their types.
 */
#include "app/EventManager.h"

#include <cxxabi.h>

#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(EventManager);

static std::string Readable(const char* type) {
  // __cxa_demangle allocates with malloc, hence free; when it fails it returns null, and the raw
  // name is used.
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type, nullptr, nullptr, nullptr),
                                              std::free);
  return name ? name.get() : type;
}

// An enumeration's value reads as its type and number: EMenuUI::SHOWFOOTER is "EMenuUI 1".
std::string EventKey::Description() const {
  return text.empty() ? Readable(type.name()) + " " + std::to_string(number) : text;
}

bool EventManager::Register(const EventKey& key, const std::type_info& type, const AnyHandler& handler) {
  Chain& chain = table[key];
  // An empty chain takes the newcomer's type, so a key whose handlers have all gone may change its
  // arguments.
  if (chain.handlers.IsEmpty()) chain.type = &type;
  if (!Fits(key, chain, type)) return false;
  chain.handlers.Add(handler);
  return true;
}

void EventManager::UnRegister(const EventKey& key, const std::type_info& type, const AnyHandler& handler) {
  auto chain = table.find(key);
  if (chain != table.end() && Fits(key, chain->second, type)) chain->second.handlers.Remove(handler);
}

void EventManager::Execute(const EventKey& key, const std::type_info& type, void* arguments) {
  auto chain = table.find(key);
  if (chain != table.end() && Fits(key, chain->second, type)) chain->second.handlers.Call(arguments);
}

bool EventManager::Fits(const EventKey& key, const Chain& chain, const std::type_info& type) {
  if (chain.handlers.IsEmpty() || *chain.type == type) return true;
  Log::Error("EventManager : {} has handlers of an {}, not of an {}", key.Description(),
             Readable(chain.type->name()), Readable(type.name()));
  return false;
}

void EventManager::ClearTable() {
  for (auto& [key, chain] : table) chain.handlers.RemoveIf(&StandsInScene);
}

// Handlers whose target is no component, or stands below Kept(), survive ClearTable.
bool EventManager::StandsInScene(const Entity* target) {
  auto component = dynamic_cast<const Component*>(target);
  return component && !component->Object().IsBelow(Of<Stage>().Kept());
}
