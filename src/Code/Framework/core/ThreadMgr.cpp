/*
 * Runs functions on worker threads and brings actions back to the main one. Posted actions wait
 * until FixedUpdate runs them, which also drops the workers that have finished. CloseThread only
 * asks a worker to end and sets it aside until it has.
 */
#include "Code/Framework/core/ThreadMgr.h"

#include <map>
#include <thread>

#include "engine/base/ActionQueue.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace QVW {

namespace {

struct Worker {
  // Shared with the running thread, which can still set it after the Worker has been moved to
  // another container.
  std::shared_ptr<std::atomic<bool>> done = std::make_shared<std::atomic<bool>>(false);
  std::jthread thread;
};

struct Threads {
  const std::thread::id mainThread = std::this_thread::get_id();
  Engine::ActionQueue posted;
  std::map<int32_t, Worker> workers;
  std::vector<Worker> closed;  // told to end
  int32_t lastNumber = 0;
};
constinit Engine::Global<Threads> threads;

bool IsDone(const Worker& worker) { return *worker.done; }

}  // namespace

// The first use makes the Threads object, which takes the calling thread for the main one, so this
// belongs on the main thread before any other use.
void ThreadMgr::Init() { *threads; }

void ThreadMgr::FixedUpdate() {
  // Destroying a jthread joins it; dropping only finished ones keeps this from waiting for a
  // function that still runs.
  std::erase_if(threads->workers, [](const auto& entry) { return IsDone(entry.second); });
  std::erase_if(threads->closed, IsDone);
  threads->posted.Run();
}

void ThreadMgr::RunInMainThread(std::function<void()> action) { threads->posted.Post(std::move(action)); }

bool ThreadMgr::IsMainThread() { return std::this_thread::get_id() == threads->mainThread; }

int32_t ThreadMgr::OpenThread(ThreadFunction function) {
  Worker worker;
  try {
    worker.thread = std::jthread([function = std::move(function), done = worker.done](std::stop_token stop) {
      try {
        function(stop);
      } catch (...) {
        // An exception that left the thread's function would end the program.
        Engine::LogCaughtException("A worker thread");
      }
      *done = true;
    });
  } catch (const std::system_error& error) {
    Engine::LogWarning(Engine::Format("线程创建失败，error = {0}", {error.what()}));
    // Numbers start at 1, so 0 means failure, and CloseThread ignores it.
    return 0;
  }
  threads->workers.emplace(++threads->lastNumber, std::move(worker));
  return threads->lastNumber;
}

void ThreadMgr::CloseThread(int32_t thread) {
  auto found = threads->workers.find(thread);
  if (found == threads->workers.end()) return;
  // The function has to look at its stop_token to notice this.
  found->second.thread.request_stop();
  threads->closed.push_back(std::move(found->second));
  threads->workers.erase(found);
}

void ThreadMgr::CloseThreadAll() {
  while (!threads->workers.empty()) CloseThread(threads->workers.begin()->first);
}

}  // namespace QVW
