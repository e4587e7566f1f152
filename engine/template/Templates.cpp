/*
 * Builds trees of scene objects from XML. Add parses a text, keeps its document and enters its
 * templates by name; Copy makes a new object under a parent from such a template, and Fill
 * furnishes an object that exists already. Both hand the work to a Building, which makes the
 * objects and attaches their components first and fills the components' fields afterwards; a
 * template used inside another gets a Building of its own. Tags and component types are looked up
 * in two global tables, which must have their entries before anything is built.
 */
#include "engine/template/Templates.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scenes.h"
#include "engine/core/Stage.h"

namespace {

// Made at the first call, so that a TemplateElement that is itself a global object finds the table
// ready, whatever the order in which globals are constructed. A tag registered twice keeps the
// later builder.
std::map<std::string, ElementBuilder, std::less<>>& Elements() {
  static std::map<std::string, ElementBuilder, std::less<>> all;
  return all;
}

std::map<std::string, std::function<std::shared_ptr<Component>()>, std::less<>>& Types() {
  static std::map<std::string, std::function<std::shared_ptr<Component>()>, std::less<>> all;
  return all;
}

constexpr int kDeepest = 32;  // templates inside templates; more means that one holds itself

// Which part of the parent an object holds on to along one axis.
struct Hold {
  float min = 0.5f, max = 0.5f, pivot = 0.5f;
};

// One axis of a stretched or held object.
void PlaceAxis(Hold hold, float before, float after, float pivot, float& anchorMin, float& anchorMax,
               float& position, float& size) {
  anchorMin = hold.min;
  anchorMax = hold.max;
  // Held at a point, the object keeps its size and position, and margins have no effect.
  if (hold.min == hold.max) return;
  // Stretched, with margins of 10 before and 30 after and the pivot at 0.5, the size becomes -40
  // and the position moves by 10 * 0.5 - 30 * 0.5 = -10. A size that was set before is replaced.
  size = -(before + after);
  position += before * (1 - pivot) - after * pivot;
}

}  // namespace

TemplateElement::TemplateElement(const char* tag, ElementBuilder build) {
  Elements()[tag] = std::move(build);
}
ComponentType::ComponentType(const char* name, std::function<std::shared_ptr<Component>()> make) {
  Types()[name] = std::move(make);
}

struct Templates::File {
  pugi::xml_document document;
};
struct Templates::Source {
  const File* file = nullptr;
  pugi::xml_node node;
};

// The making of one copy: first the whole tree, then the fields of all its components.
class Templates::Building {
 public:
  Building(Templates& templates, std::string_view name, int depth)
      : templates(templates), name(name), depth(depth) {}

  void Build(SceneObject& top, pugi::xml_node node, bool mirrors) {
    // Marks the border of the template: Named doesn't climb beyond this object, and a search from
    // outside doesn't look into it.
    top.isCopy = true;
    Furnish(top, node, mirrors);
    // Only now, as a field may refer to an object that stands further down in the template than
    // its component.
    for (auto& [component, source] : made) {
      Reader reader(*this, component->Object(), source);
      component->ReadFields(reader);
      component->ReadOptionalFields(reader);
    }
  }

 private:
  class Reader final : public FieldReader {
   public:
    Reader(Building& building, SceneObject& object, pugi::xml_node node)
        : building(building), object(object), node(node) {}

    const char* Attribute(const char* wanted) const override {
      auto attribute = node.attribute(wanted);
      return attribute ? attribute.value() : nullptr;
    }
    SceneObject* Named(std::string_view wanted) const override {
      // Looks at the object and all that is below it, then does the same from its parent, and so
      // on up to the top of the copy: thus the nearest match wins. An optional field gives up
      // after the first round, so it can't catch an object of the same name elsewhere. For a
      // component that <use> adds, the used copy's top is already the border.
      for (auto around = &object; around; around = around->Parent()) {
        if (around->Name() == wanted) return around;
        if (auto found = Search(*around, wanted)) return found;
        if (around->isCopy || optional) break;
      }
      return nullptr;
    }
    void Missing(const char* field, const std::string& what) override {
      building.Problem(node, std::string(field) + ": " + what);
    }
    bool ShowsSamples() const override { return building.templates.showSamples; }
    SceneObject& Object() const override { return object; }

   private:
    static SceneObject* Search(SceneObject& below, std::string_view wanted) {
      for (size_t i = 0; auto child = below.Child(i); ++i) {
        if (child->Name() == wanted) return child;
        // A nested copy can be found by its own name, but what it holds is its own affair.
        if (child->isCopy) continue;
        if (auto found = Search(*child, wanted)) return found;
      }
      return nullptr;
    }
    Building& building;
    SceneObject& object;
    pugi::xml_node node;
  };

  void Problem(pugi::xml_node node, const std::string& what) {
    const char* by = std::string_view(node.name()) == "component" ? "type" : "name";
    std::string line = std::string(name) + ": <" + node.name() + " " + by + "=\"" +
                       node.attribute(by).value() + "\">: " + what;
    // A template is often copied many times; each of its problems is told once.
    if (std::find(templates.problems.begin(), templates.problems.end(), line) != templates.problems.end())
      return;
    Log::Error("template {}", line);
    templates.problems.push_back(line);
  }

  // Gives an object what its element says, and then what stands inside the element.
  void Furnish(SceneObject& object, pugi::xml_node node, bool mirrors) {
    SceneObject* inside = &object;
    std::string_view tag = node.name();
    if (auto element = Elements().find(tag); element != Elements().end()) {
      Reader reader(*this, object, node);
      // The builder returns the object that takes the children, which may lie deeper than the
      // element's own.
      inside = &element->second(object, reader);
      // Components that the builder attached to the object read their fields from the element's
      // attributes. Those of <component> read from their own node.
      for (auto& component : object.Components()) made.emplace_back(component.get(), node);
    } else if (tag != "object" && tag != "template" && tag != "scene" && tag != "use") {
      Problem(node, "there is no such element");
    }
    // Looked at after the builder, which may have set the flag. Below a world nothing is mirrored,
    // whatever the children say.
    mirrors = mirrors && !object.beginsWorld;
    for (auto child : node.children()) {
      if (child.type() != pugi::node_element) continue;
      if (std::string_view(child.name()) == "component")
        AddComponent(object, child);
      else
        AddObject(*inside, child, mirrors);
    }
  }

  void AddComponent(SceneObject& object, pugi::xml_node node) {
    auto type = Types().find(std::string_view(node.attribute("type").value()));
    if (type == Types().end())
      return Problem(node, std::string("no component ") + node.attribute("type").value());
    made.emplace_back(&object.Attach(type->second()), node);
  }

  void AddObject(SceneObject& parent, pugi::xml_node node, bool mirrors) {
    mirrors = mirrors && std::string_view(node.attribute("mirror").value()) != "no";
    std::string_view used = node.attribute("template").value();
    bool isUse = std::string_view(node.name()) == "use";
    SceneObject& object = *SceneObject::Make(
        parent, node.attribute("name").as_string(isUse ? node.attribute("template").value() : node.name()));
    if (isUse) {
      const Source* source = templates.Find(used);
      // The outermost Building has depth 0 and each <use> adds one. A template that uses itself
      // would never end, so at depth 32 no further copy is made.
      if (!source || depth >= kDeepest) return Problem(node, source ? "it holds itself" : "no such template");
      auto top = Only(source->node);
      // The template's own placement comes first; the attributes of <use> are read over it further
      // down and win where both speak.
      ReadPlace(object, top);
      Building(templates, used, depth + 1).Build(object, top, mirrors);
      if (std::string_view(top.attribute("hidden").value()) == "yes") object.Hide();
    }
    ReadPlace(object, node);
    // Remembered for SetRightToLeft. The place is turned only once it is complete, since
    // attributes are written for left to right.
    object.mirrors = mirrors;
    if (mirrors && templates.rightToLeft) object.MirrorPlace();
    if (std::string_view(node.attribute("hidden").value()) == "yes") object.Hide();
    if (!isUse) return Furnish(object, node, mirrors);
    // The copy is furnished already; what stands inside <use> is added to its top.
    for (auto child : node.children())
      if (std::string_view(child.name()) == "component")
        AddComponent(object, child);
      else if (child.type() == pugi::node_element)
        AddObject(object, child, mirrors);
  }

 public:
  // <template> may have a single element inside that is the template's own top: <popup>, <screen>, <object>.
  static pugi::xml_node Only(pugi::xml_node top) {
    pugi::xml_node only;
    for (auto child : top.children()) {
      if (child.type() != pugi::node_element) continue;
      // A second element means that the template itself is the top and holds them both.
      if (only) return top;
      only = child;
    }
    // A lone component needs an object to sit on, and a lone <use> must be made by AddObject as a
    // child, so in both cases <template> stays the top.
    return only && std::string_view(only.name()) != "component" && std::string_view(only.name()) != "use"
               ? only
               : top;
  }

  void ReadPlace(SceneObject& object, pugi::xml_node node) {
    // Starts from what the object has, so an attribute that isn't written changes nothing.
    Placement place = object.Place();
    Hold x{place.anchorMin.x, place.anchorMax.x, place.pivot.x},
        y{place.anchorMin.y, place.anchorMax.y, place.pivot.y};
    if (auto anchor = node.attribute("anchor")) {
      // Both axes go back to the centre first: "left" alone means left and halfway up, and "top
      // wide" is a strip along the upper edge.
      x = y = {};
      for (auto& word : FieldReader::Words(anchor.value())) {
        if (word == "left")
          x = {0, 0, 0};
        else if (word == "right")
          x = {1, 1, 1};
        else if (word == "bottom")
          y = {0, 0, 0};
        else if (word == "top")
          y = {1, 1, 1};
        else if (word == "wide")
          x = {0, 1, 0.5f};
        else if (word == "tall")
          y = {0, 1, 0.5f};
        else if (word == "fill")
          x = y = {0, 1, 0.5f};
        else if (word != "center")
          Problem(node, "anchor: no side is called " + word);
      }
      // The pivot follows the anchor, unless the attribute read next says otherwise.
      place.pivot = {x.pivot, y.pivot};
    }
    ReadOne(node, "pivot", place.pivot);
    ReadOne(node, "pos", place.position);
    ReadOne(node, "size", place.size);
    ReadOne(node, "width", place.size.x);
    ReadOne(node, "height", place.size.y);
    ReadOne(node, "rotation", place.rotation);
    if (auto scale = node.attribute("scale")) {
      float both = 1;
      // "2" scales both axes alike. "2 3" isn't a number as a whole, so it is read as a pair.
      if (FieldReader::Parse(std::string_view(scale.value()), both))
        place.scale = {both, both};
      else
        ReadOne(node, "scale", place.scale);
    }
    std::vector<float> margin;
    ReadOne(node, "margin", margin);
    // The order is left, top, right, bottom. One number counts for all four sides; otherwise the
    // missing ones are 0, so "5 8" becomes 5, 8, 0, 0.
    if (margin.size() == 1) margin.resize(4, margin[0]);
    margin.resize(4);
    // Skipped when neither is written: with margins of 0, PlaceAxis would wipe out the size of a
    // stretched object that its template has already placed.
    if (node.attribute("anchor") || node.attribute("margin")) {
      PlaceAxis(x, margin[0], margin[2], place.pivot.x, place.anchorMin.x, place.anchorMax.x,
                place.position.x, place.size.x);
      PlaceAxis(y, margin[3], margin[1], place.pivot.y, place.anchorMin.y, place.anchorMax.y,
                place.position.y, place.size.y);
    }
    if (node.attribute("heights")) {
      Vec2 parts;
      ReadOne(node, "heights", parts);
      // Comes after the anchor and replaces its vertical part: "0.25 0.75" holds on to the middle
      // half of the parent.
      place.anchorMin.y = parts.x;
      place.anchorMax.y = parts.y;
    }
    object.SetPlace(place);
  }

 private:
  template <class T>
  void ReadOne(pugi::xml_node node, const char* name, T& to) {
    auto attribute = node.attribute(name);
    if (attribute && !FieldReader::Parse(std::string_view(attribute.value()), to))
      Problem(node, std::string(name) + " can't be read: " + attribute.value());
  }

  Templates& templates;
  std::string name;
  int depth;
  std::vector<std::pair<Component*, pugi::xml_node>> made;
};

Templates::Templates() {
  // The function holds this object, so scenes can be made only while it lives. An unknown name is
  // turned down before the stage gets a new scene.
  Of<Scenes>().make = [this](const std::string& name) -> SceneObject* {
    if (!Has(name)) {
      Log::Error("there is no scene {}", name);
      return nullptr;
    }
    SceneObject& top = Of<Stage>().AddScene(name);
    Fill(name, top);
    return &top;
  };
}
Templates::~Templates() = default;

void Templates::AddFolder(const std::string& folder) {
  std::error_code error;
  std::vector<std::string> paths;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder, error))
    if (entry.path().extension() == ".xml") paths.push_back(entry.path().string());
  if (error) Log::Error("templates: {} can't be read: {}", folder, error.message());
  // Folders are listed in no fixed order, and of two templates with one name the later replaces
  // the earlier. Sorting makes the outcome the same everywhere.
  std::sort(paths.begin(), paths.end());
  for (auto& path : paths)
    if (auto text = Files::Read(path)) Add(*text, path);
}

bool Templates::Add(std::string_view text, const std::string& from) {
  // On the heap, because sources keeps a pointer to the file and nodes that live in its document:
  // neither may move when more files are added.
  auto file = std::make_unique<File>();
  auto result = file->document.load_buffer(text.data(), text.size());
  if (!result) {
    problems.push_back(from + " at " + std::to_string(result.offset) + ": " + result.description());
    Log::Error("template {}", problems.back());
    return false;
  }
  // A file holds one template, or several below one element of any other name.
  auto top = file->document.document_element();
  auto add = [&](pugi::xml_node node) {
    // A template without a name couldn't be asked for and is left out.
    if (std::string_view name = node.attribute("name").value(); !name.empty())
      sources[std::string(name)] = {file.get(), node};
  };
  if (std::string_view(top.name()) == "template" || std::string_view(top.name()) == "scene")
    add(top);
  else
    for (auto node : top.children("template")) add(node);
  files.push_back(std::move(file));
  return true;
}

const Templates::Source* Templates::Find(std::string_view name) const {
  auto found = sources.find(name);
  return found == sources.end() ? nullptr : &found->second;
}

bool Templates::Has(std::string_view name) const {
  return Find(name);
}

std::vector<std::string> Templates::Names() const {
  std::vector<std::string> names;
  for (auto& [name, source] : sources) names.push_back(name);
  return names;
}

std::string Templates::NameWith(const char* attribute, std::string_view value) const {
  for (auto& [name, source] : sources)
    if (auto found = Building::Only(source.node).attribute(attribute); found && found.value() == value)
      return name;
  return {};
}

// A world doesn't turn round with the language.
static bool StandsInWorld(const SceneObject& object) {
  for (const SceneObject* o = &object; o; o = o->Parent())
    if (o->beginsWorld) return true;
  return false;
}

SceneObject* Templates::Copy(std::string_view name, SceneObject& parent) {
  const Source* source = Find(name);
  if (!source) {
    Log::Error("there is no template {}", name);
    return nullptr;
  }
  std::shared_ptr<SceneObject> top(new SceneObject(std::string(name) + "(Clone)"));
  top->parent = &parent;
  // The parent owns the copy; the caller gets a bare pointer.
  parent.children.push_back(top);
  Building building(*this, name, 0);
  auto node = Building::Only(source->node);
  building.ReadPlace(*top, node);
  // The mirror attribute is read from <template> itself, while place and hidden come from the top
  // inside it.
  top->mirrors = !StandsInWorld(parent) && std::string_view(source->node.attribute("mirror").value()) != "no";
  if (top->mirrors && rightToLeft) top->MirrorPlace();
  building.Build(*top, node, top->mirrors);
  if (std::string_view(node.attribute("hidden").value()) == "yes") top->shown = false;
  // Comes after Build, so the fields are filled by the time the tree's activity is worked out.
  top->UpdateActive(parent.active);
  parent.Changed();
  return top.get();
}

bool Templates::Fill(std::string_view name, SceneObject& top) {
  const Source* source = Find(name);
  if (!source) {
    Log::Error("there is no template {}", name);
    return false;
  }
  // The object keeps its own place and isn't mirrored, only what is put inside it. The whole
  // <template> is taken as its element, so a single element within becomes a child and not the
  // top.
  Building(*this, name, 0)
      .Build(top, source->node, std::string_view(source->node.attribute("mirror").value()) != "no");
  return true;
}

void Templates::SetRightToLeft(bool on) {
  // MirrorPlace serves for both directions, so a second call with the same value would turn
  // everything back.
  if (rightToLeft == on) return;
  rightToLeft = on;
  std::function<void(SceneObject&)> turn = [&](SceneObject& object) {
    if (object.mirrors) object.MirrorPlace();
    // Children are visited even below an object that isn't mirrored, as each has its own flag.
    // Copies made later look at rightToLeft themselves.
    for (auto& child : object.Children()) turn(*child);
  };
  for (auto& top : Of<Stage>().Tops()) turn(*top);
}
