// Lets the player pick up a soldier and drop it elsewhere. On its like the two become one soldier of the next
// level; on a free land it moves there; with any other soldier it changes places. From anywhere else it goes
// home. The map's input asks these three with every drag, and moves the map when they say no.
#pragma once

#include <unordered_set>
#include <vector>

#include "map/draw/MapArmyBattleEffect.h"

namespace Engine {
class Animator;
}

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;

class SynthesisController : public IMapController {
 public:
  SynthesisController();
  void Init();
  void Dispose() override;

  bool TryStartDragSoldier(int32_t index);
  bool TryDragSoldier(int32_t index, Engine::Vector3 pos);
  bool TryEndDragSoldier(int32_t index, Engine::Vector3 pos);
  void LetGo();  // whoever is in the hand goes back to his land

  // So that one can be shown how to merge them. False when the lands are not the player's yet.
  static bool PutPairOnLands(PlayerSoldier* first, PlayerSoldier* second, NpcLand& firstLand,
                             NpcLand& secondLand);

  PlayerSoldier* DraggedSoldier() const;  // or none
  // The player knows this soldier; others are celebrated when a merge makes the first one.
  void AddSoldierMetaId(int32_t metaId) { soldierSynthesisList.insert(metaId); }

 private:
  void CheckCanSynthesis(PlayerSoldier& soldier, Engine::Vector3 pos);
  void SetMapSynthesisState(bool isCanSynthesis, Engine::Vector3 pos, bool isPlayAnim);
  void SetSynthesisStateAnim(bool state);
  bool Synthesis(PlayerSoldier& dragged);
  void Exchange(PlayerSoldier& soldier);
  void PutBack(PlayerSoldier& soldier);

  Engine::Ref<Engine::Object> _mapSynthesisStateTr;  // under the finger
  Engine::Ref<Engine::Object> _conditionsMeetEffect, _conditionsNoMeetEffect;
  std::vector<Engine::Ref<Engine::Animator>> _conditionsMeetEffectAnim;
  MapArmyBattleEffect _mapSoldierComposeEffect, _mapFangZhiDustEffect;
  // What dropping it now would do.
  bool _synthesisState = false, _exchangeState = false;
  bool preSynthesisState = true;
  Engine::Ref<PlayerSoldier> curDragPlayerSoldier, curDragEnterPlayerSoldier;
  Engine::Ref<NpcLand> curDragEnterLand;
  bool enableDrag = false;
  std::unordered_set<int32_t> soldierSynthesisList;
};

}  // namespace HotFix_Project::VQD
