// One land of the island, the player's or not. Until it is, it has power and soldiers to defend it, which
// wake when somebody comes to attack; afterwards one of the player's soldiers can stand on it. Each attacker
// gets a place of its own around the land.
#pragma once

#include <memory>
#include <vector>

#include "offline/actors/Soldier.h"

namespace Game::Meta {
struct MetaDemo_Npc;
}

namespace HotFix_Project {
class MapLandBarWindow;
class MapLandNodeData;
}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

class NpcSoldier;
class PlayerSoldier;
struct LandCacheData;

struct NpcLandParam {
  int32_t uid = 0;
  int32_t index = 0;
  int32_t landListIndex = 0;
  Engine::Vector2Int landPos{0};
  const Game::Meta::MetaDemo_Npc* landNpcMeta = nullptr;
};

class NpcLand : public Actor {
 public:
  Engine::Vector2Int landPos{0};
  int32_t index = 0;          // of its tile
  int32_t landListIndex = 0;  // its place among the island's lands, from the city outwards
  const Game::Meta::MetaDemo_Npc* landNpcMeta = nullptr;
  std::vector<Engine::Ref<PlayerSoldier>> attackSoldierList;  // in the order in which they were sent
  std::vector<Engine::Ref<NpcSoldier>> garrisonSoldierList;   // that are awake
  Engine::Ref<PlayerSoldier> ownerSoldier;                    // stands on it
  Engine::Ref<PlayerSoldier> attackTargetSoldier;             // whom the garrison fights

  void Init(const NpcLandParam& param);
  void OnDead() override;
  void TakeDamage(int64_t damage) override;
  void Dispose() override;

  LandCacheData Record() const;  // to be saved
  MapLandNodeData* LandData();   // the map's record, there when the land is the player's
  void OccupiedState();          // it is the player's from now on
  bool CheckIsCanPlaceholder();
  void UpdateOwnerSoldier(PlayerSoldier* soldier);
  Engine::Vector3 Center() const;

  Engine::Vector3 GetTargetPos(Engine::Vector3 startPos);  // the nearest free place; give it back
  void RecycleTargetPos(Engine::Vector3 pos) { roundPosList.push_back(pos); }

  const std::vector<Engine::Ref<PlayerSoldier>>& GetAttackerList() const { return attackSoldierList; }
  void AddAttackSoldier(PlayerSoldier* playerSoldier);
  void RemoveAttackSoldier(PlayerSoldier* playerSoldier);
  void RemoveAllAttacker();

  void AttackState(PlayerSoldier* triggerSoldier);  // somebody is here to attack
  void AddGarrisonSoldier(NpcSoldier* npcSoldier);
  void SetBarState(bool state);

 private:
  MapLandBarWindow* LandBar();  // made on first use; none without its template
  void RefreshBar();
  void RecycleBar();
  void TrySpawnNpcSoldier(PlayerSoldier* triggerSoldier);
  PlayerSoldier* ChooseAttackTarget() const;
  void ChangeToStand();
  void GarrisonSoldierDead();

  Engine::Ref<MapLandNodeData> _landData;
  std::shared_ptr<MapLandBarWindow> _landBar;
  std::vector<Engine::Vector3> roundPosList;
  bool _isAttackState = false;  // the garrison is awake
};

// Defends a land. It takes no damage itself, and goes when its land falls.
class NpcSoldier : public Soldier {
 public:
  using Soldier::Init;
  void Init(const std::shared_ptr<SoldierInfo>& soldierInfo, Engine::Object* root) override;
  void OnDead() override;
  void Dispose() override;
  bool Lossless() const override;
  void OnAnimEvent(std::string_view animName) override;
  void SetBarState(bool state) override;

  void ToStand() { ToStandState(); }
  void SetSoldierAttackTarget(PlayerSoldier* target);
  void UpdateOwnerLand(NpcLand* land) { ownerLand = land; }

 private:
  Engine::Ref<NpcLand> ownerLand;
};

struct LandUtils {
  // Twelve places along the sides of the land whose corner is given.
  static std::vector<Engine::Vector3> GetLandRoundPos(Engine::Vector3 startPos);
};

}  // namespace HotFix_Project::VQD
