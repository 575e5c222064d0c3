// The part of the map that only a game server can fill. What the server tells of cities, lands, events and
// armies goes into the scene's store, from the login on: its module passes it to Receive, as does who plays
// the server. Once there is a map, its leader opens a view, which shows what lies around; its fields lead to
// the controllers. A map that lives on the device alone has none.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Code/Framework/core/Module.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "map/data/ArmyDetailVO.h"
#include "map/data/IMapController.h"

namespace Game::Protocols {
struct EventParam;
struct GcBattleStroke;
struct GcCityAddOrUpdate;
struct GcCityEnterEyeshot;
struct GcCityInfo;
struct GcCityRemove;
struct GcEnterMap;
struct GcEyeshotInited;
struct GcLandAddOrUpdate;
struct GcLandEnterEyeshot;
struct GcLandInfo;
struct GcLandRemove;
struct GcLeaveEyeshot;
struct GcMapDrop;
struct GcSceneArmyEnterEyeshot;
struct GcSceneArmyUpdateEyeshot;
struct GcSceneCityUpdate;
struct GcSceneEventEnterEyeshot;
struct GcSceneLandUpdate;
struct GcSceneRouteEnterEyeshot;
struct MSceneRouteData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapArmyBattleController;
class MapArmyController;
class MapBattles;
class MapCityData;
class MapLineController;

class MapServerView : public IMapController, public Engine::Referable {
 public:
  // Of the armies: for whoever sends them out.
  MapArmyController* armyCtrl = nullptr;
  MapLineController* lineCtrl = nullptr;
  MapArmyBattleController* battleCtrl = nullptr;
  MapBattles* battles = nullptr;

  static MapServerView* Get();  // or none
  static void Open();
  static void Close();

  MapServerView();
  ~MapServerView() override;
  void UpdateController() override;  // once a frame
  void Dispose() override;
  bool HasMap() const { return field.has_value(); }  // the server has told of what is in view

  // The player's holdings
  static void Receive(const Game::Protocols::GcCityInfo& message);
  static void Receive(const Game::Protocols::GcCityAddOrUpdate& message);
  static void Receive(const Game::Protocols::GcCityRemove& message);
  static void Receive(const Game::Protocols::GcLandInfo& message);
  static void Receive(const Game::Protocols::GcLandAddOrUpdate& message);
  static void Receive(const Game::Protocols::GcLandRemove& message);
  // What is around the view
  static void Receive(const Game::Protocols::GcEnterMap& message);
  static void Receive(const Game::Protocols::GcEyeshotInited& message);
  static void Receive(const Game::Protocols::GcCityEnterEyeshot& message);
  static void Receive(const Game::Protocols::GcSceneCityUpdate& message);
  static void Receive(const Game::Protocols::GcLandEnterEyeshot& message);
  static void Receive(const Game::Protocols::GcSceneLandUpdate& message);
  static void Receive(const Game::Protocols::GcSceneEventEnterEyeshot& message);
  static void Receive(const Game::Protocols::GcSceneArmyEnterEyeshot& message);
  static void Receive(const Game::Protocols::GcSceneArmyUpdateEyeshot& message);
  static void Receive(const Game::Protocols::GcSceneRouteEnterEyeshot& message);
  static void Receive(const Game::Protocols::GcBattleStroke& message);
  static void Receive(const Game::Protocols::GcMapDrop& message);
  static void Receive(const Game::Protocols::GcLeaveEyeshot& message);

 private:
  template <class T>
  T* Make();
  void OnEnterTile(int32_t index, Engine::Vector2Int);
  void OnExitTile(int32_t index, Engine::Vector2Int);
  void OnEnterCity(int32_t index, Engine::Vector2Int);
  void OnExitCity(int32_t index, Engine::Vector2Int);
  void OnArmyUpdate(const Game::Protocols::EventParam& change);
  void OnAllianceChanged(const Game::Protocols::EventParam&);
  void InitArmyCampingInfo();  // those of the player's armies that camp on his lands
  void TellWhereToLook();

  std::optional<Engine::Vector2Int> field;  // around which the server tells of the map, once it does
  Engine::OrderedMap<std::string, std::shared_ptr<Game::Protocols::MSceneRouteData>> routes;  // by army

  std::vector<std::unique_ptr<IMapController>> controllers;
};

class MapServerModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
