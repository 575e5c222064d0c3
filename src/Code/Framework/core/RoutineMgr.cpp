/*
 * Keeps a table from names to routine handles, so that a routine can be asked for, paused or
 * stopped by its name. StartRoutine enters the name before the first step runs and fills in the
 * handle afterwards. Entries of routines that ended by themselves stay until the next StartRoutine
 * sweeps them out.
 */
#include "Code/Framework/core/RoutineMgr.h"

#include <map>

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace QVW {

namespace {

constexpr size_t manyRoutines = 1000;

struct Entry {
  int64_t number = 0;  // tells it from later ones of the same name
  // While this is true the handle is still empty, so the sweep and HasRoutine count the entry as
  // alive without asking it.
  bool starting = true;
  Engine::RoutineHandle handle;
};

struct Routines {
  Engine::Referable host;  // of those without an owner
  std::map<std::string, Entry> byName;
  int64_t lastNumber = 0;

  Entry* Find(const std::string& name) {
    auto found = byName.find(name);
    return found == byName.end() ? nullptr : &found->second;
  }
};
constinit Engine::Global<Routines> routines;

Engine::Routine CallLater(float seconds, std::function<void()> action) {
  co_await Engine::Seconds(seconds);
  action();
}

}  // namespace

Engine::RoutineHandle RoutineMgr::StartRoutine(Engine::Routine routine, std::string name,
                                               const Engine::Referable* owner) {
  std::erase_if(routines->byName,
                [](const auto& entry) { return !entry.second.starting && !entry.second.handle.IsRunning(); });
  // Only a report; the routine is started all the same.
  if (routines->byName.size() > manyRoutines) Engine::LogError("Routine数量太多!");
  int64_t number = ++routines->lastNumber;
  if (name.empty()) name = "AnonymousRoutine_" + Engine::ToText(number);
  if (HasRoutine(name)) {
    Engine::LogError(Engine::Format("{0}, 失败!", {name}));
    StopRoutine(name);
  }
  // Entered ahead of the start, because the first step may itself ask for this name, stop it or
  // start another routine under it.
  routines->byName[name] = {.number = number};
  Engine::RoutineHandle handle = Engine::StartRoutine(owner ? owner : &routines->host, std::move(routine));
  // Its first step, which has just run, may have stopped it or put another one in its place.
  Entry* entry = routines->Find(name);
  if (entry && entry->number == number) {
    entry->starting = false;
    entry->handle = handle;
  } else {
    // If routine 7 starts routine 8 under its own name in its first step, the entry now has number
    // 8: 7 is stopped here and 8 keeps the name.
    handle.Stop();
  }
  return handle;
}

void RoutineMgr::StopRoutine(const std::string& name) {
  auto found = routines->byName.find(name);
  if (found == routines->byName.end()) return;
  // Copied, since the erase destroys the entry. During the first step this handle is still empty;
  // StartRoutine then finds the entry gone and stops the routine.
  Engine::RoutineHandle handle = found->second.handle;
  routines->byName.erase(found);
  handle.Stop();
}

bool RoutineMgr::HasRoutine(const std::string& name) {
  const Entry* entry = routines->Find(name);
  return entry && (entry->starting || entry->handle.IsRunning());
}

void RoutineMgr::SuspendRoutine(const std::string& name) {
  if (Entry* entry = routines->Find(name)) entry->handle.SetPaused(true);
}
void RoutineMgr::ResumeRoutine(const std::string& name) {
  if (Entry* entry = routines->Find(name)) entry->handle.SetPaused(false);
}

void RoutineMgr::StopAllRoutines() {
  auto all = std::exchange(routines->byName, {});
  for (auto& [name, entry] : all) entry.handle.Stop();
}

void RoutineMgr::DelayCall(float seconds, std::function<void()> action) {
  StartRoutine(CallLater(seconds, std::move(action)));
}

}  // namespace QVW
