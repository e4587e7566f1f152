#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/Loop.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"

class Window;

// One running game on a loop: it makes the run, reads what the assets folder holds, moves the frames and
// draws them.
class Engine {
 public:
  struct Options {
    std::string data;  // the folder of this installation
    bool window = false;
    Vec2 screen{1080, 1920};  // its shape, without a window
  };
  Engine(Loop& loop, const Options& options);
  ~Engine();

  ::Run& TheRun() { return run; }
  Loop& TheLoop() { return loop; }
  Window* TheWindow() { return window.get(); }
  // Why there is no window though one was wanted.
  const std::string& WhyNoWindow() const { return whyNoWindow; }

  // One frame of that many seconds.
  void Frame(double seconds);
  // On the real clock until the window is closed, the game asks to quit, or so many seconds have passed.
  void Play(double seconds = 0);
  void Quit() { quits = true; }

  // What the screen shows, as it would be drawn at that width.
  std::string Picture(int width = 720);

  // The folder that holds the built art, fonts, sounds and the link to the assets: where the program lies.
  static std::string Folder();

 private:
  void Draw();
  Loop& loop;
  ::Run run;
  std::unique_ptr<Window> window;
  std::string whyNoWindow;
  long drawn = -1;
  bool quits = false;
  double tidiedAt = 0;
};

// The loop that the current run lives on.
struct LoopLink {
  Loop* loop = nullptr;
};
inline Loop& TheLoop() {
  return *Of<LoopLink>().loop;
}
