// The island on which the game without a server is played. It owns the controllers, which find one another
// through its fields:
//
//   TheIsland().actorCtrl->GetNpcLandByIndex(index);
//
// They are there from Init, when the map is made, to Dispose, when it ends. Who makes them all,
// offline/SMapManager.cpp, stands above them.
#pragma once

#include <memory>
#include <type_traits>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Math.h"
#include "engine/base/Round.h"
#include "map/flow/PlayerGuide.h"

namespace HotFix_Project {
class MapCityData;
}

namespace HotFix_Project::VQD {

class LandStories;
class MapDropController;
class MapGuideController;
class MapMainBuildingController;
class MapNewGuideController;
class MapResPointController;
class MapSceneFogBlockController;
class PlayerSoldier;
class SActorController;
class SArmyController;
class SMapController;
class STrainController;
class SynthesisController;

class SMapManager : public Singleton<SMapManager> {
 public:
  std::unique_ptr<SMapController> mapCtrl;
  std::unique_ptr<SActorController> actorCtrl;
  std::unique_ptr<SArmyController> armyCtrl;
  std::unique_ptr<STrainController> trainCtrl;
  std::unique_ptr<SynthesisController> synthesisCtrl;
  std::unique_ptr<MapDropController> dropCtrl;
  std::unique_ptr<MapMainBuildingController> mainBuildingCtrl;
  std::unique_ptr<MapGuideController> mapGuideCtrl;
  std::unique_ptr<MapNewGuideController> mapNewGuideCtrl;
  std::unique_ptr<LandStories> stories;
  std::unique_ptr<MapSceneFogBlockController> fogBlockCtrl;
  std::unique_ptr<MapResPointController> resPointCtrl;
  bool isInited = false;  // the island stands, and what happens on it is saved

  SMapManager();
  ~SMapManager() override;

  void Init();
  void InitCity(MapCityData* mapCityData);  // builds the island around the player's city
  void Dispose() override;                  // ends the island; the next map makes another one

  bool CheckCanClick(int32_t index, Engine::Vector2Int pos) const;
  bool IsInHand(const PlayerSoldier& soldier) const;  // the player holds him with his finger
  // The player orders an attack on the land.
  void ClickAttackTarget(int32_t index, Engine::Vector2Int curGridPos);

  // TellGuides(&PlayerGuide::OnLandTaken, index);
  template <class... Arguments>
  void TellGuides(void (PlayerGuide::*what)(Arguments...), std::type_identity_t<Arguments>... arguments) {
    Engine::Round round;
    for (PlayerGuide* guide : guides) round.Call([&] { (guide->*what)(arguments...); });
    round.End();
  }

 private:
  std::vector<PlayerGuide*> guides;
};

inline SMapManager& TheIsland() { return SMapManager::Instance(); }

}  // namespace HotFix_Project::VQD
