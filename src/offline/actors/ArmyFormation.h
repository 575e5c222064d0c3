// Which soldiers march against a land. When its menu opens, the player sees who would go and how that would end; the
// order to attack sends exactly these. They are an army until all are back.
#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"

namespace HotFix_Project::VQD {

class ActorRegistry;
class NpcLand;
class PlayerSoldier;

enum class BattleDifficulty : int32_t { None = -1, Easy, Normal, Hard };

class ArmyFormation {
 public:
  BattleDifficulty battleDifficulty = BattleDifficulty::None;  // of the last preview

  void PreviewArmy(int32_t x, int32_t z);  // against the land on that tile
  void CancelPreviewArmyState();           // hides its marks; the preview itself stays
  // One that found nobody is made anew when somebody is free at last: true then.
  bool PreviewLatecomers();
  const std::vector<Engine::Ref<PlayerSoldier>>& PreviewArmySoldiers() const { return previewArmySoldiers; }

  // Who lives nearest to the land, and of these the strongest; no more than it takes.
  std::vector<PlayerSoldier*> GetFormationByPower(const NpcLand& npcLand, int64_t targetPower) const;
  BattleDifficulty Foresee(const NpcLand& land) const;  // of a preview now

  // The soldiers of the land's preview become an army; without one those whom it would show now.
  std::vector<PlayerSoldier*> FormationByNpcLand(const NpcLand& land);
  int32_t ArmyMarchCount() const { return static_cast<int32_t>(initiativeSoldierDic.Count()); }
  void RemoveInitiativeSoldierByFinishLogic(PlayerSoldier* soldier);  // he is back, or will never be

  // While soldiers choose by themselves
  void CheckIsAutoAttackLand();  // sends the idle ones
  bool CheckMarchingSoldierCountOutMax(int32_t curTrainQueueCount) const;

 protected:
  explicit ArmyFormation(const ActorRegistry& actors) : actors(actors) {}
  ~ArmyFormation() = default;

 private:
  void Choose(const NpcLand& land);

  const ActorRegistry& actors;
  Engine::OrderedMap<int32_t, std::vector<Engine::Ref<PlayerSoldier>>> initiativeSoldierDic;  // by army
  std::vector<Engine::Ref<PlayerSoldier>> previewArmySoldiers;
  Engine::Ref<NpcLand> previewLand;  // against which they would march
  bool isPreviewShown = false;
};

}  // namespace HotFix_Project::VQD
