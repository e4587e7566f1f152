#pragma once

// The kinds of members that records can have. Included by Record.h alone.

template <class T>
struct PlainType;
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
    else
      value = T(from.Int(int64_t(value)));
    return true;
  }
  Json Write(const void* from) const override {
    const T& value = *static_cast<const T*>(from);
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
};

template <>
struct PlainType<std::string> : ValueType {
  bool Read(const Json& from, void* to) const override;
  Json Write(const void* from) const override { return *static_cast<const std::string*>(from); }
  bool Same(const void* a, const void* b) const override {
    return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
  }
};

template <>
struct PlainType<Json> : ValueType {
  bool Read(const Json& from, void* to) const override {
    *static_cast<Json*>(to) = from;
    return true;
  }
  Json Write(const void* from) const override { return *static_cast<const Json*>(from); }
  bool Same(const void* a, const void* b) const override {
    return *static_cast<const Json*>(a) == *static_cast<const Json*>(b);
  }
};

template <IsRecord T>
struct PlainType<T> : ValueType {
  bool Read(const Json& from, void* to) const override { return TableOf<T>().Read(from, to); }
  Json Write(const void* from) const override { return TableOf<T>().Write(from); }
  bool Same(const void* a, const void* b) const override { return TableOf<T>().Same(a, b); }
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
    T value = holder ? *holder : T();
    if (!TypeOf<T>().Read(from, &value)) return false;
    if constexpr (std::is_same_v<Holder, std::optional<T>>)
      holder = std::move(value);
    else
      holder = std::make_shared<T>(std::move(value));
    return true;
  }
  Json Write(const void* from) const override {
    const Holder& holder = *static_cast<const Holder*>(from);
    return holder ? TypeOf<T>().Write(&*holder) : Json();
  }
  bool Same(const void* a, const void* b) const override {
    const Holder &x = *static_cast<const Holder*>(a), &y = *static_cast<const Holder*>(b);
    return bool(x) == bool(y) && (!x || TypeOf<T>().Same(&*x, &*y));
  }
  bool IsAbsent(const void* value) const override { return !*static_cast<const Holder*>(value); }
};
template <class T>
struct PlainType<std::optional<T>> : HolderType<std::optional<T>, T> {};
template <class T>
struct PlainType<std::shared_ptr<T>> : HolderType<std::shared_ptr<T>, T> {};

template <class T>
struct PlainType<std::vector<T>> : ValueType {
  bool Read(const Json& from, void* to) const override {
    if (!from.IsArray()) return false;
    std::vector<T> list;
    list.reserve(from.Size());
    for (auto& item : from.Items()) {
      T value{};
      TypeOf<T>().Read(item, &value);
      list.push_back(std::move(value));
    }
    *static_cast<std::vector<T>*>(to) = std::move(list);
    return true;
  }
  Json Write(const void* from) const override {
    Json list = Json::MakeArray();
    for (const T& item : *static_cast<const std::vector<T>*>(from)) list.Add(TypeOf<T>().Write(&item));
    return list;
  }
  bool Same(const void* a, const void* b) const override {
    auto &x = *static_cast<const std::vector<T>*>(a), &y = *static_cast<const std::vector<T>*>(b);
    if (x.size() != y.size()) return false;
    for (size_t i = 0; i < x.size(); ++i) {
      T one = x[i], other = y[i];
      if (!TypeOf<T>().Same(&one, &other)) return false;
    }
    return true;
  }
};

// As many as there are; further ones in the JSON are passed over.
template <class T, size_t N>
struct PlainType<std::array<T, N>> : ValueType {
  bool Read(const Json& from, void* to) const override {
    if (!from.IsArray()) return false;
    for (size_t i = 0; i < std::min(N, from.Size()); ++i)
      TypeOf<T>().Read(from[i], &(*static_cast<std::array<T, N>*>(to))[i]);
    return true;
  }
  Json Write(const void* from) const override {
    Json list = Json::MakeArray();
    for (const T& item : *static_cast<const std::array<T, N>*>(from)) list.Add(TypeOf<T>().Write(&item));
    return list;
  }
  bool Same(const void* a, const void* b) const override {
    for (size_t i = 0; i < N; ++i)
      if (!TypeOf<T>().Same(&(*static_cast<const std::array<T, N>*>(a))[i],
                            &(*static_cast<const std::array<T, N>*>(b))[i]))
        return false;
    return true;
  }
};

template <class T>
struct PlainType<std::map<std::string, T>> : ValueType {
  bool Read(const Json& from, void* to) const override {
    if (!from.IsObject()) return false;
    std::map<std::string, T> map;
    for (auto& [name, item] : from.Members()) TypeOf<T>().Read(item, &map[name]);
    *static_cast<std::map<std::string, T>*>(to) = std::move(map);
    return true;
  }
  Json Write(const void* from) const override {
    Json object = Json::MakeObject();
    for (auto& [name, item] : *static_cast<const std::map<std::string, T>*>(from))
      object.Append(name, TypeOf<T>().Write(&item));
    return object;
  }
  bool Same(const void* a, const void* b) const override { return Write(a) == Write(b); }
};

template <class T>
const ValueType& TypeOf() {
  static const PlainType<T> type;
  return type;
}
