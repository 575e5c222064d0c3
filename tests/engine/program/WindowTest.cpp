#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/program/Window.h"
#include "engine/scene/Loop.h"

using namespace Engine;

namespace {

class WindowEvents : public testing::Test {
 protected:
  WindowEvents() {
    TheDevice().screenWidth = 200;
    TheDevice().screenHeight = 100;
    TheScreen().TakePicture();  // the library's events need a screen, seen or not
    Input();
    window.emplace();
  }
  ~WindowEvents() override { ResetGlobals(); }

  void Tell(SDL_Event event) {
    SDL_PushEvent(&event);
    window->Update();
    Loop().RunFrame();
  }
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
  SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
  press.button.button = SDL_BUTTON_LEFT;
  press.button.x = 30;
  press.button.y = 10;
  Tell(press);
  ASSERT_EQ(Input().Touches().size(), 1u);
  EXPECT_EQ(Input().Touches()[0].position, Vector2(30, 90));
  press.type = SDL_MOUSEBUTTONUP;
  Tell(press);
  EXPECT_TRUE(Input().Touches()[0].IsOver());
}

TEST_F(WindowEvents, FingersAreNumberedAnew) {
  Tell(Finger(SDL_FINGERDOWN, 7001, 0.25f, 0.5f));
  Tell(Finger(SDL_FINGERDOWN, 7002, 0.5f, 0.1f));
  ASSERT_EQ(Input().Touches().size(), 2u);
  EXPECT_EQ(Input().Touches()[1].finger, 1);
  EXPECT_EQ(Input().Touches()[1].position, Vector2(100, 90));
  Tell(Finger(SDL_FINGERUP, 7001, 0.25f, 0.5f));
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
  window->Update();  // it has come up
  EXPECT_GE(secondsOf(0.05), 0.045);
  EXPECT_GE(window->IdleTime(), 0.045);
  std::jthread finger([] {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    SDL_PushEvent(&press);
  });
  EXPECT_LT(secondsOf(10), 5);
  const double idle = window->IdleTime();
  window->Update();
  EXPECT_LT(window->IdleTime(), idle);
}

TEST_F(WindowEvents, SizeKeysAndTheEndAreHeard) {
  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.keysym.sym = SDLK_AC_BACK;
  Tell(key);
  EXPECT_TRUE(Input().WasKeyPressed("Escape"));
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

TEST_F(WindowEvents, TextIsAskedForWhereSomeoneTakesIt) {
  std::string typed;
  Input().Typed.Add([&](const std::string& text) { typed += text; });
  EXPECT_FALSE(SDL_IsTextInputActive());
  Input().textPlace = Rect{10, 20, 100, 30};
  SDL_Event text{.type = SDL_TEXTINPUT};
  std::strcpy(text.text.text, "城");
  Tell(text);
  EXPECT_TRUE(SDL_IsTextInputActive());
  SDL_SetClipboardText("堡");
  SDL_Event paste{.type = SDL_KEYDOWN};
  paste.key.keysym.sym = SDLK_v;
  paste.key.keysym.mod = KMOD_LCTRL;
  Tell(paste);
  EXPECT_EQ(typed, "城堡");
  Input().textPlace.reset();
  window->Update();
  EXPECT_FALSE(SDL_IsTextInputActive());
}
