// Leads a new player through the first steps, as the table MetaDemo_Guide lists them: train soldiers, merge
// two, attack a land. While a step runs, the player can do nothing else; the others ask here before they act.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"
#include "map/flow/PlayerGuide.h"

namespace Engine {
class Object;
}
namespace Game::Meta {
struct MetaDemo_Guide;
}

namespace HotFix_Project {
class MapCityData;
}

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;

enum class BattleGuideState : int32_t { None, WaitClickLand, WaitClickAttackBtn, Ing };

class MapNewGuideController : public IMapController, public PlayerGuide {
 public:
  BattleGuideState BattleGuideStateEnum = BattleGuideState::None;

  // Before the island is there, and while it is laid out.
  void SetBattleGuideLand();
  void CheckBattleGuideLand(NpcLand* npcLand);
  void SetCanGuide() { canGuide = true; }  // the save has no soldiers yet

  void Init(MapCityData* mainCityData);
  void StartCameraMove();  // the clouds have parted
  void Dispose() override;

  // What the player may do now

  bool IsGuiding() const override { return curMeta != nullptr; }
  bool CanOptLand(int32_t index) const;
  bool CanOptFog() const;
  // Answers whoever tries something else than what the step asks for: in words, then by what points there.
  void TellWhatIsAsked();
  Engine::Object* Pointer() const;                             // what points there now; or none
  bool AsksForRecruit() const;                                 // and he has heard her out
  int32_t TrainGuideCount() const { return trainGuideCount; }  // soldiers that are still to be trained
  bool CheckCanOptTrain() const { return trainGuideCount < 1; }
  bool IsSynthesisStorying() const { return isSynthesisStorying; }
  // While the player learns to merge, he drags the soldier of one land onto that of another one: none at
  // other times, or when the finger means something else.
  NpcLand* GetSynthesisGuideTargetLand() const;
  NpcLand* GetSynthesisGuideStartLand(int32_t index) const;
  NpcLand* GetSynthesisGuideEndLand(const PlayerSoldier& dragged, Engine::Vector3 place) const;

  // What the player did

  void TrainSoldierFinish();
  void SynthesisGuideEnd();
  void CheckGuideFingerStateByClickLand(int32_t landIndex);
  bool CheckShowAttackBtnGuide() const;
  void CheckAttackGuideLand(int32_t landIndex);
  void BattleGuideEnd();

  void OnGameBegins() override { SetCanGuide(); }
  void OnLandMade(int32_t index) override;
  void OnLandTapped(int32_t index) override { CheckGuideFingerStateByClickLand(index); }
  void OnAttackOrdered(int32_t index) override { CheckAttackGuideLand(index); }
  void OnLandTaken(int32_t) override { BattleGuideEnd(); }
  void OnSoldierTrained() override { TrainSoldierFinish(); }
  void OnSoldiersMerged() override { SynthesisGuideEnd(); }

 private:
  using Next = std::function<void()>;
  // Tells the story and goes on after it, or at once when there is none.
  void Say(const std::vector<std::string>& dialogue, int32_t model, Next then);
  void Ask(std::function<bool()> isUndone);  // for what the step is about
  void Print(const std::string& msg) const;
  void EndStep();
  void NextGuide();
  void GuideEnd();
  void StartMove();
  void CameraMoveFinish();
  void StartStep();
  bool ShowWhoMerges();  // or false: there are no two
  void SynthesisGuideing();
  bool ShowWhomToFight();  // or false: he is beaten already
  void SkipBattle();
  void BattleGuideing();
  std::string_view WhatIsAsked() const;  // a text; empty when it is nothing

  Engine::Ref<MapCityData> mainCityData;
  int32_t curGuideIndex = 1;
  const Game::Meta::MetaDemo_Guide* curMeta = nullptr;
  Engine::Ref<Engine::Object> guideFinger;
  bool canGuide = false;
  int32_t trainGuideCount = 0;
  bool isSynthesisStorying = false;
  std::map<int32_t, Engine::Ref<NpcLand>> battleGuideLandListIndex;
  bool isGuideAttackLand = false;
  Engine::Ref<NpcLand> battleGuideLand;
  bool hasAsked = false;       // for what the step is about
  std::string_view lastAsked;  // of somebody who did something else
  int32_t mistakes = 0;        // since then
  float flown = 0;             // of the opening's way, from 0 to 1
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
