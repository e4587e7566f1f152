/*
 * Finds the services of a run by type id, ends them, and names failures in the log. A service is
 * kept after its constructor has finished, so one that it first asked for there is older and
 * outlives it.
 */
#include "engine/core/Run.h"

#include <cxxabi.h>

#include <stdexcept>

#include "base/Log.h"
#include "engine/core/Ref.h"

Run* Run::current = nullptr;

Run::Run() = default;

Run::~Run() {
  Entry entry(*this);
  while (!inOrder.empty()) {
    // It can still be asked for while it ends.
    auto last = inOrder.back();
    // Taken off before it ends, so that a service first made during that ending lands at the back
    // and is ended next.
    inOrder.pop_back();
    last.end(last.it);
    services[last.id] = nullptr;
  }
}

Run& Run::Current() {
  if (!current) throw std::logic_error("no game is running here");
  return *current;
}

bool Run::IsAny() {
  return current != nullptr;
}

size_t Run::NextId() {
  static size_t last = 0;
  return last++;
}

void Run::Keep(size_t id, void* service, void (*end)(void*)) {
  // Ids are shared by all runs, so gaps arise: id 5 in a list of 2 leaves null at 2 to 4.
  if (id >= services.size()) services.resize(id + 1);
  services[id] = service;
  inOrder.push_back({id, service, end});
}

void Run::LogFailure(const char* what, const Entity* who) {
  std::string where = who ? who->Description() + "." + what : what;
  try {
    throw;
  } catch (const std::exception& e) {
    Log::Error("{} failed: {}", where, e.what());
  } catch (...) {
    Log::Error("{} failed", where);
  }
}

void ThrowEmptyReference(const std::type_info& type) {
  int status = 0;
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                              free);
  throw EmptyReference(std::string("the ") + (name ? name.get() : type.name()) +
                       " referred to is gone or was never set");
}
