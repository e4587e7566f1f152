#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// A loose JSON value. Looking something up never fails: what isn't there reads as null, and a value of
// another kind as the fallback.
class Json {
 public:
  using Array = std::vector<Json>;
  using Member = std::pair<std::string, Json>;
  using Object = std::vector<Member>;  // in the order of the text

  Json() noexcept;
  Json(std::nullptr_t) noexcept : Json() {}
  Json(bool value);
  Json(int value) : Json((long long)(value)) {}
  Json(long value) : Json((long long)(value)) {}
  Json(long long value);
  Json(unsigned value) : Json((long long)(value)) {}
  Json(double value);
  Json(const char* text) : Json(std::string_view(text)) {}
  Json(std::string_view text);
  Json(std::string text);
  Json(const Json&);
  Json(Json&&) noexcept;
  ~Json();
  Json& operator=(const Json&);
  Json& operator=(Json&&) noexcept;
  static Json MakeArray(Array items = {});
  static Json MakeObject(std::initializer_list<Member> members = {});

  // None when the text is no JSON, or nested or long beyond reason.
  static std::optional<Json> Parse(std::string_view text, std::string* whyNot = nullptr);
  std::string Dump(int indent = -1) const;

  bool IsNull() const { return value.index() == 0; }
  bool IsBool() const { return std::holds_alternative<bool>(value); }
  bool IsNumber() const { return IsWhole() || std::holds_alternative<double>(value); }
  bool IsWhole() const { return std::holds_alternative<int64_t>(value); }
  bool IsText() const { return std::holds_alternative<std::string>(value); }
  bool IsArray() const { return std::holds_alternative<Array>(value); }
  bool IsObject() const { return std::holds_alternative<Object>(value); }

  // Numbers are read from quoted ones too, and the other way round.
  bool Bool(bool fallback = false) const;
  int64_t Int(int64_t fallback = 0) const;
  double Number(double fallback = 0) const;
  std::string Text(std::string fallback = {}) const;

  const Json& operator[](std::string_view name) const;
  const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[size_t(index)]; }
  bool Has(std::string_view name) const;
  size_t Size() const;
  const Array& Items() const;     // empty when it is no array
  const Object& Members() const;  // empty when it is no object

  // Building: null becomes what is asked for.
  Json& Set(std::string_view name, Json to);
  Json& Add(Json item);
  Json& Append(std::string name, Json to);  // without looking whether the name is there; the last one counts

  bool operator==(const Json&) const;

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, Array, Object> value;
};
