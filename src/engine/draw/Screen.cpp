#include "engine/draw/Screen.h"

#include <SDL.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/assets/Asset.h"
#include "engine/base/Clock.h"
#include "engine/base/DriverMemory.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Look.h"
#include "engine/draw/Painter.h"
#include "engine/scene/Loop.h"

namespace Engine {

namespace {

constinit Global<Screen> theScreen;

// A window with its title bar and all of its picture, in the middle of the free area. The shape stays.
SDL_Rect FitDisplay(SDL_Rect window, int32_t titleBar) {
  SDL_Rect usable;
  if (SDL_GetDisplayUsableBounds(0, &usable) != 0) return window;
  const float share = std::min(
      {1.0f, static_cast<float>(usable.w) / window.w, static_cast<float>(usable.h - titleBar) / window.h});
  const auto width = static_cast<int32_t>(window.w * share), height = static_cast<int32_t>(window.h * share);
  return {usable.x + (usable.w - width) / 2, usable.y + (usable.h - titleBar - height) / 2, width, height};
}

// Without the map that waits behind a full screen: its pictures need not be there.
std::vector<DrawItem> CollectSeenItems() {
  const std::vector<Camera*> cameras = Camera::All();
  std::vector<DrawItem> items;
  std::ranges::copy_if(CollectDrawItems(), std::back_inserter(items), [&](const DrawItem& item) {
    return std::ranges::any_of(cameras, [&](const Camera* camera) { return camera->Sees(item.layer); });
  });
  return items;
}

}  // namespace

Screen& TheScreen() { return *theScreen; }

// Asked for here, because the window library takes an invisible screen when there is no other.
bool HasDisplay() {
#if defined(__linux__) && !defined(__ANDROID__)
  auto isSet = [](const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
  };
  return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
#else
  return true;
#endif
}

void GiveDriverAThread() {
  // Drivers of chips know best whether that helps them.
  for (const char* chip : {"/dev/dri/renderD128", "/dev/dxg"})
    if (access(chip, F_OK) == 0) return;
  if (std::getenv("mesa_glthread")) return;
  setenv("mesa_glthread", "true", 1);
  setenv("mesa_glthread_app_profile", "1", 0);  // newer drivers always tell where the two differ
  setenv("MESA_DEBUG", "silent", 0);            // or it tells the terminal of each setting that it finds
}

struct Screen::Context {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;

  ~Context() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

Screen::Screen() = default;
Screen::~Screen() = default;

void Screen::Open(const std::string& title, bool visible, int32_t titleBar) {
  DRIVER_KEEPS_MEMORY;
  // The window library has one driver at a time, and an earlier picture may have come from another one.
  painter.reset();
  context.reset();
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, visible ? nullptr : "offscreen", SDL_HINT_OVERRIDE);
  SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // the other way ends the program where it does not work
  auto check = [](bool worked) {
    if (!worked) throw std::runtime_error(std::string("There is no picture: ") + SDL_GetError());
  };
  check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
  auto opened = std::make_unique<Context>();
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if (visible && (driver == "offscreen" || driver == "dummy"))
    throw std::runtime_error("The display does not answer");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // what is drawn on has its own
  Device& device = TheDevice();
  SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, device.screenWidth, device.screenHeight};
  if (visible) place = FitDisplay(place, titleBar);
  device.screenWidth = place.w;
  device.screenHeight = place.h;
  opened->window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h,
                                    SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
  check(opened->window);
  opened->context = SDL_GL_CreateContext(opened->window);
  check(opened->context);
  context = std::move(opened);
  painter = std::make_unique<Painter>();
  keepsPicture.reset();
  shownLook = 0;
}

void Screen::OpenWindow(const std::string& title, bool isSizeAsked) {
  Open(title, true, isSizeAsked ? 0 : 40);
  // The screen sets the pace where it can; the program keeps it where not.
  SDL_GL_SetSwapInterval(1);
  if (!std::exchange(hasWindow, true)) Loop().Add(Stage::Drawing, {this, &Screen::DrawFrame});
}

void Screen::OpenUnseen() {
  Open("", false);
  Loop().Add(Stage::Drawing, {this, &Screen::DrawFrame});
}

void Screen::DrawFrame() {
  const Device& device = TheDevice();
  const Vector2Int size(device.screenWidth, device.screenHeight);
  if (size.x <= 0 || size.y <= 0) return;  // a window that is rolled up
  if (SDL_GetWindowFlags(context->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
  if (const Camera* camera = Camera::Main(); camera && camera->View() != shownView) {
    shownView = camera->View();
    movedAt = Time().unscaledNow;
  }
  const std::vector<DrawItem> items = CollectSeenItems();
  const SceneLook look = LookOfScene(items);
  if (shownLook == look.number) return painter->memory.LetGoOfUnseen(items);
  ChipMemory& memory = painter->memory;
  memory.SetSamples(memory.IsProcessor() ? 1 : device.antiAliasing);
  RenderTexture& drawn = Canvas(size);
  const bool isAllHere = memory.Fetch(items), hasRoom = memory.HasRoomFor(drawn);
  if (!isAllHere || !hasRoom || !painter->Rehearse(items, drawn)) return;
  const bool isLost = std::exchange(shownLook, look.number) == 0;
  std::vector<PixelArea> changed{{0, 0, size.x, size.y}};
  if (memory.IsProcessor()) {
    std::vector<PixelArea> areas = painter->DrawSceneQuickly(items, look, drawn);
    if (keepsPicture.value_or(false) && !isLost) changed = std::move(areas);
    if (changed.empty()) return;
  } else {
    painter->DrawScene(items, drawn);
  }
  painter->Show(drawn, changed);
  SDL_GL_SwapWindow(context->window);
  if (memory.IsProcessor() && !keepsPicture) keepsPicture = painter->frames.IsKeptByWindow(drawn);
}

int32_t Screen::RefreshRate() const {
  constexpr int32_t usual = 60;
  SDL_DisplayMode mode{};  // may not be known
  if (!painter->memory.IsProcessor())
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(context->window), &mode);
  return std::max(mode.refresh_rate, usual);
}

double Screen::StillTime() const { return Time().unscaledNow - movedAt; }

int32_t Screen::DrawCalls() const { return painter ? painter->DrawCalls() : 0; }

Image Screen::TakePicture() {
  if (!context) Open("", false);
  const Device& device = TheDevice();
  const Vector2Int size(device.screenWidth, device.screenHeight);
  painter->memory.SetSamples(device.antiAliasing);
  Ref<RenderTexture> taken = &RenderTexture::Create("Picture", size.x, size.y);
  painter->DrawScene(CollectDrawItems(), *taken);
  Image picture = painter->frames.Read(*taken);
  DestroyAsset(taken);
  return picture;
}

RenderTexture& Screen::Canvas(Vector2Int size) {
  if (canvas && Vector2Int(canvas->width, canvas->height) != size) DestroyAsset(canvas);
  if (!canvas) canvas = &RenderTexture::Create("Screen", size.x, size.y);
  return *canvas;
}

}  // namespace Engine
