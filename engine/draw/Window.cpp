#include "engine/draw/Window.h"

#include <SDL2/SDL.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstring>
#include <map>

#include "base/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CardTarget.h"
#include "engine/draw/MemoryScreen.h"
#include "engine/input/Input.h"

namespace {

// The mouse is 0.
int IdOf(const SDL_TouchFingerEvent& finger) {
  return 1 + int(finger.fingerId % 100);
}

void TellStage(Uint8 windowEvent) {
  auto& stage = Of<Stage>();
  if (windowEvent == SDL_WINDOWEVENT_FOCUS_LOST) {
    Of<Input>().CancelAll();
    stage.Focus(false);
  }
  if (windowEvent == SDL_WINDOWEVENT_FOCUS_GAINED) stage.Focus(true);
  if (windowEvent == SDL_WINDOWEVENT_MINIMIZED) stage.Pause(true);
  if (windowEvent == SDL_WINDOWEVENT_RESTORED) stage.Pause(false);
}

// AltGr isn't among them: it writes letters.
bool IsShortcut(int held) {
  return held & (KMOD_CTRL | KMOD_LALT | KMOD_GUI);
}

// Ctrl and V, or Shift and Insert. Arabic and Hindi keyboards have another letter on the key of the V.
bool IsPaste(const SDL_Keysym& key) {
  if (key.sym == SDLK_INSERT) return key.mod & KMOD_SHIFT;
  bool isV = key.sym == SDLK_v || (key.sym > 0x7F && key.scancode == SDL_SCANCODE_V);
  return isV && (key.mod & KMOD_CTRL);
}

void Paste(Input& input) {
  char* text = SDL_GetClipboardText();
  if (text) input.Type(text);
  SDL_free(text);
}

void TakeKey(Input& input, const SDL_KeyboardEvent& e) {
  using Key = KeyHandler::Key;
  static const std::map<SDL_Keycode, Key> editing = {
      {SDLK_BACKSPACE, Key::Erase}, {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},
      {SDLK_RIGHT, Key::Right},     {SDLK_HOME, Key::Home},     {SDLK_END, Key::End},
      {SDLK_RETURN, Key::Enter},    {SDLK_KP_ENTER, Key::Enter}};
  SDL_Keycode key = e.keysym.sym;
  if (IsPaste(e.keysym)) return Paste(input);
  if (auto known = editing.find(key); known != editing.end()) return input.Type(known->second);
  if (e.repeat) return;
  if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) return input.Back();
  if (key >= 'a' && key <= 'z') input.Letter(char(key - 'a' + 'A'));
}

// SDL hears of Ctrl and C, but not of a terminal that is closed, nor of a desktop that goes away under the
// game, as at a logout: then the library for X ends the program at once.
void HearOfEveryEnd() {
  bool outlivesTerminal = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN;
  if (outlivesTerminal) std::signal(SIGHUP, SIG_IGN);
  using Handler = int (*)(void* display);
  void* x = SDL_LoadObject("libX11.so.6");
  if (void* set = x ? SDL_LoadFunction(x, "XSetIOErrorHandler") : nullptr)
    reinterpret_cast<Handler (*)(Handler)>(set)([](void*) {
      Log::Info("the desktop is gone, and the game ends");
      if (Run::IsAny()) Of<Stage>().Quit();
      return 0;
    });
}

// To ask SDL where there is none would leave fifty megabytes of computed OpenGL behind.
bool MayHaveCard() {
  constexpr const char* kCards[] = {"/dev/dri", "/dev/nvidiactl", "/dev/dxg"};
  return std::any_of(std::begin(kCards), std::end(kCards),
                     [](auto card) { return ::access(card, F_OK) == 0; });
}

// With a card that SDL can't use OpenGL may be there all the same, computed by the processor and much slower
// than MemoryTarget.
bool IsOpenGlComputed() {
  auto name = reinterpret_cast<const unsigned char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  constexpr unsigned kRenderer = 0x1F01;
  auto text = name && SDL_GL_GetCurrentContext() ? reinterpret_cast<const char*>(name(kRenderer)) : nullptr;
  return text &&
         (std::strstr(text, "llvmpipe") || std::strstr(text, "softpipe") || std::strstr(text, "SwiftShader"));
}

}  // namespace

struct Window::Inside {
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  // One of these: with a graphics card, or without.
  std::unique_ptr<CardTarget> card;
  std::unique_ptr<MemoryScreen> memory;
  SDL_Surface* shown = nullptr;  // what the memory was copied to; SDL makes a new one for a new size
  bool resized = true;
  int held = 0;    // Ctrl, Shift and the like
  int shakes = 0;  // still to come

  void ShakeOn() {
    if (shakes == 0) return;
    int x = 0, y = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_SetWindowPosition(window, x + (shakes-- % 2 ? -6 : 6), y);
  }
};

Window::Window(std::unique_ptr<Inside> inside) : inside(std::move(inside)) {}

std::unique_ptr<Window> Window::Open(const std::string& title, std::string& whyNot) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // Whoever comes back from another window taps what they see, and once is enough.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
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
  // Else SDL shows even pictures from memory through OpenGL, which computes them once more without a card. On
  // Wayland it has no other way.
  if (driver != "wayland") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  HearOfEveryEnd();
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
  if (MayHaveCard())
    made->renderer =
        SDL_CreateRenderer(made->window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
  SDL_RendererInfo info{};
  if (made->renderer) SDL_GetRendererInfo(made->renderer, &info);
  bool isOnCard = made->renderer && std::strcmp(info.name, "software") != 0 && !IsOpenGlComputed();
  if (isOnCard) {
    made->card = std::make_unique<CardTarget>(made->renderer);
  } else if (made->renderer) {
    SDL_DestroyRenderer(std::exchange(made->renderer, nullptr));
  }
  Log::Info("drawing with {} on {}", isOnCard ? info.name : "the processor", driver);
  return std::unique_ptr<Window>(new Window(std::move(made)));
}

Window::~Window() {
  inside->card.reset();
  if (inside->renderer) SDL_DestroyRenderer(inside->renderer);
  SDL_DestroyWindow(inside->window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsSeen() const {
  return !(SDL_GetWindowFlags(inside->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

bool Window::WasResized() {
  if (inside->resized) inside->memory.reset();  // all is shown anew
  return std::exchange(inside->resized, false);
}

Vec2 Window::Size() const {
  if (inside->card) return {float(inside->card->Width()), float(inside->card->Height())};
  int width = 0, height = 0;
  SDL_GetWindowSize(inside->window, &width, &height);
  return {float(width), float(height)};
}

void Window::Show(const std::function<void(DrawTarget&)>& draw) {
  if (inside->card) {
    draw(*inside->card);
    inside->card->Finish();
    return SDL_RenderPresent(inside->renderer);
  }
  SDL_Surface* screen = SDL_GetWindowSurface(inside->window);
  if (!screen) return;
  if (!inside->memory || std::exchange(inside->shown, screen) != screen)
    inside->memory = std::make_unique<MemoryScreen>(screen->w, screen->h);
  auto changed = inside->memory->Show(draw);
  if (changed.empty()) return;
  Texture& picture = inside->memory->Picture();
  SDL_Surface* drawn = SDL_CreateRGBSurfaceWithFormatFrom(picture.Own(), picture.width, picture.height, 32,
                                                          picture.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetSurfaceBlendMode(drawn, SDL_BLENDMODE_NONE);
  std::vector<SDL_Rect> parts;
  for (auto& p : changed) {
    SDL_Rect from{p.left, p.top, p.right - p.left, p.bottom - p.top}, to = from;
    SDL_BlitSurface(drawn, &from, screen, &to);
    parts.push_back(from);
  }
  SDL_FreeSurface(drawn);
  SDL_UpdateWindowSurfaceRects(inside->window, parts.data(), int(parts.size()));
}

void Window::Shake() {
  // One that comes in the middle of the last one also ends where that began.
  inside->shakes = 6 + inside->shakes % 2;
}

bool Window::TakeEvents(Vec2 reference) {
  inside->ShakeOn();
  auto& input = Of<Input>();
  int width = 0, height = 0;
  SDL_GetWindowSize(inside->window, &width, &height);
  Vec2 size = Size();
  float density = size.x / float(std::max(1, width));
  Affine toReference = Canvas::ToPixels(size, reference).Inverse();
  auto place = [&](float x, float y) { return toReference * (Vec2{x, y} * density); };
  auto touched = [&](auto& finger) { return place(finger.x * float(width), finger.y * float(height)); };

  bool open = true;
  for (SDL_Event e; SDL_PollEvent(&e);) switch (e.type) {
      case SDL_QUIT:
        open = false;
        break;
      case SDL_WINDOWEVENT:
        if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED || e.window.event == SDL_WINDOWEVENT_EXPOSED)
          inside->resized = true;
        TellStage(e.window.event);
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
        input.Press(IdOf(e.tfinger), touched(e.tfinger));
        break;
      case SDL_FINGERMOTION:
        input.Move(IdOf(e.tfinger), touched(e.tfinger));
        break;
      case SDL_FINGERUP:
        input.Release(IdOf(e.tfinger), touched(e.tfinger));
        break;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        input.Wheel(e.wheel.preciseY, place(float(x), float(y)));
        break;
      }
      case SDL_TEXTINPUT:
        if (!IsShortcut(inside->held)) input.Type(e.text.text);
        break;
      case SDL_KEYDOWN:
        inside->held = e.key.keysym.mod;
        TakeKey(input, e.key);
        break;
      case SDL_KEYUP:
        inside->held = e.key.keysym.mod;
        break;
      default:
        break;
    }
  return open;
}
