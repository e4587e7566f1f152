#pragma once

#include <any>
#include <map>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"

// A value of any enumeration, or a text. Values of different enumerations are different keys, whatever their
// number.
class EventKey {
 public:
  template <class E>
  requires std::is_enum_v<E> EventKey(E value) : type(typeid(E)), number(long(value)) {}
  EventKey(std::string text) : type(typeid(std::string)), text(std::move(text)) {}
  EventKey(const char* text) : EventKey(std::string(text)) {}
  bool operator<(const EventKey& o) const {
    return std::tie(type, number, text) < std::tie(o.type, o.number, o.text);
  }
  std::string Description() const;

 private:
  std::type_index type;
  long number = 0;
  std::string text;
};

// The event bus of the whole app: features that don't know each other meet under a key. A raised event
// reaches the handlers whose argument list is exactly the same, in the order in which they were added, before
// the raise returns. One whose arguments fit nobody's is told of in the log.
//
//   EventManager::Instance()->RegisterEvent(EMenuUI::SHOWFOOTER, Handler(this, &Footer::Show));
//   EventManager::Instance()->ExecuteEvent(EMenuUI::SHOWFOOTER, true);
class EventManager : public WholeRun<EventManager> {
 public:
  // False, and a line in the log, when the key already has handlers with other arguments.
  template <class... A>
  bool RegisterEvent(const EventKey& key, HandlerOf<A...> handler) {
    static_assert((std::is_same_v<A, std::decay_t<A>> && ...),
                  "an event hands over values, never references");
    auto chain = ChainOf<A...>(key);
    if (chain) *chain += std::move(handler);
    return chain != nullptr;
  }
  template <class... A>
  void UnRegisterEvent(const EventKey& key, const HandlerOf<A...>& handler) {
    if (auto chain = ChainOf<A...>(key)) *chain -= handler;
  }
  template <class... A>
  void ExecuteEvent(const EventKey& key, A... arguments) {
    auto found = table.find(key);
    if (found == table.end() || found->second.isEmpty()) return;
    if (auto chain = std::any_cast<Event<Argument<A>...>>(&found->second.handlers))
      (*chain)(arguments...);
    else
      DoesNotFit(key, found->second.handlers, typeid(Event<Argument<A>...>));
  }
  // Takes out the handlers of what stands in the scenes. Those of the whole run stay.
  void ClearTable();

 private:
  struct Chain {
    std::any handlers;
    std::function<bool()> isEmpty;
    std::function<void()> clearScene;
  };
  // A literal is a text.
  template <class A>
  using Argument =
      std::conditional_t<std::is_convertible_v<std::decay_t<A>, const char*>, std::string, std::decay_t<A>>;

  template <class... A>
  Event<A...>* ChainOf(const EventKey& key) {
    auto& chain = table[key];
    if (auto same = std::any_cast<Event<A...>>(&chain.handlers)) return same;
    if (chain.handlers.has_value() && !chain.isEmpty())
      return DoesNotFit(key, chain.handlers, typeid(Event<A...>));
    auto& made = chain.handlers.emplace<Event<A...>>();
    chain.isEmpty = [&made] { return made.IsEmpty(); };
    chain.clearScene = [&made] { made.RemoveIf(&StandsInScene); };
    return &made;
  }
  static std::nullptr_t DoesNotFit(const EventKey& key, const std::any& handlers, const std::type_info& with);
  static bool StandsInScene(const Entity* target);

  std::map<EventKey, Chain> table;
};
