#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/template/Fields.h"

// What a designer laid out: trees of named objects in files below assets/templates/, copied into scenes.
//
// Every element of a file makes one object. All elements share these attributes:
//   name, tag, size="w h", width, height, pos="x y", scale, rotation, pivot="0.5 1", hidden="yes"
//   mirror="no": stays as it is in languages that are written from right to left
//   anchor="top left" | "bottom" | "right" ...: the side of the parent that it holds on to, from which `pos`
//     counts and on which the pivot lies; the words `wide`, `tall` and `fill` stretch it with the parent
//   heights="0.25 0.75": the parts of the parent's height between which it is stretched, or one that it holds
//     on to, so that room left over on high screens is shared; `pos` and `size` then count from there
//   margin="left top right bottom": how far it stays away from the sides that it is stretched to.
// What an element's tag adds (a text, a button, a row) is described in that widget's header. <object> adds
// nothing, <component type="Name" .../> puts a component on the object around it, <use template="Name" .../>
// copies another template.
class Templates {
 public:
  Templates();
  ~Templates();

  // The folder with the .xml files; a later folder adds to the earlier ones. A template is found by its name.
  void AddFolder(const std::string& folder);
  // The same from the text of a file; false, and a line in the log, when it is damaged.
  bool Add(std::string_view text, const std::string& from);
  bool Has(std::string_view name) const;
  std::vector<std::string> Names() const;
  // The template whose own element has that attribute with that value; empty when none has.
  std::string NameWith(const char* attribute, std::string_view value) const;

  // A copy as the parent's last child, named after the template plus "(Clone)". All fields are filled before
  // the first callback. Null, and a line in the log, when there is no such template.
  SceneObject* Copy(std::string_view name, SceneObject& parent);
  template <class T>
  T* Copy(std::string_view name, SceneObject& parent) {
    SceneObject* made = Copy(name, parent);
    return made ? made->Get<T>() : nullptr;
  }
  // Puts the template's contents below an existing object: how a scene gets its things.
  bool Fill(std::string_view name, SceneObject& top);

  bool showSamples = false;
  // In a right-to-left language places are mirrored; changing it mirrors all that is there.
  void SetRightToLeft(bool on);
  bool IsRightToLeft() const { return rightToLeft; }
  // Whether that object stands mirrored now.
  bool Turns(const SceneObject& object) const { return rightToLeft && object.mirrors; }

  // Everything wrong that was met so far, each in a line: for the test that opens every template.
  std::vector<std::string> problems;

 private:
  struct File;
  struct Source;
  class Building;
  const Source* Find(std::string_view name) const;

  std::vector<std::unique_ptr<File>> files;
  std::map<std::string, Source, std::less<>> sources;
  bool rightToLeft = false;
};

// Adds to an object what its element's tag means; answers the object that the elements inside go to.
using ElementBuilder = std::function<SceneObject&(SceneObject&, FieldReader&)>;
struct TemplateElement {
  TemplateElement(const char* tag, ElementBuilder build);
};
struct ComponentType {
  ComponentType(const char* name, std::function<std::shared_ptr<Component>()> make);
};

// In a component's .cpp: templates can name it.
#define COMPONENT(Type)                       \
  static const ComponentType component##Type( \
      #Type, [] { return std::shared_ptr<Component>(std::make_shared<Type>()); })
// In a widget's .cpp: the element `tag` is an object with this component, which reads the element's
// attributes.
#define WIDGET(tag, Type)                                                                                 \
  COMPONENT(Type);                                                                                        \
  static const TemplateElement element##Type(tag, [](SceneObject& object, FieldReader&) -> SceneObject& { \
    object.Add<Type>();                                                                                   \
    return object;                                                                                        \
  })
