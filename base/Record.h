#pragma once

#include <array>
#include <concepts>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Json.h"

// A record names its members once, in the order in which they are written:
//
//   struct Lobby {
//     int lobbyId = 0;
//     std::string name;
//     RECORD(lobbyId, name)
//   };
//
// and gets JSON both ways and comparison from that line. Members can be booleans, numbers, strings,
// enumerations (as numbers), records, Json, and optionals, shared pointers, lists and string-keyed maps of
// all these. An enumeration with names accepts only the values that it names.

// How values of one type are read, written and compared. Made once for each type; everything else is data.
struct ValueType {
  // Takes over what the JSON says; false when it is of the wrong kind, and then nothing changes.
  virtual bool Read(const Json& from, void* to) const = 0;
  virtual Json Write(const void* from) const = 0;
  virtual bool Same(const void* a, const void* b) const = 0;
  // An optional that holds nothing is left out of its record.
  virtual bool IsAbsent(const void*) const { return false; }

 protected:
  ~ValueType() = default;
};
template <class T>
struct PlainType;
template <class T>
constexpr PlainType<T> ValueTypeOf;

struct RecordTable {
  struct Field {
    std::string name;
    size_t offset;
    const ValueType* type;
  };
  std::vector<Field> fields;

  bool Read(const Json& from, void* to) const;
  Json Write(const void* from) const;
  bool Same(const void* a, const void* b) const;

  template <class... M>
  static RecordTable Of(std::string_view names, const void* record, const M&... members) {
    return Make(names, {{size_t(reinterpret_cast<const char*>(&members) - static_cast<const char*>(record)),
                         &ValueTypeOf<M>}...});
  }
  RecordTable With(const RecordTable& base, size_t offset) const;

 private:
  static RecordTable Make(std::string_view names,
                          std::initializer_list<std::pair<size_t, const ValueType*>> members);
};

// A template, so that only files that use the table compile what it needs.
#define RECORD(...)                                          \
  template <class = void>                                    \
  RecordTable DescribeRecord() const {                       \
    return RecordTable::Of(#__VA_ARGS__, this, __VA_ARGS__); \
  }
// Where the JSON has other names: RECORD_NAMED("_id, class", id, kind)
#define RECORD_NAMED(names, ...)                      \
  template <class = void>                             \
  RecordTable DescribeRecord() const {                \
    return RecordTable::Of(names, this, __VA_ARGS__); \
  }
// With the members of a record that this one derives from.
#define RECORD_BESIDE(Base, ...)                                                                  \
  template <class = void>                                                                         \
  RecordTable DescribeRecord() const {                                                            \
    size_t offset = size_t(reinterpret_cast<const char*>(static_cast<const Base*>(this)) -        \
                           reinterpret_cast<const char*>(this));                                  \
    return RecordTable::Of(#__VA_ARGS__, this, __VA_ARGS__).With(Base::DescribeRecord(), offset); \
  }

template <class T>
concept IsRecord = requires(const T& t) {
  { t.DescribeRecord() } -> std::same_as<RecordTable>;
};

template <IsRecord T>
const RecordTable& TableOf() {
  // Only the members' addresses are used, so there needn't be a record there.
  alignas(T) static const unsigned char room[sizeof(T)] = {};
  static const RecordTable table = reinterpret_cast<const T*>(room)->DescribeRecord();
  return table;
}

// Records to JSON, and back. Reading goes into an existing record: members missing from the text keep their
// values. False, and a line in the log, when the text isn't a JSON object.
bool ReadJson(std::string_view text, const RecordTable& table, void* into);
template <IsRecord T>
bool ReadJson(std::string_view text, T& into) {
  return ReadJson(text, TableOf<T>(), &into);
}
template <IsRecord T, std::same_as<Json> Tree>
bool ReadJson(const Tree& from, T& into) {
  return TableOf<T>().Read(from, &into);
}
template <class T>
T FromJson(std::string_view text) {
  T made{};
  ReadJson(text, made);
  return made;
}
template <class T, std::same_as<Json> Tree>
T FromJson(const Tree& from) {
  T made{};
  ValueTypeOf<T>.Read(from, &made);
  return made;
}
template <class T>
Json ToTree(const T& value) {
  return ValueTypeOf<T>.Write(&value);
}
template <class T>
std::string ToJson(const T& value, int indent = -1) {
  return ToTree(value).Dump(indent);
}
template <class T>
bool Same(const T& a, const T& b) {
  return ValueTypeOf<T>.Same(&a, &b);
}

// Names of an enumeration's values, in their order: ENUM_NAMES(EScene, Splash, Menu). Put it next to the
// enumeration.
struct EnumTable {
  std::vector<std::pair<std::string, long>> values;
  const std::string& Name(long value) const;  // empty when there is none
  std::optional<long> Find(std::string_view name) const;

  template <class... V>
  static EnumTable Of(std::string_view names, V... values) {
    return Make(names, {long(values)...});
  }

 private:
  static EnumTable Make(std::string_view names, std::initializer_list<long> values);
};
#define ENUM_NAMES(Enum, ...)                                                \
  [[maybe_unused]] inline const EnumTable& NamesOfEnum(Enum) {               \
    using enum Enum;                                                         \
    static const EnumTable table = EnumTable::Of(#__VA_ARGS__, __VA_ARGS__); \
    return table;                                                            \
  }

template <class E>
const std::string& NameOf(E value) {
  return NamesOfEnum(value).Name(long(value));
}
template <class E>
std::optional<E> EnumFrom(std::string_view name) {
  auto value = NamesOfEnum(E{}).Find(name);
  return value ? std::optional(E(*value)) : std::nullopt;
}
template <class E>
std::vector<E> AllOf() {
  std::vector<E> all;
  for (auto& [name, value] : NamesOfEnum(E{}).values) all.push_back(E(value));
  return all;
}

#include "base/RecordTypes.h"  // IWYU pragma: export
