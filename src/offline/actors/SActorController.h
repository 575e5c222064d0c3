// Makes and knows every actor of the island: its lands, the player's soldiers and those that defend lands. It
// places the saved soldiers, finds a free land for each new one, and does what follows a death.
//
// It also forms armies. A preview shows which soldiers would attack a land and how that would go; the order
// to attack sends exactly these.
#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "map/data/IMapController.h"
#include "map/draw/MapArmyBattleEffect.h"
#include "offline/actors/NpcLand.h"
#include "offline/island/LandGuards.h"

namespace HotFix_Project::VQD {

enum class BattleDifficulty : int32_t { None = -1, Easy, Normal, Hard };

class SActorController : public IMapController {
 public:
  template <class Key, class T>
  using Table = Engine::OrderedMap<Key, Engine::Ref<T>>;

  SActorController();
  ~SActorController() override;
  void Init();  // places the player's soldiers, once the lands are there
  void Dispose() override;

  // Who there is. A look-up that finds nothing gives none.

  const Table<int32_t, PlayerSoldier>& AllPlayerSoldier() const { return _allPlayerSoldierDic; }  // by uid
  const Table<int32_t, NpcLand>& AllNpcLand() const { return _npcLandActorDic; }  // by the tile's index
  NpcLand* GetNpcLandByIndex(int32_t index) const { return _npcLandActorDic.Get(index); }
  NpcLand* GetUnoccupiedNpcLandByPos(Engine::Vector2Int pos) const;
  std::vector<NpcLand*> GetNpcLandDataList() const;  // two of the player's, beyond the city's own ground
  bool HaveSoldierByLevel(int32_t level) const;      // or a better one
  // Two soldiers that can merge, or an empty list; of any level when it is 0.
  std::vector<PlayerSoldier*> CheckIsContainsSameSoldier(int32_t level) const;
  bool CheckMarchingSoldierCountOutMax(int32_t curTrainQueueCount) const;

  // Newcomers

  std::shared_ptr<SoldierInfo> GetSoldierInfo(const Game::Meta::MetaDemo_Soldier& metaSoldier) const;
  PlayerSoldier* AddSoldier(std::shared_ptr<SoldierInfo> soldierInfo);  // goes to a free land
  PlayerSoldier* AddSoldierByMeta(const Game::Meta::MetaDemo_Soldier& metaSoldier);
  NpcLand* AddNpcLand(int32_t landListIndex, int32_t index, Engine::Vector2Int pos,
                      const Game::Meta::MetaDemo_Npc& meta);
  void AddNpcSoldier(NpcLand& npcLand, PlayerSoldier& target);  // somebody to defend the land

  // A soldier goes without a death: it has merged. Its model is given back, the soldier itself stays.
  void RemovePlayerSoldier(Soldier* soldier);
  // It has died, or waits for its treatment from now on.
  void PlayerSoldierDeadLogic(PlayerSoldier* soldier);

  // The player's lands on which nobody stands, from the city outwards

  void TryAddWaitPlaceholderLand(NpcLand* npcLand);
  void TryRemoveWaitPlaceholderLand(NpcLand* npcLand);
  NpcLand* GetWaitPlaceholderNpcLand(PlayerSoldier* soldier);  // becomes the soldier's own; or none
  int32_t GetWaitPlaceholderNpcLandCount() const;
  // Changes places with whoever stands there, or takes the free land.
  void PutOnLand(PlayerSoldier& soldier, NpcLand& land);
  bool CheckHaveWaitPlaceholderNpcLandCount() const { return GetWaitPlaceholderNpcLandCount() > 0; }

  int64_t TotalPower() const;  // of the player's soldiers that can fight
  void CalcTotalPower();       // it may have changed: the main screen shows it again

  // Armies

  BattleDifficulty battleDifficulty = BattleDifficulty::None;  // of the last preview

  void PreviewArmy(int32_t x, int32_t z);  // against the land on that tile
  void CancelPreviewArmyState();           // hides its marks; the preview itself stays
  const std::vector<Engine::Ref<PlayerSoldier>>& PreviewArmySoldiers() const { return previewArmySoldiers; }
  // Who lives nearest to the land, and of these the strongest; no more than it takes.
  std::vector<PlayerSoldier*> GetFormationByPower(const NpcLand& npcLand, int64_t targetPower) const;
  static BattleDifficulty Foresee(const NpcLand& land, int64_t attackers);
  int64_t StrongestPower() const;  // of the best army that there could be, at home or not
  // The soldiers of the last preview become an army, which counts as one until all are back.
  std::vector<PlayerSoldier*> FormationByNpcLand();
  int32_t ArmyMarchCount() const { return static_cast<int32_t>(initiativeSoldierDic.Count()); }
  void RemoveInitiativeSoldierByFinishLogic(PlayerSoldier* soldier);
  void CheckIsAutoAttackLand();  // sends idle soldiers, while they choose by themselves

  // Health

  static bool NeedsTreatment(const PlayerSoldier& soldier);
  bool TryTreatmentSoldier(int32_t landIndex);  // true when one is treated there from now on

  // Looks and sounds

  // The soldier who stands on the land, or its defender as he is seen there; or none.
  Engine::Object* FindFigureOn(const NpcLand& land) const;

  void PlaySoldierAttackEffect(PlayerSoldier* soldier);
  void PlayNpcAttackEffect(NpcSoldier* npcSoldier);
  void ShowCureEffect(PlayerSoldier* playerSoldier);

 private:
  PlayerSoldier* NewPlayerSoldier(const std::shared_ptr<SoldierInfo>& soldierInfo);
  void AddSavedSoldiers();
  void AddFirstSoldiers();
  void PlaceHomelessSoldiers();
  void RecycleSoldierModel(Soldier& soldier);
  void OnActorDead(Actor* actor);
  static void PlayAttackSound(const Soldier& soldier);

  Table<int32_t, Actor> _allActorDic;
  Table<int32_t, PlayerSoldier> _allPlayerSoldierDic;
  Table<int32_t, NpcLand> _npcLandActorDic;
  Table<int32_t, NpcSoldier> _allNpcSoldierDic;
  std::vector<Engine::Ref<NpcLand>> _waitPlaceholderNpcLandActorList;

  Engine::OrderedMap<int32_t, std::vector<Engine::Ref<PlayerSoldier>>> initiativeSoldierDic;  // by army
  std::vector<Engine::Ref<PlayerSoldier>> previewArmySoldiers;

  MapArmyBattleEffect _soldierSpawnEffect, _npcSpawnEffect, _soldierDeadEffect, _npcDeadEffect;
  MapArmyBattleEffect _soldierAckEffect, _npcAckEffect, _cureEffect;
  LandGuards _guards;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
