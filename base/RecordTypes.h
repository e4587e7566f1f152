/*
 * Reads members of records from JSON, writes them back and compares them, through pointers without
 * a type: a value type casts the pointer to the one C++ type it was made for, so a pointer to
 * anything else must not be handed to it. Kinds that hold others pass the work on through
 * ValueTypeOf, so a vector of optional records is three of these nested. Read tells by false that
 * the JSON doesn't fit; numbers, enums, holders and maps then keep what they had.
 */
#pragma once

// The kinds of members that records can have. Included by Record.h alone. Nearly every file of the game makes
// some of these, so what needn't know the type stands in Record.cpp.

// 0.1f as 0.1, not as the long number that it becomes in double precision.
double ShortestDouble(float value);

template <class T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct PlainType<T> : ValueType {
  bool Read(const Json& from, void* to) const override {
    if (from.IsNull() || from.IsArray() || from.IsObject()) return false;
    T& value = *static_cast<T*>(to);
    if constexpr (std::is_same_v<T, bool>)
      value = from.Bool(value);
    else if constexpr (std::is_floating_point_v<T>)
      value = T(from.Number(value));
    else if constexpr (requires { NamesOfEnum(T()); })
      return ReadNamed(NamesOfEnum(T()), from, value);
    else
      value = T(from.Int(int64_t(value)));
    return true;
  }
  Json Write(const void* from) const override {
    const T& value = *static_cast<const T*>(from);
    // An enum falls to the last branch and is written as its number, which is what Read takes
    // back.
    if constexpr (std::is_same_v<T, bool>)
      return value;
    else if constexpr (std::is_same_v<T, float>)
      return ShortestDouble(value);
    else if constexpr (std::is_floating_point_v<T>)
      return double(value);
    else
      return int64_t(value);
  }
  bool Same(const void* a, const void* b) const override {
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
  }

 private:
  // Only a value that there is: others would be looked up in tables that don't have them.
  static bool ReadNamed(const EnumTable& names, const Json& from, T& value) {
    // Looked up before the cast to T, which could turn an unknown number into a known one: 257
    // would become 1 in an enum of one byte.
    int64_t number = from.Int(int64_t(value));
    if (names.Name(long(number)).empty()) return false;
    value = T(number);
    return true;
  }
};

template <>
struct PlainType<std::string> : ValueType {
  bool Read(const Json& from, void* to) const override;
  Json Write(const void* from) const override;
  bool Same(const void* a, const void* b) const override;
};

template <>
struct PlainType<Json> : ValueType {
  bool Read(const Json& from, void* to) const override;
  Json Write(const void* from) const override;
  bool Same(const void* a, const void* b) const override;
};

struct RecordType : ValueType {
  // Keeps the function and not the table, so this can be constexpr; the table is first asked for
  // at a Read, Write or Same.
  constexpr explicit RecordType(const RecordTable& (*table)()) : table(table) {}
  bool Read(const Json& from, void* to) const override { return table().Read(from, to); }
  Json Write(const void* from) const override { return table().Write(from); }
  bool Same(const void* a, const void* b) const override { return table().Same(a, b); }

 private:
  const RecordTable& (*table)();
};
template <IsRecord T>
struct PlainType<T> : RecordType {
  constexpr PlainType() : RecordType(&TableOf<T>) {}
};

// None, or one value.
template <class Holder, class T>
struct HolderType : ValueType {
  bool Read(const Json& from, void* to) const override {
    Holder& holder = *static_cast<Holder*>(to);
    if (from.IsNull()) {
      holder = Holder();
      return true;
    }
    // Read into a copy of what is held, or into a new T when there is none, so a failed read
    // leaves the holder alone. For a shared_ptr the result goes into a new object, and other
    // owners of the old one see no change.
    T value = holder ? *holder : T();
    if (!ValueTypeOf<T>.Read(from, &value)) return false;
    if constexpr (std::is_same_v<Holder, std::optional<T>>)
      holder = std::move(value);
    else
      holder = std::make_shared<T>(std::move(value));
    return true;
  }
  Json Write(const void* from) const override {
    const Holder& holder = *static_cast<const Holder*>(from);
    return holder ? ValueTypeOf<T>.Write(&*holder) : Json();
  }
  bool Same(const void* a, const void* b) const override {
    const Holder &x = *static_cast<const Holder*>(a), &y = *static_cast<const Holder*>(b);
    // What is held counts, not where it lies: two shared_ptrs to different objects with equal
    // values are the same. One full and one empty holder are told apart before anything is
    // dereferenced.
    return bool(x) == bool(y) && (!x || ValueTypeOf<T>.Same(&*x, &*y));
  }
  bool IsAbsent(const void* value) const override { return !*static_cast<const Holder*>(value); }
};
template <class T>
struct PlainType<std::optional<T>> : HolderType<std::optional<T>, T> {};
template <class T>
struct PlainType<std::shared_ptr<T>> : HolderType<std::shared_ptr<T>, T> {};

// Values that stand side by side in memory.
struct SequenceType : ValueType {
  constexpr SequenceType(const ValueType& type, size_t size) : type(type), size(size) {}
  bool Read(const Json& from, void* to) const override;
  Json Write(const void* from) const override;
  bool Same(const void* a, const void* b) const override;

 protected:
  struct Items {
    void* first;
    size_t count;
  };

 private:
  virtual Items ItemsOf(void* list) const = 0;
  // Room for that many new ones, or for as many as the list can have.
  virtual Items Renew(void* list, size_t count) const = 0;
  const ValueType& type;
  size_t size;
};
template <class T>
struct PlainType<std::vector<T>> : SequenceType {
  constexpr PlainType() : SequenceType(ValueTypeOf<T>, sizeof(T)) {}
  Items ItemsOf(void* list) const override {
    auto& items = *static_cast<std::vector<T>*>(list);
    return {items.data(), items.size()};
  }
  // The old items are gone afterwards, and with them any pointer got from ItemsOf before.
  Items Renew(void* list, size_t count) const override {
    *static_cast<std::vector<T>*>(list) = std::vector<T>(count);
    return ItemsOf(list);
  }
};

// As many as there are; further ones in the JSON are passed over.
template <class T, size_t N>
struct PlainType<std::array<T, N>> : SequenceType {
  constexpr PlainType() : SequenceType(ValueTypeOf<T>, sizeof(T)) {}
  Items ItemsOf(void* list) const override { return {list, N}; }
  // For an array of 3, a count of 5 gives room for 3 and a count of 2 for 2; the third item then
  // isn't cleared here.
  Items Renew(void* list, size_t count) const override { return {list, std::min(count, N)}; }
};

// Kept as single bits, which have no address.
template <>
struct PlainType<std::vector<bool>> : ValueType {
  bool Read(const Json& from, void* to) const override;
  Json Write(const void* from) const override;
  bool Same(const void* a, const void* b) const override;
};

template <class T>
struct PlainType<std::map<std::string, T>> : ValueType {
  bool Read(const Json& from, void* to) const override {
    if (!from.IsObject()) return false;
    std::map<std::string, T> map;
    // An item that can't be read, such as null for an int, still stands under its name as 0, since
    // map[name] makes it before Read runs. The new map replaces the old one whole, so names that
    // the JSON lacks are gone.
    for (auto& [name, item] : from.Members()) ValueTypeOf<T>.Read(item, &map[name]);
    *static_cast<std::map<std::string, T>*>(to) = std::move(map);
    return true;
  }
  Json Write(const void* from) const override {
    Json object = Json::MakeObject();
    for (auto& [name, item] : *static_cast<const std::map<std::string, T>*>(from))
      object.Append(name, ValueTypeOf<T>.Write(&item));
    return object;
  }
  // A std::map keeps its names sorted, so the order in which the two were filled makes no
  // difference to what is written.
  bool Same(const void* a, const void* b) const override { return Write(a) == Write(b); }
};
