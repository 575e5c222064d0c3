// The armies on a map that a server feeds: their leaders with some of their soldiers, who march along their ways,
// fight, or stand on a land. A banner tells whose they are. Over the player's own is a bar with what is left of
// their power, and a mark when they have met with something.
#pragma once

#include <memory>
#include <optional>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "engine/scene/Object.h"
#include "features/world/Company.h"
#include "map/data/ArmyDetailVO.h"
#include "map/data/IMapController.h"

namespace Engine {
class Object;
}
namespace Game::Protocols {
struct GcLeaveEyeshot;
struct MArmyData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapArmyInfoWindow;
class UIFollowTarget;

class ArmyInfoRender {
 public:
  explicit ArmyInfoRender(ArmyDetailVOPtr army);
  ~ArmyInfoRender();

  void ShowArmyInfo(ArmyDetailVOPtr army);
  void UpdateArmyPos(float deltaTime);
  void UpdateArmyCampingPos(Engine::Vector3 position);
  // The player's record of the army has changed.
  void RefreshBySelfArmyData(const Game::Protocols::MArmyData& armyData);
  // It stands there and fights, whatever its march does meanwhile. Afterwards it hurries to where it should be.
  void FightAt(Engine::Vector3 place, Engine::Vector3 enemy);
  void EndFight();

  const ArmyDetailVO& Army() const { return *armyVM; }
  Engine::Object* ArmyObject() const { return _armyObj; }
  UIFollowTarget* Bar() const;  // what keeps it over the army; none where none can be seen
  bool IsMoving() const { return armyVM->isInMove; }
  // An own army that leaves the view is still on its way, unless it comes home to a city.
  bool IsCanRemoveInfo() const;
  // The player's own record says so and nothing goes on here any more, or the server has taken the army away. The word
  // that it left the view may have come before that was known, or never.
  bool IsHome() const;

 private:
  void BoardOrLand();
  void Place();
  void Act();
  Engine::Vector3 WantedAside() const;
  void ShowFigures();
  void RefreshUIArmyInfoBar();
  void UpdateEventInfo();

  ArmyDetailVOPtr armyVM;
  Engine::Ref<Engine::Object> _armyObj, banner, figures, eventFlag, ferry;
  Company company;
  std::optional<Engine::Vector3> fightsAt;
  Engine::Vector3 enemy{0}, aside{0};  // aside: from where its march is
  std::shared_ptr<MapArmyInfoWindow> _uiMapArmyInfoBar;
  int64_t mostPower = 0;  // since it has been on the map
};

class MapArmyController : public IMapController {
 public:
  // The id of a way whose march is over.
  Engine::Event<const std::string&> OnRouteEnd;

  void InitMapArmyMoveInfo(ArmyDetailVOPtr army, const std::string& routeId, Engine::Vector3 start,
                           Engine::Vector3 end);
  ArmyInfoRender& CreateArmyInfo(ArmyDetailVOPtr army);
  void CreateMapArmyCampInfo(const std::string& armyId, int32_t gridX, int32_t gridZ);  // one of the player's
  void UpdateMapArmyCampingPos(const std::string& armyId, int32_t gridX, int32_t gridZ);
  void UpdateSelfArmyInfo(const Game::Protocols::MArmyData& selfArmyData);
  void RemoveMapArmyInfo(const Game::Protocols::GcLeaveEyeshot& msg);
  ArmyInfoRender* GetMapArmyInfo(const std::string& armyId) const;  // or none

  void UpdateController() override;  // once a frame
  void RemoveAllArmyInfo() { armies.Clear(); }
  void Dispose() override { RemoveAllArmyInfo(); }
  int32_t Count() const { return static_cast<int32_t>(armies.Count()); }

 private:
  void Remove(const std::string& armyId);  // one that is shown, with its way
  void LayOutBars(float deltaTime) const;

  Engine::OrderedMap<std::string, std::shared_ptr<ArmyInfoRender>> armies;  // by id
  float sinceStep = 0;                                                      // seconds since they went on
};

}  // namespace HotFix_Project
