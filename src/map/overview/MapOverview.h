// The map of the whole world, which a map that a server feeds turns into once its camera is far enough away:
// cities as small models, alliances as coloured areas. It is made when it is first looked at; below, the near
// map rests meanwhile.
#pragma once

#include <memory>

#include "map/data/IMapController.h"

namespace Game::Protocols {
struct GcSendScalingCityList;
}

namespace HotFix_Project {

class MapBigCityController;
class MapBigCityDataController;
class MapBigGroundController;

class MapOverview : public IMapController {
 public:
  MapOverview();
  ~MapOverview() override;
  void UpdateController() override;  // once a frame
  void Dispose() override;

  // Whether it is seen from so high that one tree stands for a wood. Below, the land looks as on the near map.
  static bool IsInSymbols();
  // Cities for this view. They are kept also before anybody has looked at it.
  static void Receive(const Game::Protocols::GcSendScalingCityList& message);

 private:
  void Switch(bool isShown);

  std::unique_ptr<MapBigCityController> cities;
  std::unique_ptr<MapBigCityDataController> area;
  std::unique_ptr<MapBigGroundController> ground;
  bool isShown = false;
};

}  // namespace HotFix_Project
