/*
 * Calls callbacks when game time reaches their due time. Pending timers sit in a map sorted by
 * that time, and each knows its own place there, so cancelling and moving need no search. A round
 * first collects what is due, then removes or moves each entry before calling it, so a callback
 * finds the map in order. Handles share the timer, so its pending flag, not its existence, says
 * whether it still counts.
 */
#include "engine/scene/Timer.h"

#include <map>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Owners.h"
#include "engine/scene/World.h"

namespace Engine {

using Schedule = std::multimap<double, std::shared_ptr<Timer>>;  // by the time when they are due

struct Timer {
  Ref<Referable> owner;
  Callback<> callback;
  double interval = 0;
  int32_t callsLeft = 1;
  bool pending = true;
  Schedule::iterator place;  // while it is pending
};

class Timers {
 public:
  Timers() { Loop().Add(Stage::Timers, {this, &Timers::RunRound}); }
  ~Timers() {
    CancelIf([](const Timer&) { return true; });
  }

  TimerHandle Start(double delay, Timer timer) {
    TimerHandle handle;
    handle.timer = std::make_shared<Timer>(std::move(timer));
    handle.timer->place = schedule.emplace(Time().now + delay, handle.timer);
    return handle;
  }

  // Only for a pending timer, as its place is no longer good afterwards. The pointer is taken out
  // before the erase because the map may hold the last one, and the timer is still used below.
  void Cancel(Timer& timer) {
    timer.pending = false;
    auto held = std::move(timer.place->second);
    schedule.erase(timer.place);
    timer.callback = nullptr;  // a handle may hold the timer on
  }

  void Move(Timer& timer, double due) {
    // Changes the key without a new entry. It lands behind others that are due at the same time.
    auto node = schedule.extract(timer.place);
    node.key() = due;
    timer.place = schedule.insert(std::move(node));
  }

  template <class Test>
  void CancelIf(Test test) {
    // Collected first, since cancelling erases from the map. Dropping one callback may run
    // destructors that cancel another timer, hence the second look at pending.
    std::vector<std::shared_ptr<Timer>> found;
    for (const auto& [due, timer] : schedule)
      if (test(*timer)) found.push_back(timer);
    for (const auto& timer : found)
      if (timer->pending) Cancel(*timer);
  }

 private:
  void RunRound() {
    // Sums of frame times miss the round figure by a little.
    double now = Time().now + 1e-6;
    // What a callback adds waits for the next round, even without a delay.
    std::vector<std::shared_ptr<Timer>> due;
    for (auto next = schedule.begin(); next != schedule.end() && next->first <= now; ++next)
      due.push_back(next->second);
    for (const auto& timer : due) {
      // An earlier callback of this round may have cancelled it.
      if (!timer->pending) continue;
      // A copy, because Cancel clears the stored one, either just below or from within the
      // callback itself.
      Callback<> callback = timer->callback;
      bool lost = timer->owner.IsLost();
      if (lost || --timer->callsLeft == 0) {
        Cancel(*timer);
      } else {
        // Counts from the due time, so lateness does not add up: due at 5.0 with interval 1,
        // called at 5.02, next at 6.0. After a hitch until 9.3 it is next due at 9.3, and the
        // missed calls are not made up.
        Move(*timer, std::max(timer->place->first + timer->interval, Time().now));
      }
      if (!lost) Guarded("A timer", callback);
    }
  }

  Schedule schedule;
};

namespace {
constinit Global<Timers> timers;
}

bool TimerHandle::IsPending() const { return timer && timer->pending && !timer->owner.IsLost(); }

void TimerHandle::Cancel() {
  // The destructor of Timers cancels all, so a handle that outlives it finds nothing pending and
  // does not reach for it.
  if (timer && timer->pending) timers->Cancel(*timer);
  timer = nullptr;
}

void TimerHandle::FireNow() {
  // A repeating timer counts on from here: due at 5 with interval 1, fired at 3, it is next due at
  // 4.
  if (IsPending()) timers->Move(*timer, Time().now);
}

TimerHandle CallAfter(const Referable* owner, double seconds, Callback<> callback) {
  return timers->Start(seconds, {owner, std::move(callback)});
}

TimerHandle CallEvery(const Referable* owner, double delay, double interval, int32_t count,
                      Callback<> callback) {
  if (count <= 0) return {};
  return timers->Start(delay, {owner, std::move(callback), interval, count});
}

void CancelTimers(const Referable* owner) {
  if (owner) CancelTimers(Owners{owner});
}

void CancelTimers(const Owners& owners) {
  if (timers.Exists()) timers->CancelIf([&](const Timer& timer) { return owners.contains(timer.owner); });
}

void CancelAllTimers() {
  if (timers.Exists()) timers->CancelIf([](const Timer&) { return true; });
}

}  // namespace Engine
