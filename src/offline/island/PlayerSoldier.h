// A soldier of the player. It stands on a land of its own, marches against others and comes back; a bar over
// it shows its power, which is its health, too. By the settings a beaten soldier dies, or stays on its land
// until the player pays for its treatment.
//
// Soldiers come from the map's pool and go back to it when they die or merge: hold them as Ref.
#pragma once

#include <functional>
#include <memory>

#include "engine/scene/Timer.h"
#include "offline/actors/Soldier.h"
#include "offline/island/MapOccupiedLandMode.h"

namespace Game::Meta {
struct MetaDemo_Soldier;
}

namespace HotFix_Project {
class MapSoldierBarWindow;
}

namespace HotFix_Project::VQD {

class NpcLand;

class PlayerSoldier : public Soldier {
 public:
  using TreatmentCallback = std::function<void(PlayerSoldier* soldier)>;

  Engine::Ref<NpcLand> targetLand;                                // to which it marches or which it attacks
  MapOccupiedLandMode MarchLandMode = MapOccupiedLandMode::Auto;  // when its last march began

  void Init(const SoldierParam& paramData) override;
  void Init(const std::shared_ptr<SoldierInfo>& soldierInfo, Engine::Object* root) override;
  void OnDead() override;
  void TakeDamage(int64_t damage) override;
  void Dispose() override;
  bool Lossless() const override { return CurPower() == Power(); }
  void RefreshModelLogic(Engine::Object* root) override;
  void OnAnimEvent(std::string_view animName) override;
  void SetBarState(bool state) override;
  void RefreshBarPos() override;
  void ToStandState() override;

  void UpdateModel(const std::string& newModel);
  void UpdateSoldierMeta(const Game::Meta::MetaDemo_Soldier& newMeta);  // it becomes another soldier, unhurt

  // The land on which it stands when it has nothing to do

  NpcLand* GetPlaceholderLand() const { return placeholderLand; }
  void UpdatePlaceholderLand(NpcLand* npcLand);  // or none
  void AutoChangePlaceholderLandAndPos();        // it has to leave its land for a free one
  void SetToLand(NpcLand* targetNpcLand);

  // Marching

  void StartMarch(NpcLand* targetLand, float armyViewMarchTime);
  void MoveToNpcLandPlaceholder(NpcLand* targetNpcLand, float speed);
  void MoveToLandFinish();  // it is home
  void MarchFinish(NpcLand* npcLand);
  void RefreshMarchState(bool state);  // shows its ghost at home, where marches are shown so
  void RefreshMarchStateModelPos();
  void MarchLineDraw(Engine::Vector3 start, Engine::Vector3 target);
  void CancelDrawLine();
  void TryRecycleTargetPos();

  // Health

  void SetPower(int64_t hp) { _curPower(hp); }
  void SetPowerByRestore(int64_t hp);  // as it was saved
  void Treatment(TreatmentCallback callBack);
  bool IsTreatmenting() const { return treatmenting; }

  // Looks

  void ShowBar();
  void PlaySpanwAnim();
  void PlaySelectAnim();
  void PlayPreviewArmyAnim();
  void PreviewArmyState(bool isShow);  // it would march if the player attacked now

 private:
  static bool IsTreatmentInForce();
  void RefreshBar();
  void LeaveTarget();
  void DeadLogic();
  void SpawnhMarchStateModel();
  void DestoryMarchStateModel();
  void TryInitDamageState();
  void SetDamageState(bool state);
  void ResetDir();
  void TreatmentLogic(int32_t treatmentCost, TreatmentCallback callBack);
  void EndTreatment(const TreatmentCallback& callBack);

  Engine::Ref<NpcLand> placeholderLand;
  Engine::Ref<Engine::Object> marchStateObj, _mapDamageStateTr, _previewArmyTipsEffect;
  std::shared_ptr<MapSoldierBarWindow> _uiSoldierBar;
  bool treatmenting = false;
  bool needRecycleTargetPos = false;  // it holds a place around targetLand
  int32_t lineHandle = 0;
};

}  // namespace HotFix_Project::VQD
