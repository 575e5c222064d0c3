// One frame, in its one order. Everything that happens in the client happens in one of these stages.
//
//   PostedResults   what other threads handed over
//   Input           touches and keys, then gestures
//   FixedSteps      fixed updates of components, as many as the frame's time holds
//   (first starts)  of components that have become live
//   Timers          delayed and repeated calls that are due
//   (updates)       of components, in the order they were made
//   UpdateList      per-frame callbacks that anyone may add
//   Routines        every routine whose wait is over takes one step
//   Animators       clips and particles
//   Tweens          tweens of values and poses
//   LateUpdateList  late per-frame callbacks
//   (late updates)  of components, after the first starts of new ones
//   Followers       what keeps to the place of something else
//   Layout          widgets are placed, then changed ones rebuilt
//   Drawing         the picture
//   FrameEnd        routines that wait for the end of the frame
//   (destruction)   of what was destroyed during the frame
//
// An exception in one callback is logged, and the others go on.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/base/ActionQueue.h"
#include "engine/base/Event.h"

namespace Engine {

enum class Stage : int32_t {
  PostedResults,
  Input,
  FixedSteps,
  Timers,
  UpdateList,
  Routines,
  Animators,
  Tweens,
  LateUpdateList,
  Followers,
  Layout,
  Drawing,
  FrameEnd,
  Count
};

class FrameLoop {
 public:
  // Callbacks of a stage run in the order in which they were added. Adding or removing one during the
  // stage counts from the next frame on; one that was removed is not called any more.
  Token Add(Stage stage, Callback<> callback);
  void Remove(Stage stage, Token token);
  void Remove(Stage stage, const Callback<>& callback);  // the last equal one

  void RunFrame();
  // Runs frames without waiting until the condition holds or the given game time is over; a manual clock
  // is advanced by each frame's length. Says whether the condition came true.
  bool RunUntil(const std::function<bool()>& condition, double seconds, double frameLength = 1.0 / 30);

  // From any thread: the action runs on the main thread at the start of a coming frame. What a running
  // action posts still runs in the same round.
  void Post(std::function<void()> action) { posted.Post(std::move(action)); }

  // The program ends after this frame. Handlers of Quitting run first, then every component's OnQuit.
  void Quit() { quitting = true; }
  bool IsQuitting() const { return quitting; }
  Event<> Quitting;
  void TellQuit();

 private:
  struct Entry {
    Token token;
    Callback<> callback;
  };
  void RunStage(Stage stage);
  void RunFixedSteps();

  std::array<std::vector<Entry>, static_cast<size_t>(Stage::Count)> stages;
  Token lastToken = 0;
  double fixedTime = 0;
  bool quitting = false;
  ActionQueue posted;
};

FrameLoop& Loop();
inline void PostToMainThread(std::function<void()> action) { Loop().Post(std::move(action)); }

}  // namespace Engine
