#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"

// Where other parts of the engine take their turn in a frame.
enum class Phase { Input, Motion, Layout, Drawing };

// All current scenes, and the frame that moves them.
class Stage {
 public:
  Stage();
  ~Stage();

  // One frame: input, delayed calls, OnStart, OnFrame, motion, routines, OnLateFrame, layout, drawing, the
  // ends of the frame, destruction, and changes of scene.
  void Frame(double seconds);
  void At(Phase phase, std::function<void()> operation);

  double pace = 1;                      // how many seconds of the game pass in one: more to hurry what plays
  double Time() const { return time; }  // game time since the start of the run
  double Delta() const { return delta; }  // seconds of this frame
  long FrameCount() const { return frames; }

  // The one beat, 30 times a second, on which everything moves that goes on for ever, so that the screen is
  // redrawn for all of it at once. Large crowds move only on every fifth or so.
  bool IsBeat(int every = 1) const { return onBeat && beats % every == 0; }
  double BeatDelta() const { return beatDelta; }  // seconds between the last two

  // The tops of the scenes, the oldest first; the one that stays for the whole run is not among them.
  std::vector<Ref<SceneObject>> Scenes() const;
  // The one that new things belong to.
  SceneObject& Scene() const;
  void SetScene(SceneObject& top);
  SceneObject& Kept() const { return *kept; }
  // A new scene, asleep until `Begin`, so that it can be filled first.
  SceneObject& AddScene(std::string name);
  void Begin(SceneObject& top);
  // Sends the notices of its end and removes it.
  void RemoveScene(SceneObject& top);
  // Done after the current frame has ended; how scenes change.
  void AfterFrame(std::function<void()> operation);

  // The screen in reference units: in the shape of the device's, from a square to 21:9, and always so large
  // that 1080 x 1920 of them are free of whatever hides parts of it.
  Vec2 ScreenSize() const { return screenSize; }
  void SetDevice(Vec2 size);  // in any unit: only the shape counts
  // The part of it that nothing hides. All scenes stay inside it; a `Backdrop` reaches beyond.
  Rect SafeArea() const;
  void SetHidden(float above, float below);  // by the device: its notch and its bar
  void SetBanner(float height);              // by an ad, which lies just below the safe area; 0 without one

  // Everywhere, also among what stays for the whole run.
  template <class T>
  T* Find(Look look = Look::Shown) const {
    for (auto& top : Tops())
      if (auto t = top->GetBelow<T>(look)) return t;
    return nullptr;
  }
  template <class T>
  std::vector<Ref<T>> All(Look look = Look::Shown) const {
    std::vector<Ref<T>> all;
    for (auto& top : Tops())
      for (auto& t : top->AllBelow<T>(look)) all.push_back(t);
    return all;
  }
  SceneObject* FindObject(std::string_view name, Look look = Look::Shown) const;

  // Something visible has changed. Layout and drawing remember the count at which they last ran.
  void Changed() { ++changes; }
  long Changes() const { return changes; }

  // The app's own notices.
  void Pause(bool paused);
  void Focus(bool focused);
  void Quit();

 private:
  friend class SceneObject;
  friend class Component;
  friend class Templates;

  struct Call {
    double at, interval;
    Ref<Component> target;
    Operation operation;
    std::function<void()> call;
  };

  std::vector<std::shared_ptr<SceneObject>> Tops() const;
  void FitScreen();
  void Fit(SceneObject& top) const;
  void RunCalls();
  void RunFrames();
  void RunBeat();
  void RunLateFrames();
  void RunPhase(Phase phase);
  void DestroyDue();
  void Tell(const char* what, const std::function<void(Component&)>& notice);

  double time = 0, delta = 0;
  double sinceBeat = 0, beatDelta = 0;
  long frames = 0, beats = 0;
  bool onBeat = false;
  long changes = 1;
  Vec2 device{1080, 1920}, screenSize = device;
  float hiddenAbove = 0, hiddenBelow = 0, banner = 0;
  std::shared_ptr<SceneObject> kept, scene;
  std::vector<std::shared_ptr<SceneObject>> scenes;
  std::vector<Component*> withFrames;  // those awake now, and some that no longer are
  std::vector<Call> calls;
  std::vector<std::pair<double, Ref<SceneObject>>> dying;
  std::vector<std::shared_ptr<Entity>> gone;  // freed when no call can be inside any more
  std::vector<std::function<void()>> afterFrame;
  std::vector<std::pair<Phase, std::function<void()>>> phases;
};
