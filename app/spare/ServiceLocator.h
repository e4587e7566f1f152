#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <typeindex>
#include <vector>

#include "base/Log.h"

// Services of one base, each found by its exact type.
template <class TBase>
class ServiceLocator {
 public:
  // The first one of a type stays: a second one throws.
  template <class T>
  void Add(std::shared_ptr<T> service) {
    if (services.emplace(typeid(T), std::move(service)).second) return;
    Log::Warning("Already added service : {}", typeid(T).name());
    throw std::invalid_argument("a service of this type is registered");
  }
  // None when there is no such service.
  template <class T>
  std::shared_ptr<T> Get() const {
    auto found = services.find(typeid(T));
    return found == services.end() ? nullptr : std::static_pointer_cast<T>(found->second);
  }
  template <class T>
  void Remove() {
    services.erase(typeid(T));
  }
  std::vector<std::shared_ptr<TBase>> ServiceObjects() const {
    std::vector<std::shared_ptr<TBase>> all;
    for (auto& [type, service] : services) all.push_back(service);
    return all;
  }

 private:
  std::map<std::type_index, std::shared_ptr<TBase>> services;
};
