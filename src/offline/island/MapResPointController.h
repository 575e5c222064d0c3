// The island's villages, caves and gold mines. One whose land is the player's gathers gold, which a tap
// collects; the others tell stories.
#pragma once

#include <functional>

#include "map/data/IMapController.h"
#include "map/draw/RenderTable.h"
#include "map/flow/PlayerGuide.h"

namespace Game::Meta {
struct MetaIslandResource;
}

namespace HotFix_Project {
class MapSceneResPointRender;
struct MapResPointData;
enum class MapSceneDataChangeType : int32_t;
}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

class NpcLand;

class MapResPointController : public IMapController, public PlayerGuide {
 public:
  MapResPointController();
  void Init();  // finds them in the island's scenery
  void Dispose() override;

  // It appears in one of the next frames.
  void ResPointDataChange(const MapResPointData& data, MapSceneDataChangeType type);
  void Add(const MapResPointData& data);
  void Del(int32_t id);

  const Game::Meta::MetaIslandResource* GetResPointMeta(int32_t index) const;  // or none
  void UnlockResPoint(NpcLand* npcLand);
  void OnLandTaken(int32_t index) override;
  // The render on that tile, or none; isCollect when gold was collected.
  MapSceneResPointRender* TryClickResPoint(int32_t index, bool& isCollect);
  // True when a story is told; the callback comes after it.
  bool TryPlayResResPointStory(int32_t landIndex, std::function<void(int32_t landIndex)> callBack);

  void SwitchShowState();
  void Gather(int64_t seconds);  // that the player was away
  void SaveAllResPointTime();    // into the save's record, without writing it

 private:
  RenderTable<int32_t, MapSceneResPointRender> _activeResPointDic;
  int32_t resPointLayer = 0;
};

}  // namespace HotFix_Project::VQD
