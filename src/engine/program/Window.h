// What a person does to the window goes to the input, the device and the scene; what the game changes on the
// device goes to the window.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/Math.h"

union SDL_Event;

namespace Engine {

class Window {
 public:
  Window();
  // Before each frame.
  void Update();
  // Seconds since anybody touched it or a key.
  double IdleTime() const;
  // Seconds from one frame to the next, on a display that takes so many pictures in a second. It shows each for whole
  // turns: where frames don't fit them, some stay longer than others, and whatever moves judders.
  static double FrameLength(int32_t refreshRate, bool isCalm);
  // For so many seconds, or until something happens to it.
  static void Rest(double seconds);
  // At the end: what is still to be saved and sent keeps nobody waiting.
  static void Hide();

 private:
  void ReadEvent(const SDL_Event& event);
  void ReadWindowEvent(const SDL_Event& event);
  void ReadTouch(const SDL_Event& event);
  void TellPause(bool paused);
  void FollowDevice();
  void FollowText();

  std::vector<int64_t> fingers;  // the system's numbers, at ours; -1 for one that is free
  double touchedAt = 0;
  int32_t width = 0, height = 0;
  bool fullScreen = false, neverSleeps = false, isPaused = false;
  std::optional<Rect> textPlace;
};

}  // namespace Engine
