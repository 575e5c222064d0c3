// The ways of marches on a map that a server feeds: bands on the ground whose arrows run to where the march
// goes. Only the part near the view is drawn.
#pragma once

#include <array>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "map/flow/IMapController.h"

namespace HotFix_Project {

// A way from one place to another. Its colour is a kind of MapLineController::lineMaterials.
struct MapLineViewModel {
  std::string id;
  Engine::Vector3 startPos{0}, endPos{0};
  int32_t lineStyle = 0;
  float speed = 1;
  int32_t dir = 1;  // -1 when it is gone backwards
};

class MapLineController : public IMapController, Engine::DrawSource {
 public:
  static constexpr const char* lineMaterials[] = {"Res/Shared/WorldMap/Common/Materials/WhiteLineMat.mat",
                                                  "Res/Shared/WorldMap/Common/Materials/BlueLineMat.mat",
                                                  "Res/Shared/WorldMap/Common/Materials/RedLineMat.mat",
                                                  "Res/Shared/WorldMap/Common/Materials/GreenLineMat.mat"};

  Engine::Vector2Int field{0};  // the vision field in view

  MapLineController();
  ~MapLineController() override;
  void Dispose() override;

  // What was shown last under this id, or a new way.
  MapLineViewModel GetMapLineViewModel(const std::string& id) const;
  void CreateShowLine(const MapLineViewModel& way);  // shows it, or shows it anew
  void RemoveShowLine(const std::string& lineId);
  int32_t ShownCount() const { return static_cast<int32_t>(lines.Count()); }
  // As it is drawn: the four corners of the band, or none.
  const Engine::Mesh* ShownMesh(const std::string& lineId) const;

 private:
  struct Line {
    MapLineViewModel way;
    Engine::Vector2Int field{0};  // when the mesh was made
    Engine::Ref<Engine::Mesh> mesh;
    Engine::PropertyBlock values;
  };
  void Draw(std::vector<Engine::DrawItem>& items) override;
  void Rebuild(Line& line) const;

  std::array<Engine::Ref<Engine::Material>, std::size(lineMaterials)> materials;  // once they are needed
  Engine::OrderedMap<std::string, Line> lines;
  Engine::OrderedMap<std::string, MapLineViewModel> ways;  // of all that were ever shown
};

}  // namespace HotFix_Project
