/*
 * Runs queued map actions piece by piece under a time budget. Each queue keeps a list, which gives
 * the order, and a dictionary from key to place in that list, by which actions are found and
 * removed. Both have to change together, or the dictionary would keep iterators to erased
 * elements. The controller reaches its queues by index, and FrameTick takes them from index 0
 * upwards.
 */
#include "map/flow/MapFrameActionController.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"

namespace HotFix_Project {

void MapFrameActionQueue::AddAction(MapFrameAction* action, bool addFirst) {
  if (!action) return;
  actionDic[action->Key()] = actions.insert(addFirst ? actions.begin() : actions.end(), action);
}

void MapFrameActionQueue::Clear() {
  for (const auto& action : actions)
    if (action) action->OnDestroy();
  actions.clear();
  actionDic.clear();
}

bool MapFrameActionQueue::RemoveAction(int64_t key) {
  auto found = actionDic.find(key);
  if (found == actionDic.end()) return false;
  if (MapFrameAction* action = *found->second) action->OnDestroy();
  // The dictionary entry holds the iterator that this needs, so it is erased last.
  actions.erase(found->second);
  actionDic.erase(found);
  return true;
}

MapFrameAction* MapFrameActionQueue::FindAction(int64_t key) const {
  auto found = actionDic.find(key);
  return found == actionDic.end() ? nullptr : found->second->Get();
}

void MapFrameActionQueue::RunFirst() {
  // What it does may change this queue, and even drop the action itself.
  Engine::Ref<MapFrameAction> action = actions.front();
  if (!action) {
    // An action that is gone can't be asked for its key, so its entry is found by its place. This
    // comes before pop_front, which ends that iterator.
    std::erase_if(actionDic, [this](const auto& entry) { return entry.second == actions.begin(); });
    return actions.pop_front();
  }
  // Stays true when Do throws, so a failing action is dropped and not tried again.
  bool isDone = true;
  try {
    isDone = action->Do();
  } catch (...) {
    Engine::LogCaughtException("An action on the map");
  }
  if (!isDone || !action) return;
  // Searched for anew: Do may have put another action in front.
  auto place = std::find(actions.begin(), actions.end(), action);
  actionDic.erase(action->Key());
  actions.erase(place);
  action->OnDestroy();
}

// Keys are positions: the first call gives 0, the second 1. An unknown key makes at() throw in the
// methods below.
int32_t MapFrameActionController::AddQueue() {
  _actionQueue.emplace_back();
  return static_cast<int32_t>(_actionQueue.size()) - 1;
}

void MapFrameActionController::AddAction(int32_t layerKey, MapFrameAction* action, bool addFirst) {
  _actionQueue.at(layerKey).AddAction(action, addFirst);
}

bool MapFrameActionController::RemoveAction(int32_t layerKey, int32_t id, MapFrameActionType type) {
  return _actionQueue.at(layerKey).RemoveAction(MapFrameAction::MakeKey(id, type));
}

MapFrameAction* MapFrameActionController::FindAction(int32_t layerKey, int32_t id,
                                                     MapFrameActionType type) const {
  return _actionQueue.at(layerKey).FindAction(MapFrameAction::MakeKey(id, type));
}

void MapFrameActionController::FrameTick() {
  double start = Engine::Time().RealTime();
  for (size_t layer = 0; layer < _actionQueue.size(); layer++) {
    // An unfinished action stays in front and is run again at once, so it holds up what is behind
    // it.
    while (layer < _actionQueue.size() && !_actionQueue[layer].Empty()) {
      _actionQueue[layer].RunFirst();
      // Checked after a step, so at least one runs in each frame. With steps of 0.0015 seconds a
      // second one still starts, and the frame's work ends at 0.003.
      if (Engine::Time().RealTime() - start >= MaxExecuteTimePerFrame) return;
    }
  }
}

void MapFrameActionController::Dispose() {
  for (MapFrameActionQueue& queue : _actionQueue) queue.Clear();
  _actionQueue.clear();
}

}  // namespace HotFix_Project
