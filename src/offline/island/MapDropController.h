// Gold that the island gives: chests on conquered lands, and coins that fly to the counter of the main
// screen. The save has all of it at once; the counter follows coin by coin.
#pragma once

#include "engine/base/Idle.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Routine.h"
#include "map/draw/MapArmyBattleEffect.h"

namespace HotFix_Project {
enum class MapResType : int32_t;
}

namespace HotFix_Project::VQD {

class MapDropController : public IMapController {
 public:
  struct DropData {
    Engine::Ref<Engine::Object> chest;  // tagged "DropChest", named by the land's index
    int32_t landIndex = 0;              // is the chest's id, too
    Engine::Vector3 worldPos{0};
    int64_t reward = 0;
  };

  MapDropController();
  void InitController() override;
  void Dispose() override;

  void AddChestDrop(int32_t landIndex, Engine::Vector3 orginPos, int64_t reward);
  void DropGold(Engine::Vector3 place, int64_t reward);  // of a land that falls
  void CollectGoldByRes(Engine::Vector3 worldPos, MapResType mapResType, int64_t gold);
  void TryOpenChestById(int32_t chestId);  // nothing happens when there is none
  void PlayMoneyFlyHitEffect();

  bool HasChest(int32_t chestId) const { return _chestData.Contains(chestId); }
  // That the save has and the counter doesn't show yet.
  int64_t GoldInFlight() const { return goldInFlight; }

 private:
  void SpawnChest(DropData& data);
  void SpawnGold(int64_t reward, Engine::Vector3 worldPos, bool isCirt);
  static Engine::Routine DelaySpawnGold(MapDropController* self, int64_t reward, Engine::Vector3 worldPos,
                                        int32_t count);
  void SpawnCoin(int64_t share, Engine::Vector3 worldPos);

  Engine::OrderedMap<int32_t, DropData> _chestData;  // by the land's index
  Engine::Ref<Engine::Object> _chestContainer;
  MapArmyBattleEffect _chestSpawnEffect, _chestOpenEffect;
  Engine::Idle<Engine::Ref<Engine::Object>> moneyFlyHitEffectPool;
  int32_t flashesInUse = 0;
  int64_t goldInFlight = 0;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
