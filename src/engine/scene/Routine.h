// Work that runs over several frames, written as one function:
//
//   Routine Greet(Ref<Label> label, std::string name) {
//     label->SetText(name);
//     co_await Seconds(2);
//     label->SetText("");
//   }
//   StartRoutine(this, Greet(label, name));
//
// A routine is a coroutine that takes its arguments by value and is never a capturing lambda. Its first step
// runs inside StartRoutine; it ends with its host, and an exception in it is logged and ends it. g++ 12
// destroys some temporaries of a co_await expression twice: name what you await on the line before.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <utility>

#include "engine/base/Ref.h"

namespace Engine {

struct Wait {
  enum class Kind : int32_t { NextFrame, EndOfFrame, Seconds, RealSeconds, FixedStep, While };
  Kind kind = Kind::NextFrame;
  double seconds = 0;
  std::function<bool()> busy;
};

inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }
inline Wait NextFixedStep() { return {Wait::Kind::FixedStep}; }
inline Wait Seconds(double seconds) { return {Wait::Kind::Seconds, seconds}; }  // of game time
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealSeconds, seconds}; }
struct BusyWait : Wait {};  // to be named before it is awaited
// Asked once a frame, for the first time in the next one.
inline BusyWait WaitWhile(std::function<bool()> busy) { return {{Wait::Kind::While, 0, std::move(busy)}}; }

// Names a started routine; harmless once it has ended. A routine may await another one's handle.
class RoutineHandle {
 public:
  bool IsRunning() const;
  void Stop();                  // takes no further step
  void SetPaused(bool paused);  // takes no step until it may go on

 private:
  friend class Routines;
  int64_t id = 0;
};

class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine() {
    if (handle) std::exchange(handle, nullptr).destroy();
  }

  struct InnerEnd;
  struct promise_type {
    Wait wait;
    Handle inner;  // runs to its end before the next step of this one
    std::exception_ptr error;
    std::exception_ptr innerError;

    ~promise_type() {
      if (inner) inner.destroy();
    }
    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    std::suspend_always await_transform(Wait&& next) {
      wait = std::move(next);
      return {};
    }
    std::suspend_always await_transform(const Wait& next) { return await_transform(Wait(next)); }
    std::suspend_always await_transform(BusyWait&&) = delete;
    std::suspend_always await_transform(const RoutineHandle& other) {
      return await_transform(Wait(WaitWhile([other] { return other.IsRunning(); })));
    }
    // The other routine runs as a part of this one: its first step at once, its exceptions arrive here.
    InnerEnd await_transform(Routine&& other);
  };

  struct InnerEnd : std::suspend_always {
    promise_type& outer;
    void await_resume() const {
      if (outer.innerError) std::rethrow_exception(std::exchange(outer.innerError, nullptr));
    }
  };

 private:
  friend class Routines;
  explicit Routine(Handle handle) : handle(handle) {}
  Handle handle;
};

inline Routine::InnerEnd Routine::promise_type::await_transform(Routine&& other) {
  inner = std::exchange(other.handle, nullptr);
  return {{}, *this};
}

// The host is a scene object, a component, an asset, or any class that derives from Referable or holds one;
// its end is the end of its routines. Deactivating the host's object ends them too. The host may be none.
RoutineHandle StartRoutine(const Referable* host, Routine routine);
void StopRoutines(const Referable* host);

}  // namespace Engine
