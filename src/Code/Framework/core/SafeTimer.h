// A countdown in real time that its owner asks.
#pragma once

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"

namespace Frame::Tools {

class SafeTimer {
 public:
  // Without a duration it is over at once.
  void Start(float duration, float alreadyPassed = 0) {
    length = duration;
    start = Now() - std::max(alreadyPassed, 0.0f);
    isRunning = true;
  }
  void Start(const SafeTimer& other) {
    *this = other;
    isRunning = true;
  }
  void Reset() { Start(length); }
  void Stop() { isRunning = false; }
  void SetTimeOK() {
    isRunning = true;
    start = Now() - length;
  }

  bool IsRunning() const { return isRunning; }
  bool IsOK() const { return isRunning && SurplusTime() <= 0; }
  float TotalTime() const { return length; }
  // Negative once it is overdue, and -1 while it doesn't run.
  float SurplusTime() const { return isRunning ? static_cast<float>(start + length - Now()) : -1; }
  // From 1 down to 0.
  float SurplusTimePercentage() const {
    float left = SurplusTime();
    return isRunning && left > 0 ? left / length : 0;
  }
  float Percent() const {
    return length > 0 ? std::clamp(static_cast<float>(Now() - start) / length, 0.0f, 1.0f) : 1;
  }
  void ShowTimeInfo() const { Debug::LogError("{0}    开始时间  持续时间 {1}", start, length); }

 private:
  static double Now() { return Engine::Time().RealTime(); }

  float length = 0;
  double start = 0;
  bool isRunning = false;
};

}  // namespace Frame::Tools
