/*
 * Keeps game time, which moves only in BeginFrame, apart from real and calendar time, which are
 * read at the moment of the call. UseManual replaces the sources of the latter with stored values
 * that Advance moves, and the next BeginFrame turns that step into frame time. The manual values
 * are read and written atomically, the frame's fields are not.
 */
#include "engine/base/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>
#include <stdexcept>

#include "engine/base/Global.h"

namespace Engine {

namespace {

constinit Global<Clock> theClock;

// A test moves its clock while its servers read it, on threads of their own.
template <class T>
std::atomic_ref<T> Shared(const T& value) {
  return std::atomic_ref<T>(const_cast<T&>(value));
}
}  // namespace

Clock& Time() { return *theClock; }

double MachineSeconds() {
#ifdef CLOCK_BOOTTIME
  timespec time{};
  if (clock_gettime(CLOCK_BOOTTIME, &time) == 0)
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
#endif
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

Clock::Clock() : startReal(MachineSeconds()) {}

double Clock::RealTime() const { return Shared(manual) ? Shared(manualReal) : MachineSeconds() - startReal; }

int64_t Clock::UtcMilliseconds() const {
  if (Shared(manual)) return Shared(manualUtc) + static_cast<int64_t>(Shared(manualReal) * 1000 + 0.5);
  auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  return std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count();
}

int64_t Clock::LocalOffsetMinutes(int64_t utcMilliseconds) const {
  if (Shared(manual)) return Shared(manualOffset);
  std::time_t seconds = utcMilliseconds / 1000;
  std::tm local{};
  localtime_r(&seconds, &local);
  return local.tm_gmtoff / 60;
}

int64_t Clock::LocalMilliseconds() const { return UtcMilliseconds() + LocalOffsetMinutes() * 60'000; }

void Clock::UseManual(int64_t utcMilliseconds, int64_t localOffsetMinutes) {
  // The manual clock starts at the last frame's time, so the next frame sees no leap. The UTC base
  // is lowered by as much: with 2.5 seconds gone it is 2500 ms less, which UtcMilliseconds adds
  // again.
  Shared(manualReal) = lastFrameReal;
  Shared(manualUtc) = utcMilliseconds - static_cast<int64_t>(lastFrameReal * 1000 + 0.5);
  Shared(manualOffset) = localOffsetMinutes;
  // Set last, so that a thread that finds the clock manual for the first time also finds its
  // values.
  Shared(manual) = true;
}

void Clock::Advance(double seconds) {
  if (!manual) throw std::logic_error("Only a manual clock can be advanced");
  Shared(manualReal) += seconds;
}

void Clock::BeginFrame() {
  double real = RealTime();
  double passed = real - lastFrameReal;
  lastFrameReal = real;
  frame++;
  unscaledDelta = static_cast<float>(passed);
  unscaledNow += passed;
  // After 3 seconds, with a maximum of 1.1 and a scale of 0.5, game time gains 0.55 seconds, while
  // unscaledNow has gained all 3.
  double counted = std::min<double>(passed, maximumDelta) * scale;
  delta = static_cast<float>(counted);
  now += counted;
  sinceSceneLoad += counted;
  // Goes a fifth of the way to the new delta: from 0.02, a frame of 0.12 gives 0.04. The first
  // frame has nothing to smooth with.
  smoothDelta = frame == 1 ? delta : smoothDelta + (delta - smoothDelta) * 0.2f;
}

}  // namespace Engine
