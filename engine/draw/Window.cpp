#include "engine/draw/Window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cstring>
#include <map>
#include <optional>

#include "base/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CardTarget.h"
#include "engine/input/Input.h"

namespace {

void TakeKey(Input& input, const SDL_KeyboardEvent& e) {
  using Key = KeyHandler::Key;
  static const std::map<SDL_Keycode, Key> editing = {
      {SDLK_BACKSPACE, Key::Erase}, {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},
      {SDLK_RIGHT, Key::Right},     {SDLK_HOME, Key::Home},     {SDLK_END, Key::End},
      {SDLK_RETURN, Key::Enter},    {SDLK_KP_ENTER, Key::Enter}};
  SDL_Keycode key = e.keysym.sym;
  if (auto known = editing.find(key); known != editing.end()) return input.Type(known->second);
  if (e.repeat) return;
  if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) return input.Back();
  if (key >= 'a' && key <= 'z') input.Letter(char(key - 'a' + 'A'));
}

// Without a card OpenGL may be there all the same, computed by the processor and much slower than MemoryTarget.
bool IsOpenGlComputed() {
  auto name = reinterpret_cast<const unsigned char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  constexpr unsigned kRenderer = 0x1F01;
  auto text = name && SDL_GL_GetCurrentContext() ? reinterpret_cast<const char*>(name(kRenderer)) : nullptr;
  return text && (std::strstr(text, "llvmpipe") || std::strstr(text, "softpipe") || std::strstr(text, "SwiftShader"));
}

}  // namespace

struct Window::Inside {
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  std::unique_ptr<DrawTarget> target;
  bool resized = true, onCard = false;
  int shakes = 0;
  std::optional<ChangeFinder> finder;
  SDL_Surface* shown = nullptr;
};

Window::Window(std::unique_ptr<Inside> inside) : inside(std::move(inside)) {}

std::unique_ptr<Window> Window::Open(const std::string& title, std::string& whyNot) {
  // Else SDL shows even pictures from memory through OpenGL, which computes them once more without a card.
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    whyNot = SDL_GetError();
    return nullptr;
  }
  std::string driver = SDL_GetCurrentVideoDriver() ? SDL_GetCurrentVideoDriver() : "none";
  if (driver == "offscreen" || driver == "dummy" || driver == "none") {
    whyNot = "there is no display";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  // As high as the display allows, in the shape of a phone.
  SDL_Rect room{0, 0, 1280, 960};
  SDL_GetDisplayUsableBounds(0, &room);
  int height = std::clamp(room.h - 60, 480, 1280), width = height * 9 / 16;
  auto made = std::make_unique<Inside>();
  made->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                  height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!made->window) {
    whyNot = SDL_GetError();
    return nullptr;
  }
  made->renderer = SDL_CreateRenderer(made->window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
  SDL_RendererInfo info{};
  if (made->renderer) SDL_GetRendererInfo(made->renderer, &info);
  made->onCard = made->renderer && std::strcmp(info.name, "software") != 0 && !IsOpenGlComputed();
  if (made->renderer && !made->onCard) {
    SDL_DestroyRenderer(made->renderer);
    made->renderer = nullptr;
  }
  Log::Info("drawing with {} on {}", made->onCard ? info.name : "the processor", driver);
  return std::unique_ptr<Window>(new Window(std::move(made)));
}

Window::~Window() {
  inside->target.reset();
  if (inside->renderer) SDL_DestroyRenderer(inside->renderer);
  SDL_DestroyWindow(inside->window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::WasResized() {
  if (inside->resized) inside->finder.reset();  // all is shown anew
  return std::exchange(inside->resized, false);
}

DrawTarget& Window::Target() {
  if (inside->onCard) {
    if (!inside->target) inside->target = std::make_unique<CardTarget>(inside->renderer);
    return *inside->target;
  }
  int width = 0, height = 0;
  SDL_GetWindowSize(inside->window, &width, &height);
  if (!inside->target || inside->target->Width() != width || inside->target->Height() != height)
    inside->target = std::make_unique<MemoryTarget>(width, height);
  return *inside->target;
}

void Window::Present() {
  if (inside->onCard) {
    static_cast<CardTarget&>(*inside->target).Finish();
    return SDL_RenderPresent(inside->renderer);
  }
  auto& picture = static_cast<MemoryTarget&>(*inside->target).Picture();
  SDL_Surface* screen = SDL_GetWindowSurface(inside->window);
  SDL_Surface* drawn = SDL_CreateRGBSurfaceWithFormatFrom(picture.Own(), picture.width, picture.height, 32,
                                                          picture.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetSurfaceBlendMode(drawn, SDL_BLENDMODE_NONE);
  if (screen && drawn) SDL_BlitSurface(drawn, nullptr, screen, nullptr);
  SDL_FreeSurface(drawn);
  SDL_UpdateWindowSurface(inside->window);
}

void Window::Show(const std::function<void(DrawTarget&)>& draw) {
  DrawTarget& target = Target();
  if (inside->onCard) {
    draw(target);
    return Present();
  }
  int width = target.Width(), height = target.Height();
  SDL_Surface* screen = SDL_GetWindowSurface(inside->window);
  if (!screen) return;
  if (!inside->finder || inside->finder->Width() != width || inside->finder->Height() != height || inside->shown != screen)
    inside->finder.emplace(width, height);
  inside->shown = screen;
  draw(*inside->finder);
  auto parts = inside->finder->Changes();
  if (parts.empty()) return;
  auto& memory = static_cast<MemoryTarget&>(target);
  memory.SetParts(parts);
  draw(memory);
  auto& picture = memory.Picture();
  SDL_Surface* drawn = SDL_CreateRGBSurfaceWithFormatFrom(picture.Own(), width, height, 32, width * 4,
                                                          SDL_PIXELFORMAT_RGBA32);
  SDL_SetSurfaceBlendMode(drawn, SDL_BLENDMODE_NONE);
  std::vector<SDL_Rect> rects;
  for (auto& p : parts) {
    SDL_Rect rect{p.left, p.top, p.right - p.left, p.bottom - p.top}, to = rect;
    SDL_BlitSurface(drawn, &rect, screen, &to);
    rects.push_back(rect);
  }
  SDL_FreeSurface(drawn);
  SDL_UpdateWindowSurfaceRects(inside->window, rects.data(), int(rects.size()));
}

void Window::Shake() {
  inside->shakes = 6;
}

bool Window::TakeEvents(Vec2 reference) {
  auto& input = Of<Input>();
  if (inside->shakes > 0) {
    int x = 0, y = 0;
    SDL_GetWindowPosition(inside->window, &x, &y);
    SDL_SetWindowPosition(inside->window, x + (inside->shakes-- % 2 ? -6 : 6), y);
  }
  int width = 0, height = 0;
  SDL_GetWindowSize(inside->window, &width, &height);
  Canvas canvas(Target(), reference);
  float density = float(Target().Width()) / float(std::max(1, width));
  auto place = [&](float x, float y) { return canvas.FromPixels(Vec2{x, y} * density); };

  bool open = true;
  for (SDL_Event e; SDL_PollEvent(&e);) switch (e.type) {
      case SDL_QUIT:
        open = false;
        break;
      case SDL_WINDOWEVENT:
        if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED || e.window.event == SDL_WINDOWEVENT_EXPOSED)
          inside->resized = true;
        if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
          input.CancelAll();
          Of<Stage>().Focus(false);
        }
        if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Of<Stage>().Focus(true);
        if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) Of<Stage>().Pause(true);
        if (e.window.event == SDL_WINDOWEVENT_RESTORED) Of<Stage>().Pause(false);
        break;
      case SDL_MOUSEBUTTONDOWN:
        if (e.button.button == SDL_BUTTON_LEFT) input.Press(0, place(float(e.button.x), float(e.button.y)));
        break;
      case SDL_MOUSEMOTION:
        input.Move(0, place(float(e.motion.x), float(e.motion.y)));
        break;
      case SDL_MOUSEBUTTONUP:
        if (e.button.button == SDL_BUTTON_LEFT) input.Release(0, place(float(e.button.x), float(e.button.y)));
        break;
      case SDL_FINGERDOWN:
        input.Press(1 + int(e.tfinger.fingerId % 100),
                    place(e.tfinger.x * float(width), e.tfinger.y * float(height)));
        break;
      case SDL_FINGERMOTION:
        input.Move(1 + int(e.tfinger.fingerId % 100),
                   place(e.tfinger.x * float(width), e.tfinger.y * float(height)));
        break;
      case SDL_FINGERUP:
        input.Release(1 + int(e.tfinger.fingerId % 100),
                      place(e.tfinger.x * float(width), e.tfinger.y * float(height)));
        break;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        input.Wheel(e.wheel.preciseY, place(float(x), float(y)));
        break;
      }
      case SDL_TEXTINPUT:
        input.Type(e.text.text);
        break;
      case SDL_KEYDOWN:
        TakeKey(input, e.key);
        break;
      default:
        break;
    }
  return open;
}
