// Work that other threads hand over, and routines that go by names.
#include <atomic>
#include <thread>

#include "Code/Framework/core/RoutineMgr.h"
#include "Code/Framework/core/ThreadMgr.h"
#include "engine/scene/Object.h"
#include "services/sdk/SDKMgr.h"
#include "tests/engine/scene/Timing.h"

using QVW::RoutineMgr, QVW::SDKMgr, QVW::ThreadMgr;

namespace {

// 12500 is no multiple of 1000, so the last, shorter stretch has a throwing action too: 0, 1000
// and so on up to 12000 make 13 for a thread.
constexpr int threadCount = 8, actionsOfEach = 12500;

// Both queues have static functions of the same shape, so plain pointers are enough to run the
// same tests on either.
struct Queue {
  const char* name;
  void (*post)(std::function<void()>);
  void (*run)();
};
const Queue queues[] = {{"SDKMgr", &SDKMgr::RunOnMainThread, &SDKMgr::Update},
                        {"ThreadMgr", &ThreadMgr::RunInMainThread, &ThreadMgr::FixedUpdate}};
// GoogleTest finds this by the argument's type and names the queue in its messages instead of
// printing the bytes of the struct.
void PrintTo(const Queue& queue, std::ostream* out) { *out << queue.name; }

class Queues : public Timing, public testing::WithParamInterface<Queue> {};

TEST_P(Queues, RunEveryActionOnceInTheOrderOfItsThread) {
  const Queue& queue = GetParam();
  ThreadMgr::Init();
  queue.run();
  Engine::LogCapture log;
  std::vector<int> done[threadCount];
  // Atomic, as the posting threads count it down while the main thread reads it.
  std::atomic<int> posting = threadCount;
  std::vector<std::thread> threads;
  for (int thread = 0; thread < threadCount; thread++) {
    threads.emplace_back([&, thread] {
      for (int i = 0; i < actionsOfEach; i++) {
        queue.post([&, thread, i] {
          // Actions run inside queue.run() on the main thread, so these vectors need no lock. The
          // number is noted before the throw, so a failing action counts as done as well.
          done[thread].push_back(i);
          if (i % 1000 == 0) throw std::runtime_error("on purpose");
        });
      }
      // Counted down after the thread's last post, so zero means that everything has been handed
      // over.
      posting--;
    });
  }
  while (posting > 0) queue.run();
  for (std::thread& thread : threads) thread.join();
  // The last actions may come in between the end of a round and the look at the counter; this
  // round takes them.
  queue.run();
  std::vector<int> all(actionsOfEach);
  std::ranges::generate(all, [i = 0]() mutable { return i++; });
  for (const std::vector<int>& of : done) EXPECT_EQ(of, all);
  // The division rounds up: 13499 / 1000 is 13, and with 8 threads 104 errors are due, one for
  // each throw.
  EXPECT_EQ(log.Count(Engine::LogKind::Error), threadCount * ((actionsOfEach + 999) / 1000));
}

TEST_P(Queues, RunWhatARunningActionPostsInTheSameRound) {
  const Queue& queue = GetParam();
  // The inner post happens while the round is running. A queue that took its list just once would
  // leave "second" for the next round.
  queue.post([&] { queue.post([&] { story += "second"; }); });
  // Calling an empty function throws, so the queue has to cope with one between real actions.
  queue.post(nullptr);
  queue.run();
  EXPECT_EQ(Told(), "second");
}

INSTANTIATE_TEST_SUITE_P(Services, Queues, testing::ValuesIn(queues));

class NamedRoutines : public Timing {
 protected:
  // The word is taken by value because the routine outlives the call that made it; the story
  // belongs to the fixture and may be pointed to.
  static Engine::Routine Write(std::string* story, std::string word) {
    while (true) {
      *story += word;
      co_await Engine::NextFrame();
    }
  }
  // Ends itself in its first step.
  static Engine::Routine EndAtOnce(std::string* story) {
    // The first step runs inside StartRoutine, so the name is stopped while its start is still
    // under way.
    RoutineMgr::StopRoutine("self");
    co_await Engine::NextFrame();
    *story += "never";
  }
};

TEST_F(NamedRoutines, OneNameBelongsToTheNewestRoutine) {
  Engine::LogCapture log;
  RoutineMgr::StartRoutine(Write(&story, "a"), "name");
  RoutineMgr::StartRoutine(Write(&story, "b"), "name");
  EXPECT_TRUE(log.Contains("name, 失败!"));
  Step();
  // Starting runs a routine up to its first wait, which gives "a" and then "b"; the step adds
  // another "b" and no "a", as the first routine was replaced.
  EXPECT_EQ(Told(), "abb");
  EXPECT_TRUE(RoutineMgr::HasRoutine("name"));

  RoutineMgr::SuspendRoutine("name");
  Step();
  EXPECT_EQ(Told(), "");
  RoutineMgr::ResumeRoutine("name");
  Step();
  // One letter for one step: the frame spent suspended is not made up for.
  EXPECT_EQ(Told(), "b");
  RoutineMgr::StopRoutine("name");
  Step();
  EXPECT_EQ(Told(), "");
  EXPECT_FALSE(RoutineMgr::HasRoutine("name"));
}

TEST_F(NamedRoutines, EndWithTheirOwnerAndByThemselves) {
  Engine::Object& owner = Engine::Object::Create();
  RoutineMgr::StartRoutine(Write(&story, "a"), "owned", &owner);
  RoutineMgr::StartRoutine(EndAtOnce(&story), "self");
  RoutineMgr::DelayCall(0.25f, [this] { story += "later"; });
  Engine::Destroy(&owner);
  Step();
  // Drops what was written up to the frame in which the owner went, so that the next step shows
  // whether anything goes on.
  Told();
  Step();
  EXPECT_EQ(Told(), "");
  EXPECT_FALSE(RoutineMgr::HasRoutine("owned"));
  EXPECT_FALSE(RoutineMgr::HasRoutine("self"));
  Step();
  EXPECT_EQ(Told(), "later");
}

}  // namespace
