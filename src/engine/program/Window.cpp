/*
 * Carries SDL's events into the engine and the game's wishes back to the window, once a frame.
 * Update first empties the event queue, then compares the device and the input's text place with
 * the copies kept here, and calls SDL only for what differs. A resize by the user writes both the
 * copy and the device, so it doesn't come back as a wish. The window is the one whose GL context
 * is current, so it must be open before a Window is made.
 */
#include "engine/program/Window.h"

#include <SDL.h>

#include <algorithm>

#include "engine/audio/SoundDevice.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

void Paste() {
  char* text = SDL_GetClipboardText();
  if (text) Input().TakeText(text);
  SDL_free(text);
}

void ShowIcon(SDL_Window* window) {
  const std::optional<Bytes> file = ReadFile(TheDevice().streamingFolder + "/icon.png");
  if (!file) return;
  Image icon = Image::Decode(*file);
  // The surface only borrows the pixels, so icon has to outlive it. SDL makes a copy for the
  // window, and the surface can go at once.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32,
                                                            4 * icon.width, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// By its place where the letters aren't Latin, as everywhere.
bool IsPaste(const SDL_Keysym& key) {
  // On a Russian layout the key at V gives 0x43C, above 0x7F, so its place decides. On a Latin
  // layout that moves the V, the letter decides.
  const bool isLatin = key.sym < 0x80;
  return key.mod & (KMOD_CTRL | KMOD_GUI) && (isLatin ? key.sym == SDLK_v : key.scancode == SDL_SCANCODE_V);
}

// A press and its release both get their name here, so they match. A phone's back button acts as
// Escape, the keypad's Enter as Return.
std::string KeyName(const SDL_KeyboardEvent& key) {
  switch (key.keysym.sym) {
    case SDLK_AC_BACK:
      return "Escape";
    case SDLK_KP_ENTER:
      return "Return";
    default:
      return SDL_GetKeyName(key.keysym.sym);
  }
}

}  // namespace

Window::Window()
    : touchedAt(Time().RealTime()), width(TheDevice().screenWidth), height(TheDevice().screenHeight) {
  // Otherwise a touch would come a second time as a mouse event, and press twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings it up counts, too
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // also the letters that are being composed
  ShowIcon(SDL_GL_GetCurrentWindow());
  SDL_StopTextInput();
}

void Window::Update() {
  for (SDL_Event event; SDL_PollEvent(&event);) ReadEvent(event);
  FollowDevice();
  FollowText();
}

double Window::IdleTime() const { return Time().RealTime() - touchedAt; }

double Window::FrameLength(int32_t refreshRate, bool isCalm) {
  constexpr double enough = 120, enoughWhileCalm = 30;  // in a second
  // At 60 a second, 60 / 120 rounds up to 1 turn, which gives 0.8 / 60, about 13 ms; when calm it
  // is 2 turns and 1.95 / 60, or 32.5 ms. At 50 it rounds to 0, which is treated like 1.
  const double turns = std::round(refreshRate / (isCalm ? enoughWhileCalm : enough));
  // What comes a little early waits for its turn, so the display itself keeps the pace. Where turns are left out the
  // frames have to, and move on slowly: where two turns meet they would come now in one, now in the other.
  return (turns > 1 ? turns - 0.05 : 0.8) / refreshRate;
}

void Window::Rest(double seconds) {
  // Given null, SDL leaves the event in the queue, where the next Update finds it. A time already
  // past is raised to 0, as a negative one may wait without end.
  SDL_WaitEventTimeout(nullptr, std::max(0, static_cast<int>(std::lround(seconds * 1000))));
}

void Window::Hide() {
  TheSoundDevice().SetPaused(true);
  SDL_HideWindow(SDL_GL_GetCurrentWindow());
  SDL_PumpEvents();
}

void Window::ReadEvent(const SDL_Event& event) {
  // SDL numbers its events by group. This span holds keys, text, mouse and touch; window events
  // lie below it, so a resize doesn't end the calm.
  if (event.type >= SDL_KEYDOWN && event.type < SDL_CLIPBOARDUPDATE) touchedAt = Time().RealTime();
  InputState& input = Input();
  switch (event.type) {
    case SDL_QUIT:
      return Loop().Quit();
    case SDL_WINDOWEVENT:
      return ReadWindowEvent(event);
    case SDL_APP_WILLENTERBACKGROUND:
      TellPause(true);
      ThePreferences().SaveNow();  // a phone may end the program from here on without a word
      return;
    case SDL_APP_DIDENTERFOREGROUND:
      return TellPause(false);
    case SDL_MOUSEMOTION:
      return input.Move(TheDevice().PixelFromTop(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT)
        input.Press(TheDevice().PixelFromTop(event.button.x, event.button.y));
      return;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) input.Release();
      return;
    case SDL_MOUSEWHEEL:
      return input.TurnWheel(event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return ReadTouch(event);
    case SDL_KEYDOWN:
      if (IsPaste(event.key.keysym)) {
        SDL_FlushEvent(SDL_TEXTINPUT);  // such a letter comes as well
        Paste();
      }
      return input.KeyDown(KeyName(event.key));
    case SDL_KEYUP:
      return input.KeyUp(KeyName(event.key));
    case SDL_TEXTINPUT:
      return input.TakeText(event.text.text);
  }
}

void Window::ReadWindowEvent(const SDL_Event& event) {
  Device& device = TheDevice();
  switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      device.screenWidth = width = event.window.data1;
      device.screenHeight = height = event.window.data2;
      [[fallthrough]];
    case SDL_WINDOWEVENT_EXPOSED:
      TheScreen().DrawAnew();
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      TheWorld().TellFocus(true);
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      Input().LetGo();
      TheWorld().TellFocus(false);
      break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
      TellPause(event.window.event == SDL_WINDOWEVENT_MINIMIZED);
      break;
  }
}

// A phone tells of its pause twice, and a window that was maximised is restored, too.
void Window::TellPause(bool paused) {
  if (std::exchange(isPaused, paused) != paused) TheWorld().TellPause(paused);
}

// A new finger gets the lowest free number and keeps it until it lifts. Fingers 71 and 72 become 0
// and 1; when 71 lifts, its slot turns to -1, 72 stays 1, and the next finger is 0. The list never
// shrinks, since a removal would renumber those still down. Moves and lifts of an unknown finger
// are dropped.
void Window::ReadTouch(const SDL_Event& event) {
  const SDL_TouchFingerEvent& touch = event.tfinger;
  constexpr int64_t none = -1;
  auto known = std::find(fingers.begin(), fingers.end(), touch.fingerId);
  if (known == fingers.end()) {
    if (event.type != SDL_FINGERDOWN) return;
    known = std::find(fingers.begin(), fingers.end(), none);
    if (known == fingers.end()) known = fingers.insert(known, none);
    *known = touch.fingerId;
  }
  int32_t finger = static_cast<int32_t>(known - fingers.begin());
  // From the first pixel, at 0, to the last one, at 1.
  const auto right = static_cast<float>(width - 1), bottom = static_cast<float>(height - 1);
  Vector2 place = TheDevice().PixelFromTop(touch.x * right, touch.y * bottom);
  if (event.type == SDL_FINGERDOWN) Input().Press(place, finger);
  if (event.type == SDL_FINGERMOTION) Input().Move(place, finger);
  if (event.type != SDL_FINGERUP) return;
  Input().Release(finger);
  *known = none;
}

void Window::FollowText() {
  const std::optional<Rect>& place = Input().textPlace;
  if (place == textPlace) return;
  textPlace = place;
  if (!place) return SDL_StopTextInput();
  auto whole = [](float length) { return static_cast<int>(std::lround(length)); };
  // The place counts from below, SDL from above: with a height of 1080 and a Top() of 200 the
  // rectangle starts at 880.
  SDL_Rect fromTop{whole(place->x), height - whole(place->Top()), whole(place->width), whole(place->height)};
  SDL_SetTextInputRect(&fromTop);
  SDL_StartTextInput();
}

void Window::FollowDevice() {
  Device& device = TheDevice();
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  // The copy starts as false, so a device that already wants the full screen gets it at the first
  // Update.
  if (device.fullScreen != fullScreen) {
    fullScreen = device.fullScreen;
    SDL_SetWindowFullscreen(window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  }
  if (device.screenWidth != width || device.screenHeight != height) {
    width = device.screenWidth;
    height = device.screenHeight;
    SDL_SetWindowSize(window, width, height);
  }
  if (device.neverSleeps != neverSleeps) {
    neverSleeps = device.neverSleeps;
    neverSleeps ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
  }
}

}  // namespace Engine
