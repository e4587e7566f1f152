#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Geometry.h"

class DrawTarget;

// The game's window on the desktop: a phone held upright. What happens in it goes to the input.
class Window {
 public:
  // None, with the reason, when there is no display.
  static std::unique_ptr<Window> Open(const std::string& title, std::string& whyNot);
  ~Window();
  Window(const Window&) = delete;

  // Hands over what has happened since the last call; false once the player has closed it.
  bool TakeEvents(Vec2 reference);
  bool WasResized();
  bool IsSeen() const;  // not put aside by the player
  Vec2 Size() const;    // in pixels
  // Has the picture drawn and shows it.
  void Show(const std::function<void(DrawTarget&)>& draw);
  void Shake();  // instead of a phone's vibration

 private:
  struct Inside;
  explicit Window(std::unique_ptr<Inside> inside);
  std::unique_ptr<Inside> inside;
};
