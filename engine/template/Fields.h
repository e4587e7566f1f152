#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"
#include "engine/core/SceneObject.h"

// Fills a component's fields from its template: references by the name of the field, lists from the children
// of the object with that name, other values from attributes.
class FieldReader {
 public:
  // The value of an attribute; null when the template doesn't say it.
  virtual const char* Attribute(const char* name) const = 0;
  // The object of that name: the component's own, one below it, or for a field that must be filled the
  // nearest one in its template.
  virtual SceneObject* Named(std::string_view name) const = 0;
  virtual void Missing(const char* field, const std::string& what) = 0;
  // Whether texts and lists show what the designer filled in to judge the layout.
  virtual bool ShowsSamples() const = 0;
  virtual SceneObject& Object() const = 0;

  bool optional = false;

  template <class T>
  void Read(const char* name, Ref<T>& field) {
    if (T* found = As<T>(Named(name)))
      field = found;
    else if (!optional)
      Missing(name, "no such object, or it has another type");
  }
  template <class T>
  void Read(const char* name, std::vector<Ref<T>>& field) {
    SceneObject* list = Named(name);
    if (!list && !optional) Missing(name, "no such list");
    if (!list) return;
    field.clear();
    for (auto& child : list->Children())
      if (T* found = As<T>(child.get())) field.push_back(found);
  }
  // Numbers, texts, colours, points, enumerations by name, and lists of them separated by spaces or commas.
  template <class T>
  void Read(const char* name, T& field) {
    const char* text = Attribute(name);
    if (text ? !Parse(text, field) : !optional)
      Missing(name, text ? "can't be read: " + std::string(text) : "no such attribute");
  }

  static bool Parse(std::string_view text, bool& to);
  static bool Parse(std::string_view text, int& to);
  static bool Parse(std::string_view text, float& to);
  static bool Parse(std::string_view text, double& to);
  static bool Parse(std::string_view text, std::string& to);
  static bool Parse(std::string_view text, Vec2& to);
  static bool Parse(std::string_view text, Color& to);  // "#RRGGBB" or "#RRGGBBAA"
  template <class T>
  requires std::is_enum_v<T>
  static bool Parse(std::string_view text, T& to) {
    auto value = EnumFrom<T>(text);
    if (value) to = *value;
    return value.has_value();
  }
  template <class T>
  static bool Parse(std::string_view text, std::vector<T>& to) {
    to.clear();
    for (auto& word : Words(text))
      if (T value{}; Parse(word, value))
        to.push_back(std::move(value));
      else
        return false;
    return true;
  }
  static std::vector<std::string> Words(std::string_view text);

 protected:
  ~FieldReader() = default;

 private:
  template <class T>
  static T* As(SceneObject* object) {
    if constexpr (std::is_same_v<T, SceneObject>)
      return object;
    else
      return object ? object->Get<T>() : nullptr;
  }
};

// Reads any number of fields, each under its own name.
template <class... T>
void ReadAll(FieldReader& reader, bool optional, const char* names, T&... fields) {
  auto list = FieldReader::Words(names);
  size_t i = 0;
  reader.optional = optional;
  (reader.Read(list[i++].c_str(), fields), ...);
}

// In a component's class: the fields that its template must fill, and those that it may.
#define TEMPLATE_FIELDS(...)                           \
  void ReadFields(FieldReader& reader) override {      \
    ReadAll(reader, false, #__VA_ARGS__, __VA_ARGS__); \
  }
#define OPTIONAL_FIELDS(...)                              \
  void ReadOptionalFields(FieldReader& reader) override { \
    ReadAll(reader, true, #__VA_ARGS__, __VA_ARGS__);     \
  }
// The same for a class whose base has fields of its own.
#define TEMPLATE_FIELDS_BESIDE(Base, ...)              \
  void ReadFields(FieldReader& reader) override {      \
    Base::ReadFields(reader);                          \
    ReadAll(reader, false, #__VA_ARGS__, __VA_ARGS__); \
  }
#define OPTIONAL_FIELDS_BESIDE(Base, ...)                 \
  void ReadOptionalFields(FieldReader& reader) override { \
    Base::ReadOptionalFields(reader);                     \
    ReadAll(reader, true, #__VA_ARGS__, __VA_ARGS__);     \
  }
