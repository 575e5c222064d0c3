// Two hints for a player who doesn't go through the new-player guide, or has left the game in the middle of it: a
// finger shows which land to attack when the soldiers stop choosing by themselves, and a hand shows how to merge once
// there are two soldiers for it. That guide borrows the hand, and the lands on which it shows it.
#pragma once

#include <vector>

#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/data/IMapController.h"
#include "map/flow/PlayerGuide.h"

namespace HotFix_Project {
class MapCityData;
}

namespace HotFix_Project::VQD {

class NpcLand;

class MapGuideController : public IMapController, public PlayerGuide {
 public:
  void Init(MapCityData* mainCityData);
  void Dispose() override;

  // The two lands on which merging is shown, in this order.
  void SetSynthesisGuideLand(NpcLand* npcLand);
  const std::vector<Engine::Ref<NpcLand>>& SynthesisGuideLand() const { return synthesisGuideLand; }
  void CheckCanSynthesisGuide();  // starts the hint once it makes sense
  void SetSynthesisGuideState(bool state);

  void StartLandAttackGuide(NpcLand* npcLand);
  void CheckGuideFingerStateByClickLand(int32_t landIndex);
  bool CheckShowAttackBtnGuide() const { return isShowAttackBtnGuide; }
  void SetShowAttackBtnGuideState(bool state) { isShowAttackBtnGuide = state; }
  void SetGuideFingerState(bool state);
  void SetIsGuideAttackLandState(bool state);
  void TryStopGuide();  // all hints

  void OnLandMade(int32_t index) override;
  void OnPlayersTurn(int32_t index) override;
  void OnLandTapped(int32_t index) override { CheckGuideFingerStateByClickLand(index); }
  void OnMenuClosed() override { SetShowAttackBtnGuideState(false); }
  void OnAttackOrdered(int32_t) override { TryStopGuide(); }
  void OnSoldierDropped() override;
  void OnStoryTold(int32_t hint) override;

 private:
  void StartSynthesisGuide();

  bool isOn = false;
  Engine::Ref<MapCityData> mainCityData;
  Engine::Ref<Engine::Object> guideFinger, guideSynthesis;
  std::vector<Engine::Ref<NpcLand>> synthesisGuideLand;
  bool isSynthesisStorying = false;
  bool isShowAttackBtnGuide = false;
  Engine::Ref<NpcLand> curGuideAttackNpcLand;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
