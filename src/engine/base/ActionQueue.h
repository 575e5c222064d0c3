// Work that any thread may hand to the one that runs the queue. What a running action posts still runs in the
// same round; what one throws is logged, and the next one runs.
#pragma once

#include <deque>
#include <functional>
#include <mutex>

namespace Engine {

class ActionQueue {
 public:
  void Post(std::function<void()> action);
  // Runs all there is, oldest first. No lock is held meanwhile.
  void Run();

 private:
  std::mutex lock;
  std::deque<std::function<void()>> actions;
};

}  // namespace Engine
