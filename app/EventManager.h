#pragma once

#include <map>
#include <string>
#include <tuple>
#include <typeindex>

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
// the raise returns. If its arguments match nobody's, the log says so.
//
//   EventManager::Instance()->RegisterEvent(EMenuUI::SHOWFOOTER, Handler(this, &Footer::Show));
//   EventManager::Instance()->ExecuteEvent(EMenuUI::SHOWFOOTER, true);
class EventManager : public WholeRun<EventManager> {
 public:
  // False, and a line in the log, when the key already has handlers with other arguments.
  template <class... A>
  bool RegisterEvent(const EventKey& key, const HandlerOf<A...>& handler) {
    static_assert((std::is_same_v<A, std::decay_t<A>> && ...),
                  "an event hands over values, never references");
    return Register(key, typeid(Event<A...>), handler);
  }
  template <class... A>
  void UnRegisterEvent(const EventKey& key, const HandlerOf<A...>& handler) {
    UnRegister(key, typeid(Event<A...>), handler);
  }
  template <class... A>
  void ExecuteEvent(const EventKey& key, A... arguments) {
    Raise<Argument<A>...>(key, arguments...);
  }
  // Takes out the handlers of what stands in the scenes. Those of the whole run stay.
  void ClearTable();

 private:
  struct Chain {
    const std::type_info* type = nullptr;  // of the event that the handlers are for
    AnyEvent handlers;
  };
  // A literal is a text.
  template <class A>
  using Argument =
      std::conditional_t<std::is_convertible_v<std::decay_t<A>, const char*>, std::string, std::decay_t<A>>;

  template <class... A>
  void Raise(const EventKey& key, A... arguments) {
    std::tuple<A&...> all(arguments...);
    Execute(key, typeid(Event<A...>), &all);
  }
  bool Register(const EventKey& key, const std::type_info& type, const AnyHandler& handler);
  void UnRegister(const EventKey& key, const std::type_info& type, const AnyHandler& handler);
  void Execute(const EventKey& key, const std::type_info& type, void* arguments);
  // Whether the chain's handlers take the arguments of such an event.
  static bool Fits(const EventKey& key, const Chain& chain, const std::type_info& type);
  static bool StandsInScene(const Entity* target);

  std::map<EventKey, Chain> table;
};
