// Brings the island's actors and lets them go: it places the saved soldiers, finds a free land for each new one,
// and does what follows a death. Who there is, which of them march and what is seen of them say its bases.
#pragma once

#include <memory>
#include <vector>

#include "map/data/IMapController.h"
#include "offline/actors/ActorEffects.h"
#include "offline/actors/ActorRegistry.h"
#include "offline/actors/ArmyFormation.h"
#include "offline/island/LandGuards.h"

namespace HotFix_Project::VQD {

class SActorController : public IMapController,
                         public ActorRegistry,
                         public ArmyFormation,
                         public ActorEffects {
 public:
  SActorController();
  ~SActorController() override;
  void Init();  // places the player's soldiers, once the lands are there
  void Dispose() override;

  // Newcomers

  std::shared_ptr<SoldierInfo> GetSoldierInfo(const Game::Meta::MetaDemo_Soldier& metaSoldier) const;
  PlayerSoldier* AddSoldier(std::shared_ptr<SoldierInfo> soldierInfo);  // goes to a free land
  PlayerSoldier* AddSoldierByMeta(const Game::Meta::MetaDemo_Soldier& metaSoldier);
  NpcLand* AddNpcLand(int32_t landListIndex, int32_t index, Engine::Vector2Int pos,
                      const Game::Meta::MetaDemo_Npc& meta);
  void AddNpcSoldier(NpcLand& npcLand, PlayerSoldier& target);  // somebody to defend the land

  // Who goes

  // Without a death: it has merged. Its model is given back, the soldier itself stays.
  void RemovePlayerSoldier(Soldier* soldier);
  // It has died, or waits for its treatment from now on.
  void PlayerSoldierDeadLogic(PlayerSoldier* soldier);
  bool TryTreatmentSoldier(int32_t landIndex);  // true when one is treated there from now on
  void CalcTotalPower();                        // it may have changed: the main screen shows it again

  // The player's lands on which nobody stands, from the city outwards

  void TryAddWaitPlaceholderLand(NpcLand* npcLand);
  void TryRemoveWaitPlaceholderLand(NpcLand* npcLand);
  NpcLand* GetWaitPlaceholderNpcLand(PlayerSoldier* soldier);  // becomes the soldier's own; or none
  int32_t GetWaitPlaceholderNpcLandCount() const;
  bool CheckHaveWaitPlaceholderNpcLandCount() const { return GetWaitPlaceholderNpcLandCount() > 0; }
  // Changes places with whoever stands there, or takes the free land.
  void PutOnLand(PlayerSoldier& soldier, NpcLand& land);

  // The soldier who stands on the land, or its defender as he is seen there; or none.
  Engine::Object* FindFigureOn(const NpcLand& land) const;

 private:
  PlayerSoldier* NewPlayerSoldier(const std::shared_ptr<SoldierInfo>& soldierInfo);
  void AddSavedSoldiers();
  void AddFirstSoldiers();
  void PlaceHomelessSoldiers();
  void RecycleSoldierModel(Soldier& soldier);
  void OnActorDead(Actor* actor);

  std::vector<Engine::Ref<NpcLand>> _waitPlaceholderNpcLandActorList;
  LandGuards _guards;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
