#include "engine/base/Background.h"

#include <condition_variable>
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

 private:
  void Run() {
    std::unique_lock guard(lock);
    while (true) {
      changed.wait(guard, [this] { return ending || !waiting.empty(); });
      if (waiting.empty()) return;
      std::function<void()> work = std::move(waiting.front());
      waiting.pop_front();
      guard.unlock();
      work();
      work = nullptr;
      guard.lock();
    }
  }

  std::mutex lock;
  std::condition_variable changed;
  std::deque<std::function<void()>> waiting;
  bool ending = false;
  std::array<std::thread, 4> threads;
};

constinit Global<Workers> workers;

}  // namespace

void RunInBackground(std::function<void()> work) { workers->Add(std::move(work)); }

}  // namespace Engine
