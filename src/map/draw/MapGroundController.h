// The ground of a map that a server feeds, drawn as the island's. Nothing of it is stored: what lies on a
// land follows from the terrain and from where it is (Countryside.h). The textures and the scenery are made
// for what the camera sees, piece by piece, when it gets there.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <utility>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Mesh;
class Object;
class Texture;
}  // namespace Engine

namespace HotFix_Project {

class Countryside;

class MapGroundController : public IMapController {
 public:
  MapGroundController();
  ~MapGroundController() override;
  void UpdateController() override;  // follows the camera
  void Dispose() override;

  void Refresh(Engine::Vector2Int city);  // one has come to stand there, or has gone
  void SetGroundVisible(bool visible);
  void SetSceneryVisible(bool visible);  // what stands on it
  void SwitchGroundState();              // for the developer's console

 private:
  // What stands on the ground, slice by slice: every tree, or, for the map of the whole world, one for a
  // wood.
  struct Layer {
    int32_t sliceLands;
    Engine::Ref<Engine::Object> root;
    std::map<std::pair<int32_t, int32_t>, Engine::Ref<Engine::Object>> slices;  // by place
  };
  struct Patch {
    Engine::Vector2Int place{-1000};
    uint32_t wet = 0, dry = 0;  // a bit for each of its cells that has water near, or land
    float number = 0;           // of its painting
  };

  Patch& Paint(Engine::Vector2Int patch);
  void ShowGround(Engine::Vector2Int low, Engine::Vector2Int high);
  void ShowLayer(Layer& layer, Engine::Vector2Int low, Engine::Vector2Int high);
  Engine::Object* ShowSlice(Layer& layer, Engine::Vector2Int place);

  std::unique_ptr<Countryside> country;
  Layer scenery{10}, symbols{50};
  bool isNear = true;
  std::array<Patch, 1024> painted;  // what each part of the textures shows
  Engine::Vector2Int shownLow{0}, shownHigh{-1};
  Engine::Ref<Engine::Object> _terrainContainer;
  Engine::Ref<Engine::Texture> shapes, grounds, bend;
  Engine::Ref<Engine::Mesh> inland, shore, sea;
  float paintings = 0;
};

}  // namespace HotFix_Project
