// The part of the map that only a game server can fill: it hears what the server tells of cities, lands,
// events and armies, keeps it in the scene's store, and shows what is in view. A map that lives on the device
// alone has none. The map manager's fields lead to the controllers that it makes; before there is a map to be
// seen it makes none, and only keeps what it hears.
//
// What the server has to say arrives by itself; who plays the server calls Receive.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "map/data/ArmyDetailVO.h"
#include "map/flow/IMapController.h"
#include "net/NetManager.h"

namespace Game::Protocols {
struct EventParam;
struct GcBattleStroke;
struct GcCityAddOrUpdate;
struct GcCityEnterEyeshot;
struct GcCityInfo;
struct GcCityRemove;
struct GcEyeshotInited;
struct GcLandAddOrUpdate;
struct GcLandEnterEyeshot;
struct GcLandInfo;
struct GcLandRemove;
struct GcLeaveEyeshot;
struct GcSceneArmyEnterEyeshot;
struct GcSceneCityUpdate;
struct GcSceneEventEnterEyeshot;
struct GcSceneLandUpdate;
struct GcSceneRouteEnterEyeshot;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapArmyBattleController;
class MapArmyController;
class MapCityData;
class MapLineController;

class MapServerView : public IMapController {
 public:
  // Of the armies: for whoever sends them out.
  MapArmyController* armyCtrl = nullptr;
  MapLineController* lineCtrl = nullptr;
  MapArmyBattleController* battleCtrl = nullptr;

  MapServerView();
  ~MapServerView() override;
  void UpdateController() override;  // once a frame
  void Dispose() override;

  // The player's holdings
  void Receive(const Game::Protocols::GcCityInfo& message);
  void Receive(const Game::Protocols::GcCityAddOrUpdate& message);
  void Receive(const Game::Protocols::GcCityRemove& message);
  void Receive(const Game::Protocols::GcLandInfo& message);
  void Receive(const Game::Protocols::GcLandAddOrUpdate& message);
  void Receive(const Game::Protocols::GcLandRemove& message);
  // What is around the view
  void Receive(const Game::Protocols::GcEyeshotInited& message);
  void Receive(const Game::Protocols::GcCityEnterEyeshot& message);
  void Receive(const Game::Protocols::GcSceneCityUpdate& message);
  void Receive(const Game::Protocols::GcLandEnterEyeshot& message);
  void Receive(const Game::Protocols::GcSceneLandUpdate& message);
  void Receive(const Game::Protocols::GcSceneEventEnterEyeshot& message);
  void Receive(const Game::Protocols::GcSceneArmyEnterEyeshot& message);
  void Receive(const Game::Protocols::GcSceneRouteEnterEyeshot& message);
  void Receive(const Game::Protocols::GcBattleStroke& message);
  void Receive(const Game::Protocols::GcLeaveEyeshot& message);

 private:
  void MakePicture();
  template <class T>
  T* Make();
  template <class Message>
  void Hear();
  void OnEnterTile(int32_t index, Engine::Vector2Int);
  void OnExitTile(int32_t index, Engine::Vector2Int);
  void OnEnterCity(int32_t index, Engine::Vector2Int);
  void OnExitCity(int32_t index, Engine::Vector2Int);
  void OnArmyUpdate(const Game::Protocols::EventParam& change);
  void InitArmyCampingInfo();  // those of the player's armies that camp on his lands
  bool IsCityInView(const MapCityData& city) const;

  std::vector<std::unique_ptr<IMapController>> controllers;
  std::vector<std::pair<int32_t, Game::Net::MsgHandlerCallback>> handlers;  // by message id
};

}  // namespace HotFix_Project
