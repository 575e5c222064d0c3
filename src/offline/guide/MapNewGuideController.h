// Leads a new player through the first steps, as the table MetaDemo_Guide lists them: train soldiers, merge
// two, attack a land. While a step asks for something, the player can do nothing else: who takes his touches asks here.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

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

// What a step waits for. After the attack is ordered it is the end of the fight.
enum class GuideTask : int32_t { None, WaitClickLand, WaitClickAttackBtn, Ing, Train, Merge };

// What a player may try meanwhile. A land's soldier is dragged as the land is tapped.
enum class GuidedTouch : int32_t { Land, Fog, TrainBtn, BesideMenu };

class MapNewGuideController : public IMapController, public PlayerGuide, public Engine::Referable {
 public:
  // Before the island is there, and while it is laid out.
  void SetBattleGuideLand();
  void CheckBattleGuideLand(NpcLand* npcLand);
  void SetCanGuide() { canGuide = true; }  // the save has no soldiers yet

  void Init(MapCityData* mainCityData);
  void StartCameraMove();  // the clouds have parted
  void Dispose() override;

  bool IsGuiding() const { return curMeta != nullptr; }
  GuideTask Task() const { return task; }
  bool Allows(GuidedTouch touch, int32_t landIndex = 0) const;  // the log says why not
  void TellWhatIsAsked() const;                                 // to whoever tries something else
  void LeadBack() const;                                        // to where it is asked
  // While the player learns to merge, the only land onto which he may drag a soldier; else none.
  NpcLand* GetSynthesisGuideTargetLand() const;
  bool CheckShowAttackBtnGuide() const;

  // What the player did

  void TrainSoldierFinish();
  void SynthesisGuideEnd();
  void CheckGuideFingerStateByClickLand(int32_t landIndex);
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
  void Print(const std::string& msg) const;
  void SetInput(bool state);
  void StartMove();
  void CameraMoveFinish();
  void NextGuide();
  void StartStep();
  void EndStep();
  void GuideEnd();
  void TrainGuideStart();
  void SynthesisGuideing();
  void BattleGuideing();
  const char* WhyNot(GuidedTouch touch, int32_t landIndex) const;

  Engine::Ref<MapCityData> mainCityData;
  int32_t curGuideIndex = 1;
  const Game::Meta::MetaDemo_Guide* curMeta = nullptr;
  Engine::Ref<Engine::Object> guideFinger;
  bool canGuide = false;
  GuideTask task = GuideTask::None;
  Engine::Ref<NpcLand> taskLand;  // to be touched
  int32_t trainGuideCount = 0;    // soldiers that are still to be trained
  std::map<int32_t, Engine::Ref<NpcLand>> battleGuideLandListIndex;
  float flown = 0;     // of the opening's way, from 0 to 1
  double heardAt = 0;  // when she had said all
};

}  // namespace HotFix_Project::VQD
