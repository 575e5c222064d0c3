/*
 * Runs a frame as a fixed row of stages, each with its own list of callbacks, with the world's
 * component updates set in between. Add hands out tokens, Remove blanks entries, and RunStage
 * calls what is left and sweeps out the blanks. Since lists are blanked and not shortened during a
 * run, callbacks may add and remove freely.
 */
#include "engine/scene/Loop.h"

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constinit Global<FrameLoop> theLoop;

// In the order of Stage, for naming the culprit when a callback throws. The assertion below checks
// the number of names, not their order.
constexpr const char* stageNames[] = {"A posted result",      "Input",      "A fixed step", "A timer",
                                      "The update list",      "A routine",  "An animator",  "A tween",
                                      "The late update list", "A follower", "The layout",   "Drawing",
                                      "The end of the frame"};
static_assert(std::size(stageNames) == static_cast<size_t>(Stage::Count));

}  // namespace

FrameLoop& Loop() { return *theLoop; }

Token FrameLoop::Add(Stage stage, Callback<> callback) {
  stages[static_cast<size_t>(stage)].push_back({++lastToken, std::move(callback)});
  return lastToken;
}

void FrameLoop::Remove(Stage stage, Token token) {
  // The entry is blanked in place, as erasing it would shift the others under a RunStage that is
  // walking the list by index.
  for (Entry& entry : stages[static_cast<size_t>(stage)])
    if (entry.token == token) entry = {0, nullptr};
}

void FrameLoop::Remove(Stage stage, const Callback<>& callback) {
  std::vector<Entry>& entries = stages[static_cast<size_t>(stage)];
  // Searched from the back, so that with equal callbacks the latest goes first.
  for (size_t i = entries.size(); i-- > 0;) {
    if (!entries[i].callback || !(entries[i].callback == callback)) continue;
    entries[i] = {0, nullptr};
    return;
  }
}

void FrameLoop::RunStage(Stage stage) {
  std::vector<Entry>& entries = stages[static_cast<size_t>(stage)];
  // Taken before the loop, so what a callback adds waits for the next run of the stage.
  size_t count = entries.size();
  bool anyGone = false;
  for (size_t i = 0; i < count; i++) {
    if (!entries[i].callback) {
      anyGone = true;
      continue;
    }
    // A copy, since the callback may remove itself or add others, which can move the whole list.
    Callback<> callback = entries[i].callback;
    Guarded(stageNames[static_cast<size_t>(stage)], callback);
  }
  if (anyGone) std::erase_if(entries, [](const Entry& entry) { return !entry.callback; });
}

void FrameLoop::RunFixedSteps() {
  Clock& time = Time();
  // Time left over carries into the next frame. With steps of 0.02, a frame of 0.05 makes two and
  // keeps 0.01.
  fixedTime += time.delta;
  while (fixedTime >= time.fixedDelta) {
    fixedTime -= time.fixedDelta;
    RunStage(Stage::FixedSteps);
    TheWorld().RunFixedUpdates();
  }
}

void FrameLoop::RunFrame() {
  World& world = TheWorld();
  Time().BeginFrame();
  posted.Run();
  RunStage(Stage::PostedResults);
  RunStage(Stage::Input);
  world.RunStarts();
  RunFixedSteps();
  RunStage(Stage::Timers);
  world.RunUpdates();
  RunStage(Stage::UpdateList);
  RunStage(Stage::Routines);
  RunStage(Stage::Animators);
  RunStage(Stage::Tweens);
  RunStage(Stage::LateUpdateList);
  // A second round, so that components that came alive during the updates start before their first
  // late update.
  world.RunStarts();
  world.RunLateUpdates();
  RunStage(Stage::Followers);
  RunStage(Stage::Layout);
  RunStage(Stage::Drawing);
  RunStage(Stage::FrameEnd);
  world.RunDestructions();
}

bool FrameLoop::RunUntil(const std::function<bool()>& condition, double seconds, double frameLength) {
  for (double end = Time().now + seconds; Time().now < end;) {
    if (condition()) return true;
    if (Time().IsManual()) Time().Advance(frameLength);
    RunFrame();
  }
  // Asked once more, because the last frame may have made it true.
  return condition();
}

void FrameLoop::TellQuit() {
  Guarded("A quit handler", [this] { Quitting(); });
  TheWorld().TellQuit();
}

}  // namespace Engine
