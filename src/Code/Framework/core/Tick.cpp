/*
 * Keeps the root's four lists of actions and runs each one when its round is called. Adding
 * appends an entry, removing only empties its action, and the entry itself goes at the end of the
 * list's next round, so an action may add or remove others while a round is under way. Timed
 * callbacks share the same machinery and differ only by interval, number of calls and clock.
 */
#include "Code/Framework/core/Tick.h"

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/World.h"

namespace Frame::Tools {

using Engine::Time;

namespace {

struct Entry {
  Tick::Action action;  // none once it is removed
  int32_t id = 0;
  float interval = 0;
  uint32_t callsLeft = 0;  // 0: for ever
  bool ignoreTimeScale = true;
  double lastTime = 0;

  // Each entry stays with one clock, because lastTime can only be compared with a time from the
  // same one.
  double Now() const { return ignoreTimeScale ? Time().RealTime() : Time().now; }
  bool IsDue() const {
    constexpr double rounding = 1e-6;  // sums of frame times miss the round figure by a little
    // With an interval of 1 second, 0.9999999 seconds already count as due, where a bare
    // comparison would wait for another frame.
    return interval == 0 || Now() - lastTime + rounding >= interval;
  }
};

class List {
 public:
  void Add(Entry entry) { entries.push_back(std::move(entry)); }
  template <class Test>
  Entry* FindLast(Test test) {
    // Searches from the back so that the latest of several equal entries is found. Removed entries
    // are passed over, so an action that was just removed can be added again before the sweep.
    auto found = std::find_if(entries.rbegin(), entries.rend(),
                              [&](const Entry& entry) { return entry.action && test(entry); });
    return found == entries.rend() ? nullptr : &*found;
  }
  template <class Test>
  void RemoveLast(Test test) {
    // Erasing here would shift the indexes that Run is counting through, so the entry is only
    // emptied.
    if (Entry* entry = FindLast(test)) entry->action = nullptr;
  }

  // What is added on the way is still called in this round, but what that adds waits for the next one: a call
  // may ask for itself again and again.
  void Run(const char* name) {
    const size_t known = entries.size();
    for (size_t i = 0, end = known; i < end; i++) {
      if (!entries[i].action || !entries[i].IsDue()) continue;
      // Set to the present and not to lastTime + interval, so missed calls are dropped. With an
      // interval of 1, last called at 10 and now at 13.5, there is one call and the next is due at
      // 14.5.
      entries[i].lastTime = entries[i].Now();
      // Called through a copy, since the action may remove itself or add entries, which can move
      // the whole vector.
      Tick::Action action = entries[i].action;
      Engine::Guarded(name, action);
      // Looks the entry up by index again because the call may have moved the vector. A count that
      // starts at 0 is never lowered and so never runs out.
      if (entries[i].callsLeft && --entries[i].callsLeft == 0) entries[i].action = nullptr;
      if (i < known) end = entries.size();
    }
    std::erase_if(entries, [](const Entry& entry) { return !entry.action; });
  }

 private:
  std::vector<Entry> entries;
};

struct Lists {
  List updates, lateUpdates, fixedUpdates, callbacks;
  int32_t lastId = 0;
};
constinit Engine::Global<Lists> lists;

auto IsEqualTo(const Tick::Action& action) {
  return [&](const Entry& entry) { return entry.action == action; };
}
void AddOnce(List& list, Tick::Action action) {
  // Such an entry keeps interval 0 and callsLeft 0, which makes it due in every round until it is
  // removed.
  if (!list.FindLast(IsEqualTo(action))) list.Add({std::move(action)});
}

}  // namespace

void Tick::AddUpdate(Action action) { AddOnce(lists->updates, std::move(action)); }
void Tick::RemoveUpdate(const Action& action) { lists->updates.RemoveLast(IsEqualTo(action)); }
void Tick::AddLateUpdate(Action action) { AddOnce(lists->lateUpdates, std::move(action)); }
void Tick::RemoveLateUpdate(const Action& action) { lists->lateUpdates.RemoveLast(IsEqualTo(action)); }
void Tick::AddFixUpdate(Action action) { AddOnce(lists->fixedUpdates, std::move(action)); }
void Tick::RemoveFixUpdate(const Action& action) { lists->fixedUpdates.RemoveLast(IsEqualTo(action)); }

int32_t Tick::AddCallback(Action action, float interval, uint32_t repeat, bool ignoreTimeScale) {
  Entry entry{std::move(action), ++lists->lastId, interval, repeat, ignoreTimeScale};
  // The first call comes a full interval after adding, or in the next round of callbacks for
  // interval 0.
  entry.lastTime = entry.Now();
  lists->callbacks.Add(std::move(entry));
  return lists->lastId;
}
void Tick::RemoveCallback(const Action& action) { lists->callbacks.RemoveLast(IsEqualTo(action)); }
void Tick::RemoveCallback(int32_t id) {
  lists->callbacks.RemoveLast([=](const Entry& entry) { return entry.id == id; });
}

void Tick::SetTimeScale(float scale) {
  if (scale == 0) throw std::invalid_argument("不能设置为0");
  Time().scale = scale;
}

void Tick::Update() {
  // Callbacks come second, so one that an update action adds with interval 0 is called in the same
  // frame.
  lists->updates.Run("An update action");
  lists->callbacks.Run("A timed callback");
}
void Tick::LateUpdate() { lists->lateUpdates.Run("A late update action"); }
void Tick::FixedUpdate() { lists->fixedUpdates.Run("A fixed step's action"); }

}  // namespace Frame::Tools
