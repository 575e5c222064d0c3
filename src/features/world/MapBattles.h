// Fights on a server's map, and what is gained there. The server tells of a fight once it is decided: here the two
// sides meet for as long as it takes to see that, and only then its effects and spoils come.
#pragma once

#include <memory>
#include <vector>

#include "map/data/IMapController.h"
#include "map/draw/MapArmyBattleEffect.h"

namespace Game::Protocols {
struct GcBattleStroke;
struct GcMapDrop;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapBattles : public IMapController {
 public:
  static constexpr float length = 2.2f;  // seconds

  MapBattles();
  ~MapBattles() override;
  void Begin(const Game::Protocols::GcBattleStroke& stroke);
  void TakeSpoils(const Game::Protocols::GcMapDrop& spoils);  // they wait for the end of the fight
  bool IsFoughtFor(Engine::Vector2Int tile) const;            // at this moment, before the player's eyes
  void UpdateController() override;
  void Dispose() override;

 private:
  struct Fight;
  void StrikeBlows(Fight& fight);
  void End(Fight& fight);
  static void Fly(const Game::Protocols::GcMapDrop& spoils);

  std::vector<std::unique_ptr<Fight>> fights;
  MapArmyBattleEffect hit{"Res/Prefabs/Effects/Map/map_attack01.prefab", 0.8f},
      hitBack{"Res/Prefabs/Effects/Map/map_attack02.prefab", 0.8f},
      fall{"Res/Prefabs/Effects/Map/dead_03.prefab", 1.5f},
      dust{"Res/Prefabs/Effects/Map/map_fangzhi_dust.prefab", 1},
      chest{"Res/Prefabs/Effects/Map/map_baoxiang_kaiqi.prefab", 1.2f};
};

}  // namespace HotFix_Project
