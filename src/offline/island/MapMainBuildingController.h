// The city hall. Its level says how good soldiers can be and how many may march at once. The next level takes
// lands and gold; once the player has both, the city's bar offers it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Timer.h"
#include "map/draw/MapArmyBattleEffect.h"

namespace Engine {
class Animation;
}
namespace Game::Meta {
struct MetaDemo_Building;
}

namespace HotFix_Project {
class MapCityBaseInfoWindow;
class MapCityData;
}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

class MapMainBuildingController : public IMapController {
 public:
  int32_t curLevel = 1;
  int32_t curCityHallPanelAfterLevel = 0;  // the level at which the level-up screen was last closed

  MapMainBuildingController();
  void Init(MapCityData* mainCityData);
  void Dispose() override;

  void RefreshLevelParam(const Game::Meta::MetaDemo_Building* row);
  void TryLevelUp();
  void RenderUIInfo();  // the bar over the city
  void TryPlayClickAnim();

  int32_t GetLevelUpCount() const;  // lands that are missing for the next level
  bool IsMaxLevel() const { return curLevel >= maxCityLevel; }
  std::string CurBuildingName() const;
  static std::string LookOf(int32_t level);  // a sprite of the interface
  void CloseLevelUpPanel() { curCityHallPanelAfterLevel = curLevel; }
  void AutoSetLand();

 private:
  void FindModels();
  void CheckLevelUp();  // every second
  void LevelUp();
  void ShowModel(int32_t level);
  void GrowModel();

  int32_t maxCityLevel = 5;
  const Game::Meta::MetaDemo_Building* nextLevelBuilding = nullptr;  // none at the top
  Engine::Ref<MapCityData> mainCityData;
  std::vector<Engine::Ref<Engine::Object>> mainBuldingObjDic;  // from level 1 on
  std::vector<Engine::Ref<Engine::Animation>> mainBuildingAnim;
  Engine::Ref<Engine::Object> curCityModel;
  MapArmyBattleEffect _mapBuilidngLevelUpEffect;
  std::shared_ptr<MapCityBaseInfoWindow> _uiMapCityBaseInfo;
  Engine::TimerHandle checkLevelUpHandle;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
