#pragma once

#include <memory>
#include <string>
#include <vector>

class Entity;

// One running game: everything that changes while it runs is kept here, so that a test can hold two phones at
// once. Whoever enters the game from outside (the loop, a test) makes its run the current one meanwhile.
class Run {
 public:
  Run();
  ~Run();
  Run(const Run&) = delete;
  Run& operator=(const Run&) = delete;

  static Run& Current();
  static bool IsAny();

  // The run's one T, made at its first use. Services are destroyed in reverse order of creation.
  template <class T>
  T& Of() {
    static const size_t id = NextId();
    if (id >= services.size() || !services[id])
      Keep(id, new T, [](void* service) { delete static_cast<T*>(service); });
    return *static_cast<T*>(services[id]);
  }

  // Calls into the game's code: a failure is logged with what was running, and the game goes on. False when
  // it failed.
  template <class F>
  bool Guard(const char* what, const Entity* who, F&& call) {
    Entry entry(*this);
    try {
      call();
      return true;
    } catch (...) {
      LogFailure(what, who);
      return false;
    }
  }

  // Makes a run the current one for as long as it exists.
  class Entry {
   public:
    explicit Entry(Run& run) : before(current) { current = &run; }
    ~Entry() { current = before; }
    Entry(const Entry&) = delete;
    Entry& operator=(const Entry&) = delete;

   private:
    Run* before;
  };

 private:
  struct Service {
    size_t id;
    void* it;
    void (*end)(void*);
  };
  static size_t NextId();
  void Keep(size_t id, void* service, void (*end)(void*));
  static void LogFailure(const char* what, const Entity* who);

  static Run* current;
  std::vector<void*> services;  // by the id of their type
  std::vector<Service> inOrder;
};

// The current run's one T.
template <class T>
T& Of() {
  return Run::Current().Of<T>();
}
