#pragma once

#include <memory>
#include <string>
#include <vector>

class Entity;

// One running game: all that changes while it runs hangs here, so that a test can hold two phones at once.
// Whoever enters the game from outside (the loop, a test) makes its run the current one for that time.
class Run {
 public:
  Run();
  ~Run();
  Run(const Run&) = delete;
  Run& operator=(const Run&) = delete;

  static Run& Current();
  static bool IsAny();

  // The run's one T, made at its first use. Services die in the reverse order of their making.
  template <class T>
  T& Of() {
    size_t id = IdOf<T>();
    if (id >= services.size()) services.resize(id + 1);
    if (!services[id]) {
      auto made = std::make_shared<T>();  // which may make others
      services[id] = made.get();
      inOrder.emplace_back(id, std::move(made));
    }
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

  // Makes a run the current one as long as it stands.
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
  static size_t NextId();
  template <class T>
  static size_t IdOf() {
    static const size_t id = NextId();
    return id;
  }
  static void LogFailure(const char* what, const Entity* who);

  static Run* current;
  std::vector<void*> services;  // by the id of their type
  std::vector<std::pair<size_t, std::shared_ptr<void>>> inOrder;
};

// The current run's one T.
template <class T>
T& Of() {
  return Run::Current().Of<T>();
}
