/*
 * Collects actions from any thread and runs them, oldest first, on the thread that calls Run.
 */
#include "engine/base/ActionQueue.h"

#include "engine/base/Log.h"

namespace Engine {

void ActionQueue::Post(std::function<void()> action) {
  std::lock_guard guard(lock);
  actions.push_back(std::move(action));
}

void ActionQueue::Run() {
  while (true) {
    std::function<void()> action;
    {
      // Held only while taking one out, so an action may itself post; that one runs in the same
      // Run.
      std::lock_guard guard(lock);
      if (actions.empty()) return;
      action = std::move(actions.front());
      actions.pop_front();
    }
    try {
      if (action) action();
    } catch (...) {
      LogCaughtException("A posted action");
    }
  }
}

}  // namespace Engine
