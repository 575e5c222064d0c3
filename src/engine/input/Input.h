// Touches, mouse and keys of this frame, from the window or from a test's script. The first mouse button is a
// touch like any other, that of finger 0.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace Engine {

struct Touch {
  enum class Phase : int32_t { Began, Moved, Stationary, Ended, Canceled };
  int32_t finger = 0;
  Phase phase = Phase::Began;
  Vector2 position{0};  // pixels from the bottom left
  Vector2 delta{0};     // since the last frame

  bool IsOver() const { return phase == Phase::Ended || phase == Phase::Canceled; }
};

class InputState {
 public:
  // Every touch is seen in at least two frames, however short it was: one in which it began and one in which
  // it ended.
  const std::vector<Touch>& Touches() const { return touches; }
  Vector2 PointerPosition() const { return pointer; }
  float Wheel() const { return wheel; }
  // Keys by name: "Escape" (also the phone's back key), "Space", "A", "Left" and so on.
  bool IsKeyHeld(const std::string& key) const;
  bool WasKeyPressed(const std::string& key) const;
  bool WasKeyReleased(const std::string& key) const;
  bool IsAnyHeld() const;
  // Typed or composed text goes to whoever takes text at the moment.
  Event<const std::string&> Typed;
  Event<const std::string&> EditKey;  // "Backspace", "Return", "Left" and so on, repeating while held
  // Where that text appears, in pixels, while someone takes it: a phone shows its keys, and suggestions for
  // Chinese stand beside it.
  std::optional<Rect> textPlace;

  // What the window, or a test, reports; it counts from the next frame's input stage on.
  void Press(Vector2 position, int32_t finger = 0);
  void Move(Vector2 position, int32_t finger = 0);
  void Release(int32_t finger = 0);
  void TurnWheel(float amount);
  void KeyDown(const std::string& key);  // again for each repetition
  void KeyUp(const std::string& key);
  void TakeText(const std::string& text);  // what a key has given, or what was composed or pasted
  // As a person does at a keyboard, which tells of a letter's key before its text.
  void Type(std::string_view text);
  // The window is left: touches are cancelled and keys come up.
  void LetGo();

  void BeginFrame();  // the input stage
  InputState();

 private:
  struct Report {
    enum class Kind : int32_t { Press, Move, Release, Wheel, KeyDown, KeyUp, Text, LetGo };
    Kind kind;
    int32_t finger = 0;
    Vector2 position{0};
    float amount = 0;
    std::string text;
  };
  Touch* Find(int32_t finger);
  bool MustWait(const Report& report);
  void Take(const Report& report);

  std::vector<Touch> touches;
  Vector2 pointer{0};
  float wheel = 0;
  std::vector<Report> reports;
  std::vector<std::string> held, pressed, released;
};

InputState& Input();

}  // namespace Engine
