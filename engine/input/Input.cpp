/*
 * Queues what fingers, wheel and keys do between two frames and hands it out in Deliver, to the
 * components under the finger or with the focus. Press, Move, Release and the like merely fill
 * lists; Take then brings a finger's Pointer up to date and leads to Begin, Drag and End. Begin
 * picks the components a finger will deal with and keeps them in a Hold, which the other two look
 * up by the finger's id.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"

namespace {

constexpr float kDragFrom = 20;     // how far a finger may slip and still tap
constexpr float kPinchStep = 1.1f;  // how far a step of the wheel parts two fingers

// The nearest component above that takes such notices.
template <class Handler>
Component* Above(SceneObject* object) {
  for (; object; object = object->Parent())
    for (auto& c : object->Components())
      if (c->IsEnabled() && dynamic_cast<Handler*>(c.get())) return c.get();
  return nullptr;
}

// A null component, or one that isn't such a Handler, makes the cast null, and nothing is called.
// Callers needn't check first.
template <class Handler, class Notice>
void Tell(const Ref<Component>& to, const char* what, Notice notice) {
  Component* component = to.get();
  if (auto handler = dynamic_cast<Handler*>(component))
    Run::Current().Guard(what, component, [&] { notice(*handler); });
}

}  // namespace

Input::Input() {
  Of<Stage>().At(Phase::Input, [this] { Deliver(); });
}

void Input::Press(int id, Vec2 at) {
  waiting.push_back({Happening::Press, id, at});
}
void Input::Move(int id, Vec2 at) {
  waiting.push_back({Happening::Move, id, at});
}
void Input::Release(int id, Vec2 at) {
  waiting.push_back({Happening::Release, id, at});
}
void Input::CancelAll() {
  for (auto& p : pointers) waiting.push_back({Happening::Cancel, p.id, p.position});
}
void Input::Wheel(float steps, Vec2 at) {
  turned.emplace_back(steps, at);
}
void Input::Back() {
  backWaiting = true;
}
void Input::Letter(char key) {
  lettersWaiting += key;
}

void Input::Type(const std::string& text) {
  typed.push_back(
      [this, text] { Tell<KeyHandler>(focus, "OnText", [&](KeyHandler& h) { h.OnText(text); }); });
}
void Input::Type(KeyHandler::Key key) {
  typed.push_back([this, key] { Tell<KeyHandler>(focus, "OnKey", [&](KeyHandler& h) { h.OnKey(key); }); });
}

void Input::BlockTouch(double seconds) {
  double until = Of<Stage>().Time() + seconds;
  // A block inside another can lengthen the time but not shorten it: 5 s asked for at 10 and 1 s
  // at 11 last until 15. With no other block standing, the old end is forgotten.
  blockedUntil = blocks > 0 ? std::max(blockedUntil, until) : until;
  ++blocks;
}

bool Input::IsBlocked(const Pointer& pointer) const {
  // A finger that came down before the block is caught too, as its beganAt is earlier than the
  // end; so its release brings no tap.
  return blocks > 0 && pointer.beganAt < blockedUntil;
}

Input::Blocked::Blocked(double seconds) {
  Of<Input>().BlockTouch(seconds);
}
Input::Blocked::~Blocked() {
  Of<Input>().AllowTouch();
}

void Input::SetFocus(Component* handler) {
  if (focus == handler) return;
  if (handler) typingDone = false;
  // The focus has changed before OnBlur runs, so a handler that asks for Focus there sees the new
  // one.
  auto before = std::exchange(focus, handler);
  Tell<KeyHandler>(before, "OnBlur", [](KeyHandler& h) { h.OnBlur(); });
  Tell<KeyHandler>(focus, "OnFocus", [](KeyHandler& h) { h.OnFocus(); });
}

void Input::EndTyping() {
  typingDone = true;
  SetFocus(nullptr);
}

Component* Input::Tappable(Vec2 position) const {
  return Above<TapHandler>(finds(position));
}

bool Input::IsOverInterface(const Pointer& pointer) const {
  SceneObject* foremost = finds(pointer.position);
  if (!foremost) return false;
  for (auto o = foremost; o; o = o->Parent())
    if (o->beginsWorld) return false;
  return true;
}

void Input::Deliver() {
  back = std::exchange(backWaiting, false);
  if (back) Tell<KeyHandler>(focus, "OnBack", [&](KeyHandler& h) { back = !h.OnBack(); });
  letters = std::exchange(lettersWaiting, {});
  pinch = 1;
  for (auto& [steps, at] : std::exchange(turned, {})) Turn(steps, at);
  // Fingers that went up stay in the list for the rest of that frame, so that others can see how
  // they ended.
  std::erase_if(pointers, [](auto& p) {
    return p.phase == Pointer::Phase::Ended || p.phase == Pointer::Phase::Cancelled;
  });
  for (auto& p : pointers) {
    p.phase = Pointer::Phase::Still;
    p.delta = {};
  }
  float apart = pointers.size() == 2 ? (pointers[0].position - pointers[1].position).Length() : 0;

  // A finger that was pressed in this frame keeps what else it did for the next one, so that nobody misses
  // it.
  std::vector<Happening> later;
  // The queue is emptied before the loop, so what a handler adds meanwhile lands in a fresh one;
  // what was put off goes in front of it to keep the order.
  for (auto& happening : std::exchange(waiting, {}))
    if (!Take(happening)) later.push_back(happening);
  waiting.insert(waiting.begin(), later.begin(), later.end());

  // Fingers are only added after `apart` was measured, so two then and two now are the same two.
  // From 200 apart to 300 gives 1.5, multiplied with what the wheel did.
  if (pointers.size() == 2 && apart > 0) {
    pinch *= (pointers[0].position - pointers[1].position).Length() / apart;
    pinchCenter = (pointers[0].position + pointers[1].position) * 0.5f;
  }
  if (!pointers.empty()) touchedAt = Of<Stage>().Time();
  for (auto& type : std::exchange(typed, {})) type();
}

// A quick tap whose press and release arrive in one frame is taken as Began now and Ended in the
// next. A press under an id still in the list waits until the old finger has been removed.
bool Input::Take(const Happening& h) {
  auto found = std::find_if(pointers.begin(), pointers.end(), [&](auto& p) { return p.id == h.id; });
  if (found == pointers.end()) {
    if (h.what != Happening::Press) return true;  // of a finger that was cancelled
    pointers.push_back({h.id, Pointer::Phase::Began, h.position, {}, h.position, Of<Stage>().Time()});
    Pointer pointer = pointers.back();
    Begin(pointer);
    return true;
  }
  bool isTaken = found->phase == Pointer::Phase::Began || found->phase == Pointer::Phase::Ended;
  if (isTaken || h.what == Happening::Press) return false;
  // Of two fingers that go up together one is first: what it taps may take away what lies under the other.
  auto isUp = [](auto& p) { return p.phase == Pointer::Phase::Ended; };
  // Three fingers lifted at once are thus released over three frames.
  if (h.what == Happening::Release && std::ranges::any_of(pointers, isUp)) return false;
  found->delta += h.position - found->position;
  found->position = h.position;
  found->phase = h.what == Happening::Move      ? Pointer::Phase::Moved
                 : h.what == Happening::Release ? Pointer::Phase::Ended
                                                : Pointer::Phase::Cancelled;
  Pointer pointer = *found;
  Drag(pointer);
  if (h.what != Happening::Move) End(pointer, h.what == Happening::Cancel);
  return true;
}

void Input::Turn(float steps, Vec2 at) {
  if (IsTouchBlocked()) return;
  if (Component* wheel = Above<WheelHandler>(finds(at)))
    return Tell<WheelHandler>(wheel, "OnWheel", [&](WheelHandler& h) { h.OnWheel(steps); });
  pinch *= std::pow(kPinchStep, steps);
  pinchCenter = at;
}

void Input::Begin(Pointer& pointer) {
  Hold hold{pointer.id, nullptr, nullptr};
  bool isBlocked = IsBlocked(pointer) || (IsTouchBlocked() && secondTaps.IsNear(pointer.position));
  if (SceneObject* foremost = isBlocked ? nullptr : finds(pointer.position)) {
    hold.dragged = Above<DragHandler>(foremost);
    bool hasCaught = false;
    Tell<DragHandler>(hold.dragged, "OnCatch", [&](DragHandler& h) { hasCaught = h.OnCatch(); });
    Component* tapped = Above<TapHandler>(foremost);
    // The order matters: IsMeant notes down the tap it is asked about, and a finger that stopped a
    // glide mustn't count as one.
    if (!hasCaught && secondTaps.IsMeant(pointer.position, tapped)) hold.tapped = tapped;
  } else {
    secondTaps.OnMissed(pointer.position);
  }
  // What was being typed into hears of its end before whatever took the focus from it.
  if (focus && hold.tapped != focus) SetFocus(nullptr);
  holds.push_back(hold);
  Tell<TapHandler>(hold.tapped, "OnPress", [&](TapHandler& h) { h.OnPress(pointer); });
}

void Input::Drag(Pointer& pointer) {
  auto hold = std::find_if(holds.begin(), holds.end(), [&](auto& h) { return h.id == pointer.id; });
  if (hold == holds.end() || !hold->dragged) return;
  auto dragged = hold->dragged;
  if (!hold->dragging) {
    // Measured from where the finger came down: 12 across and 16 up make 20, and the drag begins.
    if ((pointer.position - pointer.began).Length() < kDragFrom) return;
    hold->dragging = true;
    if (auto tapped = std::exchange(hold->tapped, nullptr); tapped && tapped != dragged)
      Tell<TapHandler>(tapped, "OnRelease", [&](TapHandler& h) { h.OnRelease(pointer); });
    Tell<DragHandler>(dragged, "OnDragBegin", [&](DragHandler& h) { h.OnDragBegin(pointer); });
  }
  if (pointer.delta != Vec2{})
    Tell<DragHandler>(dragged, "OnDrag", [&](DragHandler& h) { h.OnDrag(pointer); });
}

void Input::End(Pointer& pointer, bool cancelled) {
  auto found = std::find_if(holds.begin(), holds.end(), [&](auto& h) { return h.id == pointer.id; });
  if (found == holds.end()) return;
  Hold hold = *found;
  holds.erase(found);
  if (hold.dragging)
    Tell<DragHandler>(hold.dragged, "OnDragEnd", [&](DragHandler& h) { h.OnDragEnd(pointer); });
  if (!hold.tapped) return;
  Tell<TapHandler>(hold.tapped, "OnRelease", [&](TapHandler& h) { h.OnRelease(pointer); });
  // OnRelease has answered the press by now; just the tap is withheld.
  if (cancelled || IsBlocked(pointer)) return;
  // What lies in a world comes along with a finger that moves the view.
  bool hasSlipped = (pointer.position - pointer.began).Length() >= kDragFrom;
  if (hasSlipped && !IsOverInterface(pointer)) return;
  // Looked up anew, as the component may have been covered or moved since the press.
  if (Tappable(pointer.position) == hold.tapped.get())
    Tell<TapHandler>(hold.tapped, "OnTap", [&](TapHandler& h) { h.OnTap(pointer); });
}
