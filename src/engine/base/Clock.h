// The one clock that everything reads. The frame loop steps it; tests drive it by hand:
//
//   Time().UseManual();      Time().Advance(0.5);      // then step a frame
#pragma once

#include <cstdint>

namespace Engine {

class Clock {
 public:
  // Seconds of game time since the start, as of this frame, and what this frame added. Scaled by `scale`.
  double now = 0;
  float delta = 0;
  // The same, not scaled.
  double unscaledNow = 0;
  float unscaledDelta = 0;
  // The delta, smoothed over the last frames.
  float smoothDelta = 0;
  float fixedDelta = 0.02f;
  double sinceSceneLoad = 0;
  float scale = 1;
  // A frame counts for at most this long, so that a pause of the process is no leap in the game. Of a window that
  // nobody sees many systems take one picture a second, and the game goes on behind it.
  float maximumDelta = 1.1f;
  int64_t frame = 0;

  // Read at the moment of the call, not of the frame.
  double RealTime() const;            // monotonic seconds since the start
  int64_t UtcMilliseconds() const;    // since 1970
  int64_t LocalMilliseconds() const;  // the same, as the device's wall clock shows it
  int64_t LocalOffsetMinutes() const { return LocalOffsetMinutes(UtcMilliseconds()); }
  int64_t LocalOffsetMinutes(int64_t utcMilliseconds) const;  // summer time comes and goes

  void UseManual(int64_t utcMilliseconds = 1'600'000'000'000, int64_t localOffsetMinutes = 0);
  bool IsManual() const { return manual; }
  void Advance(double seconds);  // manual only

  // Called by the frame loop: begins a frame with the time that passed since the last one.
  void BeginFrame();

  Clock();

 private:
  double startReal = 0;
  double lastFrameReal = 0;
  bool manual = false;
  double manualReal = 0;
  int64_t manualUtc = 0;
  int64_t manualOffset = 0;
};

Clock& Time();

// Seconds of the machine itself, which no test sets: for the pace of frames, and for how long something has taken. They go
// on while it sleeps, where the system knows such a clock.
double MachineSeconds();

}  // namespace Engine
