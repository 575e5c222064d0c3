/*
 * Feeds made-up SDL events to a Window and checks what the rest of the engine hears of them:
 * touches, keys, text, pauses, sizes and the wish to quit. An event goes into SDL's queue, the
 * window's Update takes it out, and a frame of the loop follows before the test looks at the
 * result. Two tests are about time instead: how long a rest lasts, and how evenly pictures stay on
 * displays of different rates.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>
#include <map>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/program/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

class WindowEvents : public testing::Test {
 protected:
  WindowEvents() {
    TheDevice().screenWidth = 200;
    TheDevice().screenHeight = 100;
    TheScreen().TakePicture();  // the library's events need a screen, seen or not
    Input();
    // Held in an optional, so that the window is made only after the screen and the input are
    // there.
    window.emplace();
  }
  ~WindowEvents() override { ResetGlobals(); }

  // SDL's queue keeps a copy of the event, so the local one may go. Each call costs one frame,
  // which matters where a touch is to be seen in the frame of its change.
  void Tell(SDL_Event event) {
    SDL_PushEvent(&event);
    window->Update();
    Loop().RunFrame();
  }
  // What happens to the window itself, in the order in which a desktop tells it.
  void TellWindow(std::initializer_list<SDL_WindowEventID> changes) {
    // The whole burst is queued before a single Update, so the window has to make sense of it
    // within one frame. The size it carries is the one already set.
    for (SDL_WindowEventID change : changes) {
      SDL_Event event{.type = SDL_WINDOWEVENT};
      event.window.event = static_cast<uint8_t>(change);
      event.window.data1 = 200;
      event.window.data2 = 100;
      SDL_PushEvent(&event);
    }
    window->Update();
    Loop().RunFrame();
  }
  static SDL_Event Key(uint32_t type, SDL_Keycode code, uint16_t held = KMOD_NONE) {
    SDL_Event event{.type = type};
    event.key.keysym.sym = code;
    event.key.keysym.mod = held;
    return event;
  }
  static SDL_Event Text(const char* text) {
    SDL_Event event{.type = SDL_TEXTINPUT};
    // SDL's field holds 32 bytes with the closing zero, so only short texts fit.
    std::strcpy(event.text.text, text);
    return event;
  }
  static SDL_Event Mouse(uint32_t type, int32_t x, int32_t y) {
    SDL_Event event{.type = type};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    return event;
  }
  // SDL tells a finger's place as fractions of the window, from 0 to 1, but a mouse's in pixels;
  // both count from the top left.
  static SDL_Event Finger(uint32_t type, int64_t id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
  }

  std::optional<Window> window;
};

}  // namespace

TEST_F(WindowEvents, TouchesCountFromTheLeftBottom) {
  Tell(Mouse(SDL_MOUSEBUTTONDOWN, 30, 10));
  ASSERT_EQ(Input().Touches().size(), 1u);
  // SDL counts y from the top, so 10 becomes 100 - 10 - 0.5 = 89.5.
  EXPECT_EQ(Input().Touches()[0].position, Vector2(30.5f, 89.5f)) << "the middle of that pixel";
  Tell(Mouse(SDL_MOUSEBUTTONUP, 30, 10));
  EXPECT_TRUE(Input().Touches()[0].IsOver());
}

TEST_F(WindowEvents, TheOutermostPixelsBelongToTheScreen) {
  auto isInside = [] { return Rect{0, 0, 200, 100}.Contains(Input().Touches().back().position); };
  for (auto [x, y] : {std::pair{0, 0}, {199, 0}, {0, 99}, {199, 99}}) {
    Tell(Mouse(SDL_MOUSEBUTTONDOWN, x, y));
    EXPECT_TRUE(isInside()) << x << "," << y;
    Tell(Mouse(SDL_MOUSEBUTTONUP, x, y));
    // Makes the corner's pixel a fraction, 199 becoming 1. A finger may be at 1 itself, and 1 *
    // 200 would be the edge of the screen instead of a place in its last pixel.
    const auto right = static_cast<float>(x > 0), bottom = static_cast<float>(y > 0);
    Tell(Finger(SDL_FINGERDOWN, 7001, right, bottom));
    EXPECT_TRUE(isInside()) << "a finger at " << right << "," << bottom;
    Tell(Finger(SDL_FINGERUP, 7001, right, bottom));
  }
}

TEST_F(WindowEvents, AButtonThatIsHeldIsLetGoWithTheWindow) {
  Tell(Mouse(SDL_MOUSEBUTTONDOWN, 30, 10));
  TellWindow({SDL_WINDOWEVENT_FOCUS_LOST});
  ASSERT_EQ(Input().Touches().size(), 1u);
  EXPECT_EQ(Input().Touches()[0].phase, Touch::Phase::Canceled);
  TellWindow({SDL_WINDOWEVENT_FOCUS_GAINED});
  // The press was canceled a while ago, so this late release belongs to no touch and must not make
  // one.
  Tell(Mouse(SDL_MOUSEBUTTONUP, 30, 10));
  EXPECT_TRUE(Input().Touches().empty());
  Tell(Mouse(SDL_MOUSEBUTTONDOWN, 30, 10));
  EXPECT_EQ(Input().Touches().size(), 1u) << "the next one counts";
}

TEST_F(WindowEvents, OnlyAMinimisedWindowIsAPause) {
  struct Teller : Component {
    void OnPause(bool pauses) override { told += pauses ? "pause " : "resume "; }
    std::string told;
  };
  auto& teller = Object::Create("Teller").Add<Teller>();
  Loop().RunFrame();
  constexpr auto shown = SDL_WINDOWEVENT_SHOWN, hidden = SDL_WINDOWEVENT_HIDDEN,
                 minimised = SDL_WINDOWEVENT_MINIMIZED, maximised = SDL_WINDOWEVENT_MAXIMIZED,
                 restored = SDL_WINDOWEVENT_RESTORED, resized = SDL_WINDOWEVENT_SIZE_CHANGED,
                 left = SDL_WINDOWEVENT_FOCUS_LOST, entered = SDL_WINDOWEVENT_FOCUS_GAINED;
  struct Case {
    const char* name;
    std::initializer_list<SDL_WindowEventID> there, back;
    const char *afterThere, *afterBack;
  };
  // Coming back to a maximised window tells "restored" twice and "maximised" before it, yet just
  // one resume may follow. Neither a new size nor a loss of focus may add a second pause.
  const Case cases[] = {
      {"maximised", {maximised, resized}, {restored, resized}, "", ""},
      {"minimised", {hidden, minimised, left}, {restored, shown, entered}, "pause ", "resume "},
      {"minimised while it was maximised",
       {maximised, resized, hidden, minimised, left},
       {maximised, restored, shown, entered, restored, resized},
       "pause ",
       "resume "},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    TellWindow(test.there);
    // Empties the text as it is read, so that the way back is compared alone.
    EXPECT_EQ(std::exchange(teller.told, ""), test.afterThere);
    TellWindow(test.back);
    EXPECT_EQ(std::exchange(teller.told, ""), test.afterBack);
  }
}

TEST_F(WindowEvents, FingersAreNumberedAnew) {
  Tell(Finger(SDL_FINGERDOWN, 7001, 0.25f, 0.5f));
  Tell(Finger(SDL_FINGERDOWN, 7002, 0.5f, 0.1f));
  ASSERT_EQ(Input().Touches().size(), 2u);
  EXPECT_EQ(Input().Touches()[1].finger, 1);
  // The fraction spans the middles of the outermost pixels: x is 0.5 * 199 + 0.5 = 100, and y is
  // 100 - (0.1 * 99 + 0.5) = 89.6.
  EXPECT_EQ(Input().Touches()[1].position, Vector2(100, 89.6f));
  Tell(Finger(SDL_FINGERUP, 7001, 0.25f, 0.5f));
  // Another frame drops the lifted finger from the list, which frees its number 0 for the next
  // one.
  Loop().RunFrame();
  Tell(Finger(SDL_FINGERDOWN, 7003, 0, 0));
  ASSERT_EQ(Input().Touches().size(), 2u);
  EXPECT_EQ(Input().Touches()[1].finger, 0);
}

TEST_F(WindowEvents, ATouchEndsARest) {
  auto secondsOf = [](double rest) {
    const double start = Time().RealTime();
    Window::Rest(rest);
    return Time().RealTime() - start;
  };
  // Events left over from the start would cut the first rest short.
  window->Update();  // it has come up
  EXPECT_GE(secondsOf(0.05), 0.045);
  EXPECT_GE(window->IdleTime(), 0.045);
  // Presses from another thread, since this one is resting. The rest of 10 seconds has to end soon
  // after the press.
  std::jthread finger([] {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    SDL_PushEvent(&press);
  });
  EXPECT_LT(secondsOf(10), 5);
  const double idle = window->IdleTime();
  // Update is what takes the press, so the idle time falls here and not when the rest ends.
  window->Update();
  EXPECT_LT(window->IdleTime(), idle);
}

// A display shows each picture for whole turns, and one that comes too late for a turn waits for the next.
TEST(FramesOfAWindow, StayAsLongAsEachOther) {
  struct Case {
    int32_t refreshRate, turns, turnsWhileCalm;
  };
  for (const Case& display : {Case{60, 1, 2}, {75, 1, 3}, {100, 1, 3}, {120, 1, 4}, {144, 1, 5}, {240, 2, 8}})
    for (bool isCalm : {false, true}) {
      SCOPED_TRACE(testing::Message() << display.refreshRate << (isCalm ? ", calm" : ""));
      // Counted in turns of the display from here on, not in seconds.
      const double length = Window::FrameLength(display.refreshRate, isCalm) * display.refreshRate;
      EXPECT_GT(length, 0.75) << "it would draw for nobody where the driver doesn't wait";
      std::map<int64_t, int32_t> stays;
      double begin = 0;
      for (int64_t frame = 0, turn = 0; frame < 1000; frame++) {
        // Drawing is taken to last 0.1 of a turn, and the picture shows at the next whole turn.
        // With a length of 0.9, the frame begun at 0 shows at turn 1, the next begins at max(0.9,
        // 1) = 1 and shows at turn 2, so the first stays one turn.
        const auto next = static_cast<int64_t>(begin + 0.1) + 1;
        stays[next - std::exchange(turn, next)]++;
        begin = std::max(begin + length, static_cast<double>(next));
      }
      // A few of the 1000 pictures may slip. Calm displays come to 30 pictures a second or
      // slightly fewer: 60 / 2 = 30, 144 / 5 = 28.8, 240 / 8 = 30.
      EXPECT_GT(stays[isCalm ? display.turnsWhileCalm : display.turns], 940);
    }
}

TEST_F(WindowEvents, SizeKeysAndTheEndAreHeard) {
  for (auto [code, name] : {std::pair{SDLK_AC_BACK, "Escape"}, {SDLK_KP_ENTER, "Return"}}) {
    Tell(Key(SDL_KEYDOWN, code));
    EXPECT_TRUE(Input().WasKeyPressed(name));
  }
  SDL_Event resize{.type = SDL_WINDOWEVENT};
  resize.window.event = SDL_WINDOWEVENT_SIZE_CHANGED;
  resize.window.data1 = 320;
  resize.window.data2 = 240;
  Tell(resize);
  EXPECT_EQ(TheDevice().screenWidth, 320);
  EXPECT_EQ(TheScreen().TakePicture().height, 240);
  Tell({.type = SDL_QUIT});
  EXPECT_TRUE(Loop().IsQuitting());
}

// Tests type with Input().Type, which has to say the same.
TEST_F(WindowEvents, ALettersKeyComesBeforeItsText) {
  std::string told;
  Input().EditKey.Add([&](const std::string& key) { told += "[" + key + "]"; });
  Input().Typed.Add([&](const std::string& text) { told += text; });
  // Releases tell nothing, and the last text comes without any key, as from an input method.
  for (const SDL_Event& event :
       {Key(SDL_KEYDOWN, SDLK_a), Text("a"), Key(SDL_KEYUP, SDLK_a), Key(SDL_KEYDOWN, SDLK_SPACE), Text(" "),
        Key(SDL_KEYUP, SDLK_SPACE), Text("城堡")})
    Tell(event);
  EXPECT_EQ(told, "[A]a[Space] 城堡");
  const std::string keyboard = std::exchange(told, "");
  Input().Type("a 城堡");
  Loop().RunFrame();
  EXPECT_EQ(told, keyboard);
}

TEST_F(WindowEvents, TextIsAskedForWhereSomeoneTakesIt) {
  std::string typed;
  Input().Typed.Add([&](const std::string& text) { typed += text; });
  EXPECT_FALSE(SDL_IsTextInputActive());
  Input().textPlace = Rect{10, 20, 100, 30};
  // The Update in this call sees the place and switches SDL's text input on.
  Tell(Text("城"));
  EXPECT_TRUE(SDL_IsTextInputActive());
  SDL_SetClipboardText("堡");
  Tell(Key(SDL_KEYDOWN, SDLK_v, KMOD_LCTRL));
  EXPECT_EQ(typed, "城堡");
  // On a Russian layout the key in V's place has another code, so the shortcut has to go by the
  // scancode. The letter is queued right behind it and must be swallowed: one more 堡 arrives and
  // no м.
  SDL_Event russian = Key(SDL_KEYDOWN, 0x43C, KMOD_LCTRL), letter = Text("м");
  russian.key.keysym.scancode = SDL_SCANCODE_V;
  SDL_PushEvent(&russian);
  Tell(letter);
  EXPECT_EQ(typed, "城堡堡");
  Input().textPlace.reset();
  window->Update();
  EXPECT_FALSE(SDL_IsTextInputActive());
}
