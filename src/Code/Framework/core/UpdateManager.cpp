/*
 * Holds the game code's two rounds as events in one shared state and raises each when its method
 * is called. Unlike Tick, it adds an action again even if an equal one is already there.
 */
#include "Code/Framework/core/UpdateManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Global.h"

namespace HotFix_Project {

namespace {

struct State {
  Engine::Event<> update, lateUpdate;
};
constinit Engine::Global<State> state;

}  // namespace

void UpdateManager::AddUpdate(Action action) {
  if (action) state->update.Add(std::move(action));
}
void UpdateManager::RemoveUpdate(const Action& action) { state->update.Remove(action); }
void UpdateManager::AddLateUpdate(Action action) {
  if (action) state->lateUpdate.Add(std::move(action));
}
void UpdateManager::RemoveLateUpdate(const Action& action) { state->lateUpdate.Remove(action); }

float UpdateManager::deltaTime() { return Engine::Time().delta; }

void UpdateManager::Update() { state->update(); }
void UpdateManager::LateUpdate() { state->lateUpdate(); }

// Replaces the whole state, which drops the actions of both rounds at once.
void UpdateManager::ClearAll() { *state = {}; }

}  // namespace HotFix_Project
