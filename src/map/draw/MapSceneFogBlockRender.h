// The cloud over one block of the island that the player has not bought yet. It wakes up when it is touched,
// and drifts away when the block is bought.
#pragma once

#include <vector>

#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Timer.h"
#include "map/draw/MapSceneRenderBase.h"

namespace Engine {
class Animator;
class Touchable;
}  // namespace Engine

namespace HotFix_Project {

struct MapFogBlockData {
  int32_t id = 0;                        // 1 to 100
  std::vector<Engine::Vector2Int> list;  // the tiles that it covers, the left one of the upper row first
};

// Next to open land it is low mist, through which one sees what waits there; from high above, a haze over the
// island's outline.
enum class CloudLook : int32_t { Heaps, Mist, Haze };

class MapSceneFogBlockRender : public MapSceneRenderBase {
 public:
  Engine::Vector3 centerPos{0};  // where the cloud is, and the price over it

  void Init(const MapFogBlockData& record);
  void OnDispose() override;
  void SwitchShowState() override;

  void Select(bool isSelect);
  void SetLook(CloudLook newLook);
  void UnLock();  // it ends by itself when the cloud is gone
  Engine::Object* TileRenderGo() const { return _tileRenderGo; }

 private:
  void Trigger(const char* name);
  void WearCloud();

  Engine::Ref<Engine::Object> _tileRenderGo;
  Engine::Ref<Engine::Touchable> collider;
  Engine::Ref<Engine::Animator> anim;  // off while there is nothing to play
  Engine::RoutineHandle _routine;
  CloudLook look = CloudLook::Heaps;
  MapFogBlockData data;
  double shownAt = 0;
};

}  // namespace HotFix_Project
