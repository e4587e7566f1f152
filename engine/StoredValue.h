#pragma once

#include <string>
#include <type_traits>

#include "base/Record.h"
#include "engine/Device.h"
#include "engine/core/Run.h"

// A value that survives restarts: it lies in the protected preferences under its key, and all with the same
// key are the same value. Enumerations are stored by name.
template <class T>
class StoredValue {
 public:
  explicit constexpr StoredValue(const char* key, T fallback = {}) : key(key), fallback(fallback) {}
  StoredValue(const StoredValue&) = delete;

  T Get() const {
    auto& store = Of<Device>().Protected();
    if constexpr (std::is_same_v<T, std::string>)
      return store.GetText(key, fallback);
    else if constexpr (std::is_same_v<T, bool>)
      return store.GetBool(key, fallback);
    else if constexpr (std::is_enum_v<T>)
      return EnumFrom<T>(store.GetText(key)).value_or(fallback);
    else
      return store.GetInt(key, fallback);
  }
  operator T() const { return Get(); }
  StoredValue& operator=(const T& value) {
    auto& store = Of<Device>().Protected();
    if constexpr (std::is_enum_v<T>)
      store.Set(key, NameOf(value));
    else
      store.Set(key, value);
    return *this;
  }
  // Takes the value over, not the place where it lies.
  StoredValue& operator=(const StoredValue& other) { return *this = other.Get(); }
  bool Has() const { return Of<Device>().Protected().Has(key); }

 private:
  const char* key;
  T fallback;
};
