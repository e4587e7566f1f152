/*
 * Keeps the tree of a scene and carries showing, hiding and destruction down through it. A parent
 * owns its children and components through shared pointers, while `parent` points back without
 * owning. `active` caches whether the object is shown with all its parents; UpdateActive works it
 * out downwards and sends the notices through Wake and Rest. Of the placement nothing is cached:
 * bounds and transforms are worked out from the parents at each call.
 */
#include "engine/core/SceneObject.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"

SceneObject::SceneObject(std::string name) : name(std::move(name)) {}

SceneObject::~SceneObject() {
  // A child may outlive its parent when something else still holds it, and must not point to freed
  // memory then.
  for (auto& child : children) child->parent = nullptr;
}

std::shared_ptr<SceneObject> SceneObject::MakeTop(std::string name) {
  std::shared_ptr<SceneObject> top(new SceneObject(std::move(name)));
  top->place.anchorMin = top->place.anchorMax = top->place.pivot = {0, 0};
  return top;
}

SceneObject* SceneObject::Make(SceneObject& parent, std::string name) {
  std::shared_ptr<SceneObject> made(new SceneObject(std::move(name)));
  made->parent = &parent;
  parent.children.push_back(made);
  made->UpdateActive(parent.active);
  return made.get();
}

void SceneObject::SetName(std::string to) {
  name = std::move(to);
}

bool SceneObject::Is(std::string_view templateName) const {
  std::string_view own = name;
  // One ending of 7 letters is cut from both sides, so "Lamp(Clone)" is "Lamp" and the other way
  // round.
  if (own.ends_with("(Clone)")) own.remove_suffix(7);
  if (templateName.ends_with("(Clone)")) templateName.remove_suffix(7);
  return own == templateName;
}

std::string SceneObject::Path() const {
  return parent ? parent->Path() + "/" + name : name;
}

size_t SceneObject::ChildCount() const {
  return children.size();
}

SceneObject* SceneObject::Child(size_t index) const {
  return index < children.size() ? children[index].get() : nullptr;
}

std::vector<Ref<SceneObject>> SceneObject::Children() const {
  std::vector<Ref<SceneObject>> all;
  for (auto& child : children) all.push_back(child.get());
  return all;
}

SceneObject* SceneObject::Find(std::string_view path) const {
  size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash);
  // The first child of that name decides: when the rest of the path isn't below it, a later
  // sibling of the same name isn't tried.
  for (auto& child : children)
    if (child->name == first) return slash == path.npos ? child.get() : child->Find(path.substr(slash + 1));
  return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view wanted, Look look) const {
  for (auto& child : children) {
    if (look == Look::Shown && !child->active) continue;
    if (child->name == wanted) return child.get();
    if (auto found = child->FindBelow(wanted, look)) return found;
  }
  return nullptr;
}

bool SceneObject::IsBelow(const SceneObject& other) const {
  // Begins with the object itself, which therefore counts as below itself; SetParent relies on
  // that.
  for (auto o = this; o; o = o->parent)
    if (o == &other) return true;
  return false;
}

int SceneObject::Index() const {
  if (!parent) return 0;
  auto& list = parent->children;
  return int(std::find_if(list.begin(), list.end(), [&](auto& c) { return c.get() == this; }) - list.begin());
}

void SceneObject::SetIndex(int index) {
  if (!parent) return;
  auto& list = parent->children;
  auto from = list.begin() + Index(), to = list.begin() + std::clamp(index, 0, int(list.size()) - 1);
  // The others keep their order: in a b c d, moving a to 2 gives b c a d, and moving d to 1 gives
  // a d b c.
  if (from < to) std::rotate(from, from + 1, to + 1);
  if (to < from) std::rotate(to, from, from + 1);
  Changed();
}

void SceneObject::SetLast() {
  if (parent) SetIndex(int(parent->children.size()) - 1);
}

void SceneObject::SetParent(SceneObject& to, Keep keep) {
  // Moving it under itself or one of its descendants would close a loop, and walks up the parents
  // would never end.
  if (to.IsBelow(*this)) return;
  Affine before = InWorld();
  if (parent) {
    // Holds the object while the old parent lets go of its pointer, which may be the last one.
    auto self = std::static_pointer_cast<SceneObject>(shared_from_this());
    std::erase(parent->children, self);
    to.children.push_back(std::move(self));
  }
  parent = &to;
  if (keep == Keep::OnScreen) {
    // The old place in the world as seen from the new parent, taken apart into rotation and scale.
    // With a = 0, b = 2, c = -2, d = 0 the stretch is 2, the rotation 90 degrees and the second
    // scale 4 / 2 = 2. A mirrored object gets a negative second scale.
    Affine now = to.InWorld().Inverse() * before;
    float stretch = std::hypot(now.a, now.b);
    place.rotation = std::atan2(now.b, now.a) * 180 / 3.14159265f;
    place.scale = {stretch, stretch > 0 ? (now.a * now.d - now.b * now.c) / stretch : 0};
    SetLocalPosition({now.tx, now.ty});
  }
  UpdateActive(to.active);
  Changed();
}

void SceneObject::KeepAcrossScenes() {
  SetParent(Of<Stage>().Kept());
}

Component& SceneObject::Attach(std::shared_ptr<Component> component) {
  Component& added = *component;
  added.object = this;
  components.push_back(std::move(component));
  // On a hidden object OnCreate waits until UpdateActive first shows it.
  if (active) Wake(added);
  Changed();
  return added;
}

void SceneObject::Visit(Look look, const std::function<bool(Component&)>& visitor) const {
  VisitBelow(look, visitor);
}

bool SceneObject::VisitBelow(Look look, const std::function<bool(Component&)>& visitor) const {
  // True here means only that the walk goes on with the siblings; false from the visitor ends the
  // whole walk.
  if (look == Look::Shown && !active) return true;
  for (auto& c : components)
    if (!visitor(*c)) return false;
  for (auto& child : children)
    if (!child->VisitBelow(look, visitor)) return false;
  return true;
}

void SceneObject::SetShown(bool on) {
  if (shown == on) return;
  shown = on;
  UpdateActive(parent ? parent->active : active);
  Changed();
}

void SceneObject::UpdateActive(bool parentActive) {
  bool now = parentActive && shown && !ending;
  if (now == active) return;
  // Set before the notices, so that code they call sees the new state and a nested change is
  // noticed by the checks below.
  active = now;
  // The notices may change what stands here, and may turn this very object round again.
  for (auto& c : std::vector(components)) {
    if (active != now) return;
    if (now)
      Wake(*c);
    else {
      Rest(*c);
      // After OnDisable, so that routines started in there end as well.
      Of<Routines>().StopAll(*c);
    }
  }
  for (auto& child : std::vector(children)) {
    if (active != now) return;
    // A notice may have moved the child to another parent, which then decides about it.
    if (child->parent == this) child->UpdateActive(now);
  }
}

void SceneObject::Wake(Component& c) {
  if (!c.IsAlive()) return;
  if (!c.created) {
    c.created = true;
    Run::Current().Guard("OnCreate", &c, [&] { c.OnCreate(); });
  }
  // Asked again because OnCreate may have hidden the object, or disabled or destroyed the
  // component. One that isn't enabled gets OnCreate all the same, but no OnEnable.
  if (!active || !c.enabled || c.awake || !c.IsAlive()) return;
  c.awake = true;
  // Rest doesn't take it off the stage's list, so this keeps it from being entered twice when it
  // is shown again.
  if (!c.hasFrames) {
    c.hasFrames = true;
    Of<Stage>().withFrames.push_back(&c);
  }
  Run::Current().Guard("OnEnable", &c, [&] { c.OnEnable(); });
}

void SceneObject::Rest(Component& c) {
  if (!c.awake) return;
  c.awake = false;
  Run::Current().Guard("OnDisable", &c, [&] { c.OnDisable(); });
}

void SceneObject::End(Component& c) {
  if (!c.IsAlive()) return;
  Rest(c);
  if (c.created) Run::Current().Guard("OnDestroy", &c, [&] { c.OnDestroy(); });
  // Only after OnDisable and OnDestroy, so that references to the component still work inside
  // them.
  c.EndLife();
  Of<Routines>().StopAll(c);
}

void SceneObject::EndAll() {
  if (ending) return;
  // Set first: a second call from OnDestroy returns at once, and UpdateActive can't make the
  // object active again.
  ending = true;
  for (auto& c : std::vector(components)) End(*c);
  for (auto& child : std::vector(children)) child->EndAll();
  active = false;
  EndLife();
}

void SceneObject::DestroyNow() {
  if (ending || !parent) return;
  // Must come before the end: without a parent and no longer active, the object would report
  // nothing.
  Changed();
  auto self = std::static_pointer_cast<SceneObject>(shared_from_this());
  EndAll();
  std::erase(parent->children, self);
  parent = nullptr;
  // The stage keeps the memory for now, so a method of this object that is still running can
  // return.
  Of<Stage>().gone.push_back(std::move(self));
}

void SceneObject::Destroy() {
  // Only noted: the object is still alive when this returns.
  Of<Stage>().dying.emplace_back(0, this);
}

void SceneObject::Destroy(double afterSeconds) {
  auto& stage = Of<Stage>();
  stage.dying.emplace_back(stage.Time() + afterSeconds, this);
}

void SceneObject::Changed() {
  // The parent counts too, because an object that has just been hidden is no longer active itself,
  // yet the picture changes.
  if (active || (parent && parent->active)) Of<Stage>().Changed();
}

template <class T>
void SceneObject::Set(T& part, const T& to) {
  if (part == to) return;
  part = to;
  Changed();
}

void SceneObject::SetPlace(const Placement& to) {
  Set(place, to);
}

void SceneObject::SetPosition(Vec2 position) {
  Set(place.position, position);
}

Vec2 SceneObject::AnchorPoint() const {
  if (!parent || beginsWorld) return {};
  Rect around = parent->Bounds();
  // Between differing anchors the pivot picks the point. In a parent from -50 to 50, anchors 0 and
  // 1 with pivot 0.5 give 0; both anchors at 1 give 50.
  Vec2 anchor = place.anchorMin + (place.anchorMax - place.anchorMin) * place.pivot;
  return Vec2{around.x, around.y} + around.Size() * anchor;
}

Vec2 SceneObject::LocalPosition() const {
  return AnchorPoint() + place.position;
}
void SceneObject::SetLocalPosition(Vec2 position) {
  SetPosition(position - AnchorPoint());
}

void SceneObject::SetWorldPosition(Vec2 position) {
  SetLocalPosition(parent && !beginsWorld ? parent->FromWorld(position) : position);
}

void SceneObject::SetRotation(float degrees) {
  Set(place.rotation, degrees);
}

void SceneObject::SetScale(Vec2 scale) {
  Set(place.scale, scale);
}

void SceneObject::SetSize(Vec2 size) {
  // The part of the size that the anchors take from the parent. In a parent 100 wide with anchors
  // 0 and 1, a wanted 80 is stored as -20, and Bounds adds the 100 again.
  Vec2 held = parent ? parent->Bounds().Size() * (place.anchorMax - place.anchorMin) : Vec2{};
  Set(place.size, size - held);
}

void SceneObject::SetPivot(Vec2 pivot) {
  Set(place.pivot, pivot);
}

Rect SceneObject::Bounds() const {
  Vec2 size = place.size;
  if (parent && place.anchorMin != place.anchorMax)
    size += parent->Bounds().Size() * (place.anchorMax - place.anchorMin);
  // The pivot is the origin: 80 wide with pivot 0.25 reaches from -20 to 60.
  return {-place.pivot.x * size.x, -place.pivot.y * size.y, size.x, size.y};
}

Affine SceneObject::InParent() const {
  return Affine::Make(LocalPosition(), place.rotation, place.scale);
}

Affine SceneObject::InWorld() const {
  return parent && !beginsWorld ? parent->InWorld() * InParent() : InParent();
}

void SceneObject::MirrorPlace() {
  // Kept because the next line overwrites it. Anchors 0 and 0.25 become 0.75 and 1, and a position
  // of 10 becomes -10.
  float left = place.anchorMin.x;
  place.anchorMin.x = 1 - place.anchorMax.x;
  place.anchorMax.x = 1 - left;
  place.pivot.x = 1 - place.pivot.x;
  place.position.x = -place.position.x;
  Changed();
}
