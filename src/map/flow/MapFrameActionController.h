// The world map's pending work. Data changes queue actions here; each late frame runs them until the frame's
// two milliseconds are used, so a burst of news never stops the picture. A queue has its turn when all queues
// made before it are empty; the last action of a frame may take longer.
#pragma once

#include <list>
#include <unordered_map>
#include <vector>

#include "map/data/IMapController.h"
#include "map/flow/MapFrameAction.h"

namespace HotFix_Project {

class MapFrameActionQueue {
 public:
  void AddAction(MapFrameAction* action, bool addFirst);
  bool RemoveAction(int64_t key);  // false when there is none
  void Clear();
  MapFrameAction* FindAction(int64_t key) const;

  bool Empty() const { return actions.empty(); }
  size_t Count() const { return actions.size(); }
  // Does a piece of the first action, and drops it when it is done or fails.
  void RunFirst();

 private:
  std::list<Engine::Ref<MapFrameAction>> actions;
  // Of two actions with one key the newer one; when the older one is done, none.
  std::unordered_map<int64_t, std::list<Engine::Ref<MapFrameAction>>::iterator> actionDic;
};

class MapFrameActionController : public IMapController {
 public:
  double MaxExecuteTimePerFrame = 0.002;  // seconds

  int32_t AddQueue();  // the key by which its layer is named below
  void AddAction(int32_t layerKey, MapFrameAction* action, bool addFirst = false);
  bool RemoveAction(int32_t layerKey, int32_t id, MapFrameActionType type);
  bool HasAction(int32_t layerKey, int32_t id, MapFrameActionType type) const {
    return FindAction(layerKey, id, type) != nullptr;
  }
  MapFrameAction* FindAction(int32_t layerKey, int32_t id, MapFrameActionType type) const;

  void FrameTick();
  void Dispose() override;  // drops what waits, and the queues

 private:
  std::vector<MapFrameActionQueue> _actionQueue;
};

}  // namespace HotFix_Project
