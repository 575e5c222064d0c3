// A soldier of the player. It stands on a land of its own, marches against others and comes back; a bar over
// it shows its power, which is its health, too. By the settings a beaten soldier dies, or stays on its land
// until the player pays for its treatment.
#pragma once

#include <functional>
#include <memory>

#include "engine/scene/Object.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/Soldier.h"
#include "offline/island/MapOccupiedLandMode.h"

namespace HotFix_Project {
class MapSoldierBarWindow;
}

namespace HotFix_Project::VQD {

struct SoldierCacheData;

class PlayerSoldier : public Soldier {
 public:
  using TreatmentCallback = std::function<void(PlayerSoldier* soldier)>;

  Engine::Ref<NpcLand> targetLand;                                // to which it marches or which it attacks
  MapOccupiedLandMode MarchLandMode = MapOccupiedLandMode::Auto;  // when its last march began

  void Init(const SoldierParam& paramData) override;
  void Init(const std::shared_ptr<SoldierInfo>& info, Engine::Object* root) override;
  void OnDead() override;
  void TakeDamage(int64_t damage) override;
  void Dispose() override;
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
  void AutoChangePlaceholderLandAndPos();        // its land is needed: it goes to a free one
  void SetToLand(NpcLand* targetNpcLand);

  // Marching

  void StartMarch(NpcLand* target, float armyViewMarchTime);
  void MoveToNpcLandPlaceholder(NpcLand* targetNpcLand, float speed);
  void MoveToLandFinish();             // it is home
  void RefreshMarchState(bool state);  // shows its ghost at home, where marches are shown so
  void RefreshMarchStateModelPos();
  void LeaveTarget();  // it attacks no more
  void MoveModel(Engine::Vector3 place) {
    if (rootTr) rootTr->SetPosition(place);
    ShowAt(place);
  }
  void AutoAttackSoon();  // while soldiers choose by themselves, and there is room for another march

  // Health

  bool IsFit() const;           // to fight: he has not fallen, nor is he hurt where that keeps him at home
  bool NeedsTreatment() const;  // before he fights again
  SoldierCacheData Record() const;     // to be saved
  void SetPowerByRestore(int64_t hp);  // as it was saved
  int64_t TreatmentPrice() const;
  void Treatment(TreatmentCallback callBack);
  bool IsTreatmenting() const { return treatmenting; }

  // Looks

  void ShowBar();
  void PlaySpanwAnim() { TriggerEffect("soldier_bron"); }
  void PlaySelectAnim() { TriggerEffect("xuanzhong"); }
  void PlayPreviewArmyAnim() { TriggerEffect("xuanzhong_tanhao"); }
  void PreviewArmyState(bool isShow);  // it would march if the player attacked now

 private:
  void RefreshBar();
  void TriggerEffect(const char* trigger);
  void StayHurtAtHome();
  void TryRecycleTargetPos();
  void MarchLineDraw(Engine::Vector3 start, Engine::Vector3 target);
  void CancelDrawLine();
  void SpawnhMarchStateModel();
  void DestoryMarchStateModel();
  void TryInitDamageState();
  void SetDamageState(bool state);
  void ResetDir();
  void TellHowLong() const;  // until he is well
  void TreatmentLogic(int64_t treatmentCost, TreatmentCallback callBack);
  void EndTreatment(const TreatmentCallback& callBack);

  Engine::Ref<NpcLand> placeholderLand;
  Engine::Ref<Engine::Object> marchStateObj, _mapDamageStateTr, _previewArmyTipsEffect;
  std::shared_ptr<MapSoldierBarWindow> _uiSoldierBar;
  bool treatmenting = false;
  double curedAt = 0;                 // when it will be
  bool needRecycleTargetPos = false;  // it holds a place around targetLand
  std::vector<int32_t> lineHandles;   // one for each straight piece of its way
};

}  // namespace HotFix_Project::VQD
