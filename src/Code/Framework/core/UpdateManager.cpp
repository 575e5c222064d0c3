#include "Code/Framework/core/UpdateManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Round.h"

namespace HotFix_Project {

namespace {

// Called in the order in which they were added; who comes or goes on the way counts from the next round on.
class List {
 public:
  void Add(UpdateManager::Action action) {
    if (action) actions.push_back(std::move(action));
  }
  void Remove(const UpdateManager::Action& action) {
    auto last = std::find(actions.rbegin(), actions.rend(), action);
    if (action && last != actions.rend()) actions.erase(std::prev(last.base()));
  }
  void Run() const {
    Engine::Round round;
    for (const UpdateManager::Action& action : std::vector(actions)) round.Call(action);
    round.End();
  }

 private:
  std::vector<UpdateManager::Action> actions;
};

struct State {
  List update, lateUpdate;
};
constinit Engine::Global<State> state;

}  // namespace

void UpdateManager::AddUpdate(Action action) { state->update.Add(std::move(action)); }
void UpdateManager::RemoveUpdate(const Action& action) { state->update.Remove(action); }
void UpdateManager::AddLateUpdate(Action action) { state->lateUpdate.Add(std::move(action)); }
void UpdateManager::RemoveLateUpdate(const Action& action) { state->lateUpdate.Remove(action); }

float UpdateManager::deltaTime() { return Engine::Time().delta; }

void UpdateManager::Update() { state->update.Run(); }
void UpdateManager::LateUpdate() { state->lateUpdate.Run(); }

void UpdateManager::ClearAll() { *state = {}; }

}  // namespace HotFix_Project
