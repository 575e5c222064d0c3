// What the map's camera sees: the ground in the middle and at the corners of its view, the tiles and city
// blocks in it, and the level of detail. It stands on the camera's object. After each move the controller
// calls UpdateVisionCenter and CameraViewport, and the events tell what has changed.
#pragma once

#include <array>
#include <unordered_set>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Curve.h"

namespace Code::Map {

// Zooming changes distance and field of view together; their product is the key by which levels are found.
struct MapCameraLodItem {
  int32_t id;
  float dis, fov, distancXFov;
};

class GameCameraVision : public Engine::Component {
 public:
  using CityBlocks = Engine::OrderedMap<int32_t, Engine::Vector2Int>;  // their middle tiles, by index
  struct TileRect {
    int32_t x = 0, y = 0, width = 0, height = 0;  // y runs along the columns
  };

  static const std::array<MapCameraLodItem, 6> cameraLodItemList;
  static const MapCameraLodItem& CameraLodLimitMin() { return cameraLodItemList.front(); }
  static const MapCameraLodItem& CameraLodLimitMax() { return cameraLodItemList.back(); }

  // What the scene sets.
  Engine::Ref<Engine::Camera> theCamera;  // else the one on the same object
  float zommSpeed = 0;                    // of a zoom step, in units of the key
  Engine::Curve zoomCurve;
  float animZoomSpeed = 0;
  Engine::Vector3 visionMinMaxOffset{0};  // how much further than the screen the view reaches
  int32_t checkCityGridRangeOffsetX = 0, checkCityGridRangeOffsetZ = 0;
  bool setVisionDistanceXFov = false;  // set it, and the camera zooms to this key by itself
  float targetVisionDistanceXFov = 0;
  float nearestByWheel = 0, farthestByWheel = CameraLodLimitMax().distancXFov;  // keys, too

  // The view, as of the last move.
  Engine::Vector3 visionCenter{0};
  float visionDistacne = 0, visionDistanceXFov = 0;
  Engine::Vector3 visionBottomLeftPos{0}, visionUpperRightPos{0}, visionTopLeftPos{0},
      visionBottomRightPos{0};
  Engine::Rect viewRect;  // on the ground: x and z
  TileRect visionRect;
  int32_t checkCityGridRangeX = 0, checkCityGridRangeZ = 0;
  float cityGridBorder = 2;
  Engine::Rect dataArea;  // the tiles whose data are kept: the map's scene controller sets it
  CityBlocks activeCityDic;
  std::unordered_set<int32_t> activeTilesDic;

  Engine::Event<int32_t, int32_t, int32_t, int32_t> gridPosChangeEvent;  // old x and z, new x and z
  Engine::Event<float, float> lodDistChangeEvent;                        // old key, new key
  Engine::Event<int32_t, int32_t> lodChangeEvent;                        // old level, new level
  Engine::Event<int32_t, Engine::Vector2Int> exitTileEvent, enterTileEvent, exitCityEvent, enterCityEvent;

  const MapCameraLodItem& CurLodItem() const { return *curLodItem; }
  float GetVisionLodDistance() const { return visionDistanceXFov; }
  int32_t GetVisionLodId() const { return curLodItem->id; }
  // Of the way through the highest level, where the map of the whole world is.
  float ShareOfHighest() const;

  void InitVision();
  void UpdateVisionDisFov();
  void UpdateVisionCenter();
  void CameraViewport();
  void CameraPosChange();
  // The middle of the view stays where it is. Positive rates go away from the ground.
  void OnZoom(float scrollRate, bool limitTarget = false);

  struct DisFov {
    float dis = 0, fov = 0;
  };
  static DisFov GetDisFovByDistanceXFov(float distanceXFov);

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void FixedUpdate() override;

 private:
  void UpdateVisionRealWorldPoint();
  void RefreshVisionPos();
  void VisionCityUpdate(CityBlocks inVisionCitys);

  const MapCameraLodItem* curLodItem = &cameraLodItemList.front();
  bool autoVisionDistanceXFov = false;
  struct Tile {
    int32_t index;
    Engine::Vector2Int cell;
  };
  std::vector<Tile> activeTiles;                 // in the order in which they came into view
  Engine::Vector2Int shownFrom{0}, shownTo{-1};  // the first and the last of them, both ways
  // What the events have told last.
  int32_t _curEnterGridX = 0, _curEnterGridZ = 0, _curVisionLodId = 0;
  float _curVisionLodDistance = 0;
};

}  // namespace Code::Map

namespace HotFix_Project {
using ::Code::Map::GameCameraVision;
}
