#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/input/SecondTaps.h"

// A finger, or the mouse as one. Places are on the screen, in reference units from its lower left corner.
struct Pointer {
  enum class Phase { Began, Moved, Still, Ended, Cancelled };
  int id = 0;
  Phase phase = Phase::Began;
  Vec2 position, delta, began;
  double beganAt = 0;
};

// What a component derives from to be tapped. Of what lies under the finger and its parents, the nearest one
// gets the callbacks.
class TapHandler {
 public:
  virtual void OnPress(const Pointer&) {}
  virtual void OnRelease(const Pointer&) {}  // always follows a press
  virtual void OnTap(const Pointer&) {}      // released where it was pressed, and not dragged away

 protected:
  ~TapHandler() = default;
};

// To be dragged. A drag that begins on something that can only be tapped goes to the next above it that can
// be dragged, and the tap is off.
class DragHandler {
 public:
  // A finger has come down there, also on what can be tapped. True when that has stopped what was gliding:
  // then the finger is meant for nothing else.
  virtual bool OnCatch() { return false; }
  virtual void OnDragBegin(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnDragEnd(const Pointer&) {}

 protected:
  ~DragHandler() = default;
};

// To be turned with the wheel.
class WheelHandler {
 public:
  virtual void OnWheel(float /*steps*/) {}  // up is more than 0

 protected:
  ~WheelHandler() = default;
};

// To be typed into while it has the focus.
class KeyHandler {
 public:
  virtual void OnText(const std::string& /*typed*/) {}
  enum class Key { Erase, Delete, Left, Right, Home, End, Enter };
  virtual void OnKey(Key) {}
  virtual bool OnBack() { return false; }  // true when the back key was meant for the typing alone
  virtual void OnFocus() {}
  virtual void OnBlur() {}

 protected:
  ~KeyHandler() = default;
};

// Fingers, keys and the wheel. What arrives between two frames is handed out at the beginning of the next.
class Input {
 public:
  Input();
  // What lies foremost at a point of the screen and catches taps, or null. Whoever draws the screen sets it.
  std::function<SceneObject*(Vec2 position)> finds = [](Vec2) { return nullptr; };
  Component* Tappable(Vec2 position) const;  // a TapHandler, or null

  // Where the window, or a test, puts in what happens.
  void Press(int id, Vec2 position);
  void Move(int id, Vec2 position);
  void Release(int id, Vec2 position);
  // Turns what lies under the pointer; where nothing there can be turned, it is seen as two fingers parting.
  void Wheel(float steps, Vec2 position);
  void Back();
  void Type(const std::string& text);
  void Type(KeyHandler::Key key);
  void Letter(char key);  // a plain key of a keyboard, for the developers' shortcuts
  void CancelAll();       // the window lost them

  const std::vector<Pointer>& Pointers() const { return pointers; }
  double TouchedAt() const { return touchedAt; }  // when a finger was last on the screen
  // How much two fingers, or the wheel, spread in this frame: 1 for not at all.
  float Pinch() const { return pinch; }
  Vec2 PinchCenter() const { return pinchCenter; }
  // True once for each press of the back key, for whoever asks first.
  bool TakeBack() { return std::exchange(back, false); }
  // Never while something is being typed into.
  bool IsLetterPressed(char key) const { return !focus && letters.find(key) != letters.npos; }
  // Whether something of the interface, not of the world, lies under that finger.
  bool IsOverInterface(const Pointer& pointer) const;

  static constexpr double kAlways = 1e9;
  // One switch for all touch. What is switched off twice must be switched on twice. After `seconds` it is off
  // only around the last tap: a finger that has gone on means what it finds.
  void BlockTouch(double seconds = kAlways);
  void AllowTouch() { blocks = std::max(0, blocks - 1); }
  bool IsTouchBlocked() const { return blocks > 0; }
  // Blocks touch as long as it stands, however that ends.
  class Blocked {
   public:
    explicit Blocked(double seconds = kAlways);
    ~Blocked();
    Blocked(const Blocked&) = delete;
    Blocked& operator=(const Blocked&) = delete;
  };

  void SetFocus(Component* handler);  // a KeyHandler, or null
  Component* Focus() const { return focus.get(); }
  // Takes the focus away as the enter key does, a phone's "done".
  void EndTyping();
  bool IsTypingDone() const { return typingDone; }

 private:
  struct Happening {
    enum { Press, Move, Release, Cancel } what;
    int id;
    Vec2 position;
  };
  // What a finger holds.
  struct Hold {
    int id;
    Ref<Component> tapped, dragged;
    bool dragging = false;
  };
  void Deliver();
  bool Take(const Happening& happening);  // false when it has to wait for the next frame
  bool IsBlocked(const Pointer& pointer) const;
  void Turn(float steps, Vec2 at);
  void Begin(Pointer& pointer);
  void Drag(Pointer& pointer);
  void End(Pointer& pointer, bool cancelled);

  std::vector<Happening> waiting;
  std::vector<Pointer> pointers;
  double touchedAt = 0;
  std::vector<Hold> holds;
  SecondTaps secondTaps;
  std::vector<std::function<void()>> typed;
  std::string letters, lettersWaiting;
  std::vector<std::pair<float, Vec2>> turned;  // the wheel, and where
  float pinch = 1;
  Vec2 pinchCenter;
  bool back = false, backWaiting = false;
  int blocks = 0;
  double blockedUntil = 0;  // from then on only around the last tap
  Ref<Component> focus;
  bool typingDone = false;
};
