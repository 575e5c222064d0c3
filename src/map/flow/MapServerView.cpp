/*
 * Puts what the server's messages say into the stores of the player's holdings, the scene and the
 * armies, and queues the renders of what is in view. A record and its place in view can come in
 * either order: a message stores the record and shows it if its tile is in view already, while the
 * vision's events show what is already stored. The draw controllers are made only if there is a
 * camera; without one the messages still fill the stores. Dispose cuts off messages and events
 * before it takes the controllers down.
 */
#include "map/flow/MapServerView.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "features/GameData.h"
#include "features/armies/ArmyGameData.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/draw/MapArmyBattleEffect.h"
#include "map/draw/MapArmyController.h"
#include "map/draw/MapDayNightController.h"
#include "map/draw/MapGroundController.h"
#include "map/draw/MapLineController.h"
#include "map/draw/MapSceneCityBuildingScopeController.h"
#include "map/draw/MapSceneCityController.h"
#include "map/draw/MapSceneEventsController.h"
#include "map/flow/MapManager.h"
#include "map/flow/MapSceneController.h"
#include "map/grid/MapUtils.h"
#include "map/overview/MapOverview.h"
#include "model/DiffEventHandler.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages.h"
#include "schema/records.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Engine::Vector2Int;
using Engine::Vector3;

static MapSceneGameData& Scene() { return *GameData::Instance().MapSceneData; }
static ArmyGameData& Armies() { return *GameData::Instance().ArmyData; }
// The controller is taken to be there. Callers reach this only by way of the camera's vision or
// after a check that the picture was made.
static MapSceneFrameTickController& Shown() { return *MapManager::Instance().sceneFrameTickCtrl; }

// Adding and removing the listener both use this path, with Any in the place of the army's key.
static const Path anyArmy{ModelsSchema::Player::armyModule, ModelsSchema::ArmyModule::armyMap,
                          ModelsSchema::Any};

// The list owns the controller, and the pointer returned is good until Dispose empties the list.
// The order of making is also the order of updating and disposing.
template <class T>
T* MapServerView::Make() {
  auto controller = std::make_unique<T>();
  T* made = controller.get();
  controllers.push_back(std::move(controller));
  return made;
}

template <class Message>
void MapServerView::Hear() {
  int32_t id = Message::schema.id;
  // The message type picks both the id to listen for and the overload of Receive. A body that does
  // not turn out to be of that type is dropped.
  handlers.emplace_back(id, [this](const Game::Net::Msg::BizMsg& message) {
    if (auto body = message.Body.As<Message>()) Receive(*body);
  });
  // The callback is registered from the kept entry, so that Dispose can name the same id and
  // callback when it takes it back.
  NetManager::Instance().RegisterMsgHandler(id, handlers.back().second);
}

MapServerView::MapServerView() {
  Armies().InitArmyVM();  // the state's first form is no change that anybody hears of
  // The picture is made before anything is listened to, so the first message already finds the
  // controllers.
  if (MapManager::Instance().cameraCtrl) MakePicture();

  DiffEventHandler::RegisterEventListener({this, &MapServerView::OnArmyUpdate}, DiffType::Update, anyArmy);

  Hear<GcCityInfo>();
  Hear<GcCityAddOrUpdate>();
  Hear<GcCityRemove>();
  Hear<GcLandInfo>();
  Hear<GcLandAddOrUpdate>();
  Hear<GcLandRemove>();
  Hear<GcEyeshotInited>();
  Hear<GcCityEnterEyeshot>();
  Hear<GcSceneCityUpdate>();
  Hear<GcLandEnterEyeshot>();
  Hear<GcSceneLandUpdate>();
  Hear<GcSceneEventEnterEyeshot>();
  Hear<GcSceneArmyEnterEyeshot>();
  Hear<GcSceneRouteEnterEyeshot>();
  Hear<GcBattleStroke>();
  Hear<GcLeaveEyeshot>();
}

void MapServerView::MakePicture() {
  MapManager& map = MapManager::Instance();
  map.cityRenderDayNightCtrl = Make<MapCityRenderDayNightController>();
  map.dayNightController = Make<MapDayNightController>();
  map.groundCtrl = Make<MapGroundController>();
  map.sceneCityCtrl = Make<MapSceneCityController>();
  map.sceneCityBuildingScopeCtrl = Make<MapSceneCityBuildingScopeController>();
  map.sceneEventCtrl = Make<MapSceneEventsController>();
  lineCtrl = Make<MapLineController>();
  armyCtrl = Make<MapArmyController>();
  battleCtrl = Make<MapArmyBattleController>();
  // No field leads to the overview; it lives, updates and is disposed of through the list alone.
  Make<MapOverview>();
  // An army that has come to the end of its route takes the drawn line with it. The line
  // controller is looked up through this object when the event comes.
  armyCtrl->OnRouteEnd.Add([this](const std::string& route) { lineCtrl->RemoveShowLine(route); });
  map.dayNightController->Init();
  InitArmyCampingInfo();

  auto& vision = map.cameraCtrl->CameraVision();
  // These come last, since the handlers queue actions for the controllers made above.
  vision.enterTileEvent.Add({this, &MapServerView::OnEnterTile});
  vision.exitTileEvent.Add({this, &MapServerView::OnExitTile});
  vision.enterCityEvent.Add({this, &MapServerView::OnEnterCity});
  vision.exitCityEvent.Add({this, &MapServerView::OnExitCity});
}

MapServerView::~MapServerView() = default;

void MapServerView::Dispose() {
  // Messages are cut off first, so that none reaches a controller that is being taken down.
  for (const auto& [id, handler] : handlers) NetManager::Instance().UnRegisterMsgHandler(id, handler);
  handlers.clear();
  DiffEventHandler::UnregisterEventListener({this, &MapServerView::OnArmyUpdate}, DiffType::Update, anyArmy);
  MapManager& map = MapManager::Instance();
  // The listeners were added only where there was a camera, so they are removed under the same
  // condition.
  if (map.cameraCtrl) {
    auto& vision = map.cameraCtrl->CameraVision();
    vision.enterTileEvent.Remove({this, &MapServerView::OnEnterTile});
    vision.exitTileEvent.Remove({this, &MapServerView::OnExitTile});
    vision.enterCityEvent.Remove({this, &MapServerView::OnEnterCity});
    vision.exitCityEvent.Remove({this, &MapServerView::OnExitCity});
  }
  // All are disposed of before any is destroyed, and the manager's fields are cleared in between.
  // A controller can thus still find the others while it is disposed of, and no field is left
  // leading to a destroyed one.
  for (const auto& controller : controllers) controller->Dispose();
  map.cityRenderDayNightCtrl = nullptr;
  map.dayNightController = nullptr;
  map.groundCtrl = nullptr;
  map.sceneCityCtrl = nullptr;
  map.sceneCityBuildingScopeCtrl = nullptr;
  map.sceneEventCtrl = nullptr;
  armyCtrl = nullptr;
  lineCtrl = nullptr;
  battleCtrl = nullptr;
  controllers.clear();
}

void MapServerView::UpdateController() {
  // The line controller stands for the whole picture here: the controllers are made together or
  // not at all.
  if (!lineCtrl) return;
  const auto& moves = *MapManager::Instance().sceneMoveMsgCtrl;
  // The field is handed over before the loop, so the lines are updated with the current one. It
  // follows the view only in steps of two fields or more.
  lineCtrl->field = {moves.curFieldRow, moves.curFieldCol};
  for (const auto& controller : controllers) controller->UpdateController();
}

// ---- what comes into view ------------------------------------------------------------------------

void MapServerView::OnEnterTile(int32_t index, Vector2Int) {
  // A tile can hold a land and an event at once, so both are looked up. If neither is stored yet
  // nothing is queued, and the message that brings the record shows it.
  if (auto* land = Scene().GetMapLandDataByIndex(index)) Shown().ViewLandEnter(land);
  if (auto* event = Scene().GetMapEventTileDataByIndex(index)) Shown().ViewEventEnter(event);
}

void MapServerView::OnExitTile(int32_t index, Vector2Int) {
  // The removal needs the record for its index and id, so a record must be hidden before it is
  // dropped from the store.
  if (auto* land = Scene().GetMapLandDataByIndex(index)) Shown().ViewLandExit(land);
  if (auto* event = Scene().GetMapEventTileDataByIndex(index)) Shown().ViewEventExit(event);
}

void MapServerView::OnEnterCity(int32_t index, Vector2Int) {
  if (auto* city = Scene().GetCityDataByIndex(index)) Shown().ViewCityEnter(city);
}

void MapServerView::OnExitCity(int32_t index, Vector2Int) {
  if (auto* city = Scene().GetCityDataByIndex(index)) Shown().ViewCityExit(city);
}

// The vision keeps cities apart from tiles, so a city is sought in activeCityDic and lands and
// events in activeTilesDic, by the same kind of grid index.
bool MapServerView::IsCityInView(const MapCityData& city) const {
  if (!MapManager::Instance().cameraCtrl) return false;
  const auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
  return vision.activeCityDic.Contains(MapUtils::GetIndexFromGrid(city.X, city.Y));
}

static bool IsInView(const IMapTileData& tile) {
  if (!MapManager::Instance().cameraCtrl) return false;
  const auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
  return vision.activeTilesDic.contains(MapUtils::GetIndexFromGrid(tile.TilePosX(), tile.TilePosZ()));
}

// ---- the player's holdings -----------------------------------------------------------------------

void MapServerView::Receive(const GcCityInfo& message) {
  GameData::Instance().MapSelfData->SelfCityInit(message.cityList);
  // The manager is told only after the list is stored, so whatever it sets off finds the cities
  // there.
  MapManager::Instance().SetSelfCityInfoInit();
}
void MapServerView::Receive(const GcCityAddOrUpdate& message) {
  GameData::Instance().MapSelfData->OnSelfCityAddOrUpdate(message.city);
}
void MapServerView::Receive(const GcCityRemove& message) {
  GameData::Instance().MapSelfData->OnSelfCityDel(message.cityId);
}
void MapServerView::Receive(const GcLandInfo& message) {
  GameData::Instance().MapSelfData->SelfLandInit(message.landList);
  MapManager::Instance().SetSelfLandInfoInit();
  // Camps are found through the player's lands, so they are sought again now that the lands have
  // come.
  InitArmyCampingInfo();
}
void MapServerView::Receive(const GcLandAddOrUpdate& message) {
  GameData::Instance().MapSelfData->OnSelfLandAddOrUpdate(message.land);
}
void MapServerView::Receive(const GcLandRemove& message) {
  GameData::Instance().MapSelfData->OnSelfLandDel(message.landId);
}

// Needs the army controller, the armies and the lands, which may come in any order. It therefore
// runs both when the picture is made and when the lands arrive, and without a controller it does
// nothing.
void MapServerView::InitArmyCampingInfo() {
  if (!armyCtrl) return;
  for (const ArmyViewModelPtr& army : Armies().GetSelfArmyStateList(ArmyConfig::ArmyWorkState::CAMPING)) {
    const std::string id = army->ArmyData->id.value_or("");
    if (auto land = GameData::Instance().MapSelfData->GetMapArmyInLand(id))
      armyCtrl->CreateMapArmyCampInfo(id, land->x.value_or(0), land->y.value_or(0));
  }
}

void MapServerView::OnArmyUpdate(const EventParam& change) {
  // The listener is there even without a picture, so the army controller may be null.
  if (auto army = change.NewValue.As<MArmyData>(); army && armyCtrl) armyCtrl->UpdateSelfArmyInfo(*army);
}

// ---- around the view -----------------------------------------------------------------------------

void MapServerView::Receive(const GcEyeshotInited&) {
  // Without a camera there is nothing to show, and the message is passed over.
  if (MapManager::Instance().cameraCtrl) MapManager::Instance().ShowMap();
}

void MapServerView::Receive(const GcCityEnterEyeshot& message) {
  if (!message.city) return;
  Scene().UpdateOrAddSceneCityData(*message.city);
  // The store makes its own record from the message, so the record is fetched by id before it is
  // shown. A city outside the view stays stored until OnEnterCity finds it.
  MapCityData* city = Scene().GetCityDataById(message.city->id.value_or(""));
  if (city && IsCityInView(*city)) Shown().ViewCityEnter(city);
}

// Changes the store only; no render is queued from here.
void MapServerView::Receive(const GcSceneCityUpdate& message) { Scene().UpdateSceneCity(message); }

void MapServerView::Receive(const GcLandEnterEyeshot& message) {
  if (!message.land) return;
  Scene().UpdateLandNode(*message.land);
  MapLandNodeData* land = Scene().GetMapLandTileDataById(message.land->id.value_or(""));
  if (!land) return;
  // The render depends on the view, but the camp below does not: an army camping on the land gets
  // the land's tile even when that tile is out of view.
  if (IsInView(*land)) Shown().ViewLandEnter(land);
  if (armyCtrl && !land->ArmyId().empty())
    armyCtrl->UpdateMapArmyCampingPos(land->ArmyId(), land->x, land->y);
}

void MapServerView::Receive(const GcSceneLandUpdate& message) {
  // The land itself is not queued again; only the camp of an army on it is set to the land's tile.
  MapLandNodeData* land = Scene().UpdateSceneLand(message);
  if (armyCtrl && land && !land->ArmyId().empty())
    armyCtrl->UpdateMapArmyCampingPos(land->ArmyId(), land->x, land->y);
}

void MapServerView::Receive(const GcSceneEventEnterEyeshot& message) {
  // An event that the store does not take ends here, before its id is read without a fallback.
  if (!message.event || !Scene().UpdateOrAddSceneEvent(*message.event)) return;
  MapEventNodeData* event = Scene().GetMapEventTileDataById(*message.event->id);
  if (event && IsInView(*event)) Shown().ViewEventEnter(event);
}

void MapServerView::Receive(const GcSceneArmyEnterEyeshot& message) {
  // Armies are kept by id, so one without an id is dropped.
  if (message.army && !message.army->id.value_or("").empty()) Armies().MapArmyEnterEyeshot(message);
}

void MapServerView::Receive(const GcSceneRouteEnterEyeshot& message) {
  // The army controller is used further down without a check of its own, as it is made together
  // with the line controller.
  if (!lineCtrl || !message.route || message.route->id.value_or("").empty()) return;
  const MSceneRouteData& route = *message.route;
  Vector3 start = MapUtils::GridPosToWorldPos(route.startX.value_or(0), route.startY.value_or(0), true);
  Vector3 end = MapUtils::GridPosToWorldPos(route.endX.value_or(0), route.endY.value_or(0), true);
  MapLineViewModel way = lineCtrl->GetMapLineViewModel(*route.id);
  // This must be asked before the ends are overwritten. A line kept as A to B that now comes as B
  // to A has its direction negated; any other route keeps the direction it had.
  if (way.startPos == end && way.endPos == start) way.dir = -way.dir;  // the old way, gone back
  way.startPos = start;
  way.endPos = end;
  way.lineStyle = 3;
  // The line is drawn before the army is looked up, so a route is seen even when its army is not
  // known.
  lineCtrl->CreateShowLine(way);
  const std::string armyId = route.armyId.value_or("");
  ArmyDetailVOPtr army = Armies().GetMapArmyInfo(armyId);
  if (!army) return;
  armyCtrl->InitMapArmyMoveInfo(army, *route.id, start, end);
  // What follows is for the player's own armies alone: their remaining time is brought up to date
  // and the game is told. The armies of others only move on the map.
  if (!Armies().GetSelfMapArmyInfo(armyId)) return;
  Armies().UpdateArmyRemainTime(armyId, army->time);
  GameFrame::DispatchEvent(ME_ArmyStateUpdate_Event());
}

void MapServerView::Receive(const GcBattleStroke& message) {
  if (battleCtrl) battleCtrl->ShowBattleResultEffect(&message);
}

void MapServerView::Receive(const GcLeaveEyeshot& message) {
  // Without a picture there is nothing to hide, and only the store has to forget the node.
  if (!armyCtrl) return Scene().OnLeaveEyeshot(message);
  // What shows it goes by the record, so it is told first.
  if (auto* land = Scene().GetMapLandTileDataById(message.id)) Shown().ViewLandExit(land);
  if (auto* event = Scene().GetMapEventTileDataById(message.id)) Shown().ViewEventExit(event);
  // A city is looked up only for type 3, while lands and events are sought by id whatever the
  // type.
  if (auto* city = message.type == 3 ? Scene().GetCityDataById(message.id) : nullptr)
    Shown().ViewCityExit(city);
  // The record may go now, as the removals queued above carry only the id.
  Scene().OnLeaveEyeshot(message);
  constexpr int32_t army = 4;
  if (message.type != army) return;
  armyCtrl->RemoveMapArmyInfo(message);
  // The controller is asked again after the removal: as long as it still has the army, the army's
  // data are kept too.
  if (!armyCtrl->GetMapArmyInfo(message.id)) Armies().MapArmyLeaveEyeshot(message);
}

}  // namespace HotFix_Project
