/*
 * Drives coroutines from three stages of the loop. StartRoutine wraps a coroutine in a record,
 * takes its first step and returns its id; later rounds test what each record waits for and resume
 * it when that is over. A record remembers its host and how often the host's object had been
 * deactivated, so the end of either is noticed at the next look rather than announced. Ended
 * records stay in the list until the per-frame round erases them, which keeps indices good while
 * routines start and stop one another.
 */
#include "engine/scene/Routine.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "engine/scene/Owners.h"

namespace Engine {

class Routines {
 public:
  Routines() {
    Loop().Add(Stage::Routines, {this, &Routines::RunFrame});
    Loop().Add(Stage::FixedSteps, {this, &Routines::RunFixedStep});
    Loop().Add(Stage::FrameEnd, {this, &Routines::RunFrameEnd});
  }
  ~Routines() {
    for (size_t i = 0; i < all.size(); i++) End(*all[i]);
  }

  RoutineHandle Start(const Referable* host, Routine routine) {
    // The record has its own place on the heap, so this reference holds even when the first step
    // starts more routines and the vector grows.
    auto& started = *all.emplace_back(std::make_unique<Running>(std::move(routine)));
    RoutineHandle handle;
    handle.id = started.id = ++lastId;
    started.host = host;
    if (auto* component = dynamic_cast<const Component*>(host)) {
      started.place = &component->object;
    } else {
      started.place = dynamic_cast<const Object*>(host);
    }
    // A count, not a flag: if it was 2 here and the object is switched off and on again, it reads
    // 3 and the routine still ends.
    if (started.place) started.timesDeactivated = started.place->TimesDeactivated();
    Step(started);
    return handle;
  }

  bool IsRunning(const RoutineHandle& handle) {
    Running* running = Find(handle);
    return running && !HasEnded(*running);
  }
  void Stop(const RoutineHandle& handle) {
    if (Running* running = Find(handle)) End(*running);
  }
  void SetPaused(const RoutineHandle& handle, bool paused) {
    if (Running* running = Find(handle)) running->paused = paused;
  }
  void StopAll(const Owners& hosts) {
    // By index, because ending a routine destroys its locals, and their destructors may start
    // another and grow the list.
    for (size_t i = 0; i < all.size(); i++)
      if (hosts.contains(all[i]->host)) End(*all[i]);
  }

 private:
  struct Running {
    explicit Running(Routine routine) : routine(std::move(routine)) {}

    Routine routine;
    int64_t id = 0;
    Ref<Referable> host;
    Ref<Object> place;  // which ends it when it is deactivated
    uint32_t timesDeactivated = 0;
    bool ended = false;
    bool stepping = false;
    bool paused = false;
    // Of the innermost routine that runs.
    Wait* wait = nullptr;
    int64_t waitsSinceFrame = 0;
    double due = 0;
  };

  // The binary search needs ids in rising order: they are handed out by counting up, appended at
  // the end, and erasing keeps the order. An id already erased gives null.
  Running* Find(const RoutineHandle& handle) {
    auto found = std::lower_bound(all.begin(), all.end(), handle.id,
                                  [](const auto& running, int64_t id) { return running->id < id; });
    return found != all.end() && (*found)->id == handle.id ? found->get() : nullptr;
  }

  static bool HasEnded(const Running& running) {
    return running.ended || running.host.IsLost() ||
           (running.place && running.place->TimesDeactivated() != running.timesDeactivated);
  }

  // One that is just taking a step ends when the step is over.
  static void End(Running& running) {
    running.ended = true;
    // The local destroys the coroutine. A coroutine that is executing must not be destroyed, so
    // Step calls End again once it has returned. The move leaves an empty handle, which makes a
    // second End harmless.
    if (!running.stepping) Routine released = std::move(running.routine);
  }

  // Resumes the innermost routine and loops until something waits or all is done. If A awaits B, A
  // suspends with B as its inner one, and B takes its first step at once; when B ends, A goes on
  // within the same step.
  void Step(Running& running) {
    running.stepping = true;
    Routine::Handle outermost = running.routine.handle;
    while (true) {
      Routine::Handle outer, innermost = outermost;
      for (; innermost.promise().inner; innermost = innermost.promise().inner) outer = innermost;
      innermost.resume();
      if (innermost.promise().inner) continue;
      if (!innermost.done()) {
        BeginWait(running, innermost.promise().wait);
        break;
      }
      // Copied out first, because the promise that holds it is destroyed below, before the outer
      // routine rethrows it.
      std::exception_ptr error = innermost.promise().error;
      if (!outer) {
        if (error) LogError(error);
        running.ended = true;
        break;
      }
      outer.promise().innerError = error;
      std::exchange(outer.promise().inner, nullptr).destroy();
    }
    running.stepping = false;
    if (HasEnded(running)) End(running);
  }

  static void LogError(std::exception_ptr error) {
    try {
      std::rethrow_exception(error);
    } catch (...) {
      LogCaughtException("A routine");
    }
  }

  static void BeginWait(Running& running, Wait& wait) {
    // Points into the suspended coroutine's own promise, so it holds until the next step or the
    // release of the routine.
    running.wait = &wait;
    running.waitsSinceFrame = Time().frame;
    // Seconds(2) awaited at 10.0 is due at 12.0. The kinds without a time never look at this.
    running.due = wait.seconds + (wait.kind == Wait::Kind::RealSeconds ? Time().unscaledNow : Time().now);
  }

  bool IsOver(const Running& running) {
    constexpr double rounding = 1e-6;  // sums of frame times miss the round figure by a little
    switch (running.wait->kind) {
      case Wait::Kind::Seconds:
        return running.due <= Time().now + rounding;
      case Wait::Kind::RealSeconds:
        return running.due <= Time().unscaledNow + rounding;
      case Wait::Kind::While:
        return !running.wait->busy();
      default:
        return true;
    }
  }

  template <class Test>
  void StepAll(Test test) {
    // What starts during the round has taken its first step and waits for the next round.
    size_t count = all.size();
    for (size_t i = 0; i < count; i++) {
      Running& running = *all[i];
      if (running.ended || running.stepping) continue;
      if (HasEnded(running)) {
        End(running);
        continue;
      }
      if (running.paused || !test(running)) continue;
      bool isOver = false;
      running.stepping = true;  // what it waits for may end it
      try {
        isOver = IsOver(running);
      } catch (...) {
        LogCaughtException("What a routine waits for");
        running.ended = true;
      }
      running.stepping = false;
      if (running.ended) {
        End(running);
      } else if (isOver) {
        Step(running);
      }
    }
  }

  void RunFrame() {
    // A wait begun in frame 7 is first looked at in frame 8, even if it was begun before this
    // round ran.
    StepAll([](const Running& running) {
      return running.wait->kind != Wait::Kind::EndOfFrame && running.wait->kind != Wait::Kind::FixedStep &&
             running.waitsSinceFrame < Time().frame;
    });
    // These have released their coroutines already, so no code of theirs runs while the list
    // shifts. One in the middle of a step is kept, since Step still uses its record.
    std::erase_if(all, [](const auto& running) { return running->ended && !running->stepping; });
  }
  void RunFixedStep() {
    StepAll([](const Running& running) { return running.wait->kind == Wait::Kind::FixedStep; });
  }
  void RunFrameEnd() {
    StepAll([](const Running& running) { return running.wait->kind == Wait::Kind::EndOfFrame; });
  }

  std::vector<std::unique_ptr<Running>> all;  // in the order of their ids
  int64_t lastId = 0;
};

namespace {
constinit Global<Routines> routines;
}

// Ids count from 1, so 0 is a handle that was never given a routine.
bool RoutineHandle::IsRunning() const { return id && routines.Exists() && routines->IsRunning(*this); }
void RoutineHandle::Stop() {
  if (id && routines.Exists()) routines->Stop(*this);
}
void RoutineHandle::SetPaused(bool paused) {
  if (id && routines.Exists()) routines->SetPaused(*this, paused);
}

RoutineHandle StartRoutine(const Referable* host, Routine routine) {
  return routines->Start(host, std::move(routine));
}
void StopRoutines(const Referable* host) {
  if (host) StopRoutines(Owners{host});
}
void StopRoutines(const Owners& hosts) {
  if (routines.Exists()) routines->StopAll(hosts);
}

}  // namespace Engine
