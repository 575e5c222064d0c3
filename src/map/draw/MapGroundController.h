// The ground of a map that a server feeds, as the terrain says: fields, woods, hills and lakes. One pane
// shows all of it; what stands on it comes and goes with the view, a slice of ten by ten tiles at a time.
#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/flow/IMapController.h"

namespace Engine {
class Object;
class Texture;
}  // namespace Engine

namespace HotFix_Project {

class MapGroundController : public IMapController {
 public:
  MapGroundController();
  ~MapGroundController() override;
  void UpdateController() override;  // follows the camera
  void Dispose() override;

  void SetGroundVisible(bool visible);
  void SetSceneryVisible(bool visible);  // what stands on it
  void SwitchGroundState();              // for the developer's console

 private:
  struct Slice {
    Engine::Vector2Int place;
    Engine::Ref<Engine::Object> object;
  };
  Engine::Object* ShowSlice(Engine::Vector2Int place);

  std::vector<Slice> slices;
  Engine::Vector2Int shownMiddle{-1};
  Engine::Ref<Engine::Object> _terrainContainer, scenery;
  Engine::Ref<Engine::Texture> lands, tones;
};

}  // namespace HotFix_Project
