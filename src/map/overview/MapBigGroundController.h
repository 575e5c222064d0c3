// The ground of the zoomed-out map: nine slices around the view. When it has moved on by half a slice, those
// behind it go ahead of it.
#pragma once

#include <array>
#include <string>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class MapBigGroundController : public IMapController {
 public:
  static constexpr int32_t TERRAIN_SLICE_NUM = 3;
  static constexpr float TERRAIN_SLICE_AREA_SIZE = 200, TERRAIN_SLICE_HALF_AREA_SIZE = 100;

  struct TerrainInfo {
    Engine::Ref<Engine::Object> go;
    Engine::Vector2Int dic{0};  // its place among the nine, from -1 to 1

    Engine::Vector3 GetCenterPosByCamera() const;
    void SetGroundPos(Engine::Vector3 center);
  };

  MapBigGroundController() { InitController(); }
  ~MapBigGroundController() override { MapBigGroundController::Dispose(); }
  void InitController() override;  // hidden at first
  void Dispose() override;

  void FlushGround();
  void SetBigGroungVisible(bool visible);
  const std::array<TerrainInfo, 9>& TerrainList() const { return terrainList; }

 private:
  Engine::Vector2Int GetMoveDir(Engine::Vector3 nowPos) const;

  Engine::Ref<Engine::Object> _tranContainer;
  std::array<TerrainInfo, 9> terrainList;
  Engine::Vector3 centerPos{0};
};

}  // namespace HotFix_Project
