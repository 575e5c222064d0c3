/*
 * Runs handed-over work on four threads that share one queue and are made at first use. Add wakes
 * one thread for what it queued, and Await sleeps until nothing waits and no thread is busy. Work
 * starts in the order it came but may end in another.
 */
#include "engine/base/Background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Global.h"
#include "engine/base/Log.h"

namespace Engine {

namespace {

class Workers {
 public:
  Workers() {
    LogWritten();  // goes after the threads have ended
    for (std::thread& thread : threads) thread = std::thread([this] { Run(); });
  }
  ~Workers() {
    {
      std::lock_guard guard(lock);
      ending = true;
    }
    changed.notify_all();
    for (std::thread& thread : threads) thread.join();
  }
  void Add(std::function<void()> work) {
    {
      std::lock_guard guard(lock);
      waiting.push_back(std::move(work));
    }
    changed.notify_one();
  }
  void Await() {
    std::unique_lock guard(lock);
    done.wait(guard, [this] { return waiting.empty() && busy == 0; });
  }

 private:
  void Run() {
    std::unique_lock guard(lock);
    while (true) {
      // Ending alone stops no thread: it leaves only when nothing waits, so queued work is still
      // done before the destructor's joins return.
      changed.wait(guard, [this] { return ending || !waiting.empty(); });
      if (waiting.empty()) return;
      std::function<void()> work = std::move(waiting.front());
      waiting.pop_front();
      busy++;
      guard.unlock();
      work();
      // Frees what the work captured, outside the lock and before busy falls, so that it is gone
      // once Await returns.
      work = nullptr;
      guard.lock();
      if (--busy == 0) done.notify_all();
    }
  }

  std::mutex lock;
  std::condition_variable changed, done;
  std::deque<std::function<void()>> waiting;
  int32_t busy = 0;
  bool ending = false;
  std::array<std::thread, 4> threads;
};

constinit Global<Workers> workers;

}  // namespace

void RunInBackground(std::function<void()> work) { workers->Add(std::move(work)); }
void AwaitBackground() { workers->Await(); }

}  // namespace Engine
