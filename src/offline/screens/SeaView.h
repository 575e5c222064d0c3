// The player's island as one sees it from high above: the map's own camera rises until the sea around is in
// view, the player's lands shine, and the main screen makes room. It lands where it came from.
#pragma once

#include <vector>

#include "engine/draw/Camera.h"
#include "engine/scene/Routine.h"
#include "map/draw/LandBlock.h"

namespace HotFix_Project::VQD {

class SeaView : public Engine::Referable {
 public:
  bool Rise();  // false when there is no island below
  void Land();

 private:
  struct Sight {
    Engine::Vector3 place{0};
    float fieldOfView = 0;
  };
  static Engine::Routine Fly(Engine::Ref<Engine::Camera> camera, Sight to, Engine::Ref<SeaView> landing);
  void LetLandsShine();

  bool isUp = false;
  Engine::Ref<Engine::Camera> camera;
  Sight before;
  Engine::RoutineHandle flying;
  std::vector<Engine::Ref<LandBlock>> shining;
};

}  // namespace HotFix_Project::VQD
