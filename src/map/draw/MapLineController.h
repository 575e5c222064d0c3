// The ways of marches on a map that a server feeds: bands on the ground whose arrows run to where the march
// goes. Only the part near the view is drawn, and all ways of a kind at once, however many there are.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "map/data/IMapController.h"
#include "map/draw/BatchRenderManager.h"

namespace HotFix_Project {

// A way from one place to another. Its colour is a kind of MapLineController::lineMaterials.
struct MapLineViewModel {
  std::string id;
  Engine::Vector3 startPos{0}, endPos{0};
  int32_t lineStyle = 0;
  float speed = 1;
  int32_t dir = 1;  // -1 when it is gone backwards
};

class MapLineController : public IMapController, public IBatchRender {
 public:
  static constexpr const char* lineMaterials[] = {"Res/Shared/WorldMap/Common/Materials/WhiteLineMat.mat",
                                                  "Res/Shared/WorldMap/Common/Materials/BlueLineMat.mat",
                                                  "Res/Shared/WorldMap/Common/Materials/RedLineMat.mat",
                                                  "Res/Shared/WorldMap/Common/Materials/GreenLineMat.mat"};

  MapLineController();
  ~MapLineController() override { MapLineController::Dispose(); }
  void Dispose() override;

  // The vision field in view, and from how far, as GameCameraVision::visionDistanceXFov. From far away the
  // ways are wider, or one would lose them.
  void SetView(Engine::Vector2Int field, float distance);

  // What was shown last under this id, or a new way.
  MapLineViewModel GetMapLineViewModel(const std::string& id) const;
  void CreateShowLine(const MapLineViewModel& way);  // shows it, or shows it anew
  void RemoveShowLine(const std::string& lineId);
  int32_t ShownCount() const { return static_cast<int32_t>(lines.Count()); }

  bool IsActive() const override;
  bool IsSupportGPUInstance() const override { return false; }
  void OnGPUInstanceRender() override {}
  void OnNormalRender() override;

 private:
  // Ways whose arrows look the same and run alike.
  struct Kind {
    int32_t style;
    float step;  // in arrows a second
    Engine::PropertyBlock values;
    Engine::Ref<Engine::Mesh> mesh;
  };
  void Rebuild();
  void AddBand(const MapLineViewModel& way);
  Engine::Mesh& MeshFor(int32_t style, float step);

  std::array<Engine::Ref<Engine::Material>, std::size(lineMaterials)> materials;  // once they are needed
  std::vector<Kind> kinds;
  bool isBuilt = false;  // the meshes show the lines as they are
  Engine::Vector2Int field{0};
  float width;
  double steps;  // in which the arrows go on, for each of their length
  Engine::OrderedMap<std::string, MapLineViewModel> lines;  // that are shown
  Engine::OrderedMap<std::string, MapLineViewModel> ways;   // of all that were ever shown
};

}  // namespace HotFix_Project
