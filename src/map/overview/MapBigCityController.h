// Lays out the cities of the zoomed-out map around the view: all that are known at first, then, as the view
// moves, those beyond the edge towards which it goes.
#pragma once

#include "engine/base/Ref.h"
#include "map/data/IMapController.h"
#include "map/data/MapBigCityData.h"

namespace HotFix_Project {

class MapBigCityNames;
class MapBigCityRender;

class MapBigCityController : public IMapController {
 public:
  static constexpr int32_t CityCize = 10;                               // a step of the view
  static constexpr int32_t rectangleLength = 300, rectangeWidth = 200;  // what an edge's search spans

  MapBigCityController();
  ~MapBigCityController() override;
  void InitController() override;

  void InitCity();
  void ShowNewCities();                    // what the server has told of since, without a change of the edges
  void ShowNews(Engine::Vector2Int tile);  // the near map has been told of the city there
  void FlushCityInfo();                    // with each frame, once there are cities

  const MapBigCityData::Cities& CityViewInfo() const { return cityViewInfo; }
  int32_t ShownCount() const;  // of those in view
  // The edges of what is laid out, in the scene; -1 before there is any.
  int32_t rightPos = -1, leftPos = -1, topPos = -1, bottomPos = -1;

 private:
  Engine::Vector2Int GetMoveDirection() const;
  bool MoveByLeftOrRight(int32_t limitPos, int32_t min, int32_t max, bool isX);
  void NameCities();
  void Show(int32_t index, const std::shared_ptr<MapBigCity>& city);

  Engine::Ref<MapBigCityRender> render;
  std::unique_ptr<MapBigCityNames> names;
  Engine::Rect namedView;  // for which they were chosen
  bool isNamed = false;
  MapBigCityData::Cities cityViewInfo;  // by tile index
  Engine::Vector2 centerPos{0};
  int32_t CitySizeOffset = 0;  // moves since an edge last found a city
};

}  // namespace HotFix_Project
