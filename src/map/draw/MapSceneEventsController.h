// Shows the events of a map that a server feeds: a figure on each one's tile. The house of a city on such a
// tile is tinted as long.
#pragma once

#include "map/data/IMapController.h"
#include "map/data/MapNodeData.h"
#include "map/draw/RenderTable.h"

namespace HotFix_Project {

class MapSceneEventRender : public MapSceneTileRender {
 public:
  void Init(MapEventNodeData& event);
  void OnDispose() override;
  Engine::Object* TileRenderGo() const override { return _renderGo; }
  IMapTileData* TileData() const override { return _data; }

 private:
  void TintHouse(bool remove) const;

  Engine::Ref<MapEventNodeData> _data;
  Engine::Vector2Int cell{0};
  Engine::Ref<Engine::Object> _renderGo;
  std::string _showResPath;
};

class MapSceneEventsController : public IMapController {
 public:
  void Add(MapEventNodeData* data);
  void Del(const std::string& id) { renders.Del(id); }
  void SetShown(const std::string& id, bool isShown);  // while something else is seen in its place
  void SwitchShowState() { renders.SwitchShowState(); }
  void Dispose() override { renders.Dispose(); }
  int32_t Count() const { return renders.Count(); }

 private:
  RenderTable<std::string, MapSceneEventRender> renders;
};

}  // namespace HotFix_Project
