// Who there is on the island: its lands, the player's soldiers, and those that defend lands. They come and go
// with SActorController. A look-up that finds nothing gives none.
#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "offline/actors/NpcLand.h"

namespace HotFix_Project::VQD {

class ActorRegistry {
 public:
  template <class Key, class T>
  using Table = Engine::OrderedMap<Key, Engine::Ref<T>>;

  const Table<int32_t, PlayerSoldier>& AllPlayerSoldier() const { return _allPlayerSoldierDic; }  // by uid
  const Table<int32_t, NpcLand>& AllNpcLand() const { return _npcLandActorDic; }  // by the tile's index
  NpcLand* GetNpcLandByIndex(int32_t index) const { return _npcLandActorDic.Get(index); }
  NpcLand* GetUnoccupiedNpcLandByPos(Engine::Vector2Int pos) const;
  std::vector<NpcLand*> GetNpcLandDataList() const;  // two of the player's, beyond the city's own ground
  bool HaveSoldierByLevel(int32_t level) const;      // or a better one
  // Two soldiers that can merge, or an empty list; of any level when it is 0.
  std::vector<PlayerSoldier*> CheckIsContainsSameSoldier(int32_t level) const;
  int64_t TotalPower() const;  // of the player's soldiers that can fight

 protected:
  ~ActorRegistry() = default;

  Table<int32_t, PlayerSoldier> _allPlayerSoldierDic;
  Table<int32_t, NpcLand> _npcLandActorDic;
  Table<int32_t, NpcSoldier> _allNpcSoldierDic;
};

}  // namespace HotFix_Project::VQD
