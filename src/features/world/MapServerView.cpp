/*
 * Carries what the server tells into the scene's store and, if a view is open, on to the
 * controllers that draw it. The Receive functions are static, so the store fills even without a
 * view; those that need the view's own controllers ask Get() first. A thing shows either when its
 * record comes while its tile is in view, or when the camera reaches a tile whose record is known.
 * The view owns its controllers and lends some to MapManager by raw pointer, so Close has to run
 * Dispose before it lets go. Moves of the player's gaze go back to the server once field is set.
 */
#include "features/world/MapServerView.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "config/MapTables.h"
#include "engine/base/Global.h"
#include "engine/base/Round.h"
#include "features/armies/ArmyGameData.h"
#include "features/world/FrontierGuards.h"
#include "features/world/MapArmyController.h"
#include "features/world/MapBattles.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/draw/MapArmyBattleEffect.h"
#include "map/draw/MapDayNightController.h"
#include "map/draw/MapGroundController.h"
#include "map/draw/MapLineController.h"
#include "map/draw/MapSceneCityBuildingScopeController.h"
#include "map/draw/MapSceneCityController.h"
#include "map/draw/MapSceneEventsController.h"
#include "map/draw/MapSceneLandController.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapSceneController.h"
#include "map/flow/MapSceneState.h"
#include "map/flow/MapStartCloudEffectController.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuController.h"
#include "map/overview/MapBigCityController.h"
#include "map/overview/MapOverview.h"
#include "model/DiffEventHandler.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/Visit.h"
#include "schema/messages/battle.h"
#include "schema/messages/lands.h"
#include "schema/messages/map.h"
#include "schema/messages/session.h"
#include "schema/records.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Engine::Vector2Int;
using Engine::Vector3;

namespace {

// The pointer is followed unchecked, so call this only while the map has its tick controller.
MapSceneFrameTickController& Frames() { return *MapManager::Instance().sceneFrameTickCtrl; }

// Registering and unregistering both use these paths; the two calls have to name the same
// listener, kind and path.
const Path anyArmy{ModelsSchema::Player::armyModule, ModelsSchema::ArmyModule::armyMap, ModelsSchema::Any};
const Path ownAlliance{ModelsSchema::Player::playerInfo, ModelsSchema::PlayerInfo::allianceId};

// Who is a friend, after he or the player has changed his alliance.
void ShowRelations() {
  // Both pointers are null while no view is open, yet a change of alliance can still come in from
  // the server.
  const MapManager& map = MapManager::Instance();
  if (map.sceneLandCtrl) map.sceneLandCtrl->RefreshRelations();
  if (map.sceneCityCtrl) map.sceneCityCtrl->RefreshRelations();
}
std::string AllianceOf(const std::string& cityId) {
  // An unknown city gives the same empty string as one without an alliance. Who compares before
  // and after has to tell the two apart himself.
  const MapCityData* city = Scene().GetCityDataById(cityId);
  return city ? city->AllianceId() : "";
}

}  // namespace

// The order of the calls to Make is the order in which the controllers are updated and disposed
// of. The pointer returned is only borrowed: it holds until Dispose clears the list.
template <class T>
T* MapServerView::Make() {
  auto controller = std::make_unique<T>();
  T* made = controller.get();
  controllers.push_back(std::move(controller));
  return made;
}

namespace {
constinit Engine::Global<std::unique_ptr<MapServerView>> current;
// Kept outside the view, so that closing one and opening another doesn't forget it.
constinit Engine::Global<std::optional<Vector2Int>> lastHome;  // for which the map has shown
}  // namespace

// Whoever asks too early doesn't make it: what it draws with has to outlive it.
MapServerView* MapServerView::Get() { return current.Exists() ? current->get() : nullptr; }
// The old view goes first: its Dispose sets MapManager's pointers to null and would otherwise wipe
// out those the new one has just set. While the constructor runs, Get() still returns null.
void MapServerView::Open() {
  Close();
  *current = std::make_unique<MapServerView>();
}
// The destructor unregisters nothing, so Dispose has to come before the reset. Until then Get()
// still finds the view, also for controllers that are being disposed of.
void MapServerView::Close() {
  if (!*current) return;
  (*current)->Dispose();
  current->reset();
}

MapServerView::~MapServerView() = default;
MapServerView::MapServerView() {
  Armies().InitArmyVM();  // the state's first form is no change that anybody hears of
  DiffEventHandler::RegisterEventListener({this, &MapServerView::OnArmyUpdate}, DiffType::Update, anyArmy);
  // The id may appear for the first time or replace another, and friends have to be shown anew in
  // both cases.
  for (DiffType kind : {DiffType::Add, DiffType::Update})
    DiffEventHandler::RegisterEventListener({this, &MapServerView::OnAllianceChanged}, kind, ownAlliance);
  MapManager& map = MapManager::Instance();
  // These six are lent to MapManager. Dispose sets the same six back to null, so one that is added
  // here needs its line there too.
  map.cityRenderDayNightCtrl = Make<MapCityRenderDayNightController>();
  map.dayNightController = Make<MapDayNightController>();
  map.groundCtrl = Make<MapGroundController>();
  map.sceneCityCtrl = Make<MapSceneCityController>();
  map.sceneCityBuildingScopeCtrl = Make<MapSceneCityBuildingScopeController>();
  map.sceneEventCtrl = Make<MapSceneEventsController>();
  Make<FrontierGuards>();
  lineCtrl = Make<MapLineController>();
  armyCtrl = Make<MapArmyController>();
  battleCtrl = Make<MapArmyBattleController>();
  battles = Make<MapBattles>();
  Make<MapOverview>();
  // The line on the ground is removed when the army controller reports the end of the route. The
  // lambda holds this, which is sound because the view owns the controller that keeps it.
  armyCtrl->OnRouteEnd.Add([this](const std::string& route) { lineCtrl->RemoveShowLine(route); });
  map.dayNightController->Init();
  // Needs armyCtrl, so it comes after the controllers are made. It covers lands told of before the
  // view was opened; GcLandInfo calls it again for those that come later.
  InitArmyCampingInfo();

  // The camera has to exist before a view is opened: it is used here without a check, unlike in
  // Dispose.
  auto& vision = map.cameraCtrl->CameraVision();
  vision.enterTileEvent.Add({this, &MapServerView::OnEnterTile});
  vision.exitTileEvent.Add({this, &MapServerView::OnExitTile});
  vision.enterCityEvent.Add({this, &MapServerView::OnEnterCity});
  vision.exitCityEvent.Add({this, &MapServerView::OnExitCity});
}

void MapServerView::Dispose() {
  DiffEventHandler::UnregisterEventListener({this, &MapServerView::OnArmyUpdate}, DiffType::Update, anyArmy);
  for (DiffType kind : {DiffType::Add, DiffType::Update})
    DiffEventHandler::UnregisterEventListener({this, &MapServerView::OnAllianceChanged}, kind, ownAlliance);
  MapManager& map = MapManager::Instance();
  // The map's camera may be gone already, and then there are no events left to leave.
  if (map.cameraCtrl) {
    auto& vision = map.cameraCtrl->CameraVision();
    vision.enterTileEvent.Remove({this, &MapServerView::OnEnterTile});
    vision.exitTileEvent.Remove({this, &MapServerView::OnExitTile});
    vision.enterCityEvent.Remove({this, &MapServerView::OnEnterCity});
    vision.exitCityEvent.Remove({this, &MapServerView::OnExitCity});
  }
  // All are disposed of before the first is destroyed and before MapManager forgets its six, so
  // they can still reach one another meanwhile.
  for (const auto& controller : controllers) controller->Dispose();
  map.cityRenderDayNightCtrl = nullptr;
  map.dayNightController = nullptr;
  map.groundCtrl = nullptr;
  map.sceneCityCtrl = nullptr;
  map.sceneCityBuildingScopeCtrl = nullptr;
  map.sceneEventCtrl = nullptr;
  // From here on armyCtrl, lineCtrl, battleCtrl and battles point to nothing that lives. Close
  // drops the view right afterwards.
  controllers.clear();
}

void MapServerView::UpdateController() {
  const MapManager& map = MapManager::Instance();
  // Set before the round, so that the lines are updated with this frame's field and distance.
  if (map.cameraCtrl)
    lineCtrl->SetView({map.sceneMoveMsgCtrl->curFieldRow, map.sceneMoveMsgCtrl->curFieldCol},
                      map.cameraCtrl->GetVisionLodDistance());
  Engine::Round round;
  for (const auto& controller : controllers) round.Call([&] { controller->UpdateController(); });
  round.Call([this] { TellWhereToLook(); });
  round.End();
}

namespace {
Vector2Int FieldInView() {
  const MapSceneMoveMsgController& view = *MapManager::Instance().sceneMoveMsgCtrl;
  return {view.curFieldRow, view.curFieldCol};
}
}  // namespace

// The server tells only of what lies around one tile. It hears when the player looks elsewhere.
void MapServerView::TellWhereToLook() {
  // Without a field the server hasn't begun to tell of the map, so nothing is sent. With one, a
  // message goes out only on crossing into another: from (2,3) to (2,4) sends once, and the next
  // frame finds both equal and stays silent.
  if (!field || field == FieldInView()) return;
  field = FieldInView();
  const MapSceneController& view = *MapManager::Instance().sceneCtrl;
  // The message names the tile, not the field that was compared above.
  NetManager::Instance().Send(CgMoveEyeshot{.x = view.CurEnterGridX(), .y = view.CurEnterGridZ()});
}

// What comes into view

void MapServerView::OnEnterTile(int32_t index, Vector2Int) {
  // One tile can have both a land and an event, so both are looked up. If the record isn't there
  // yet, nothing happens here, and its message shows it on arrival.
  if (auto* land = Scene().GetMapLandDataByIndex(index)) Frames().ViewLandEnter(land);
  if (auto* event = Scene().GetMapEventTileDataByIndex(index)) Frames().ViewEventEnter(event);
}

void MapServerView::OnExitTile(int32_t index, Vector2Int) {
  if (auto* land = Scene().GetMapLandDataByIndex(index)) Frames().ViewLandExit(land);
  if (auto* event = Scene().GetMapEventTileDataByIndex(index)) Frames().ViewEventExit(event);
}

void MapServerView::OnEnterCity(int32_t index, Vector2Int) {
  if (auto* city = Scene().GetCityDataByIndex(index)) Frames().ViewCityEnter(city);
}

void MapServerView::OnExitCity(int32_t index, Vector2Int) {
  if (auto* city = Scene().GetCityDataByIndex(index)) Frames().ViewCityExit(city);
}

namespace {

// Cities and tiles are kept in separate dictionaries of the camera, so the overload decides where
// to look. Without a camera nothing is in view.
bool IsInView(const MapCityData& city) {
  if (!MapManager::Instance().cameraCtrl) return false;
  const auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
  return vision.activeCityDic.Contains(MapUtils::GetIndexFromGrid(city.X, city.Y));
}

bool IsInView(const IMapTileData& tile) {
  if (!MapManager::Instance().cameraCtrl) return false;
  const auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
  return vision.activeTilesDic.contains(MapUtils::GetIndexFromGrid(tile.TilePosX(), tile.TilePosZ()));
}

}  // namespace

// The player's holdings

void MapServerView::Receive(const GcCityInfo& message) {
  // The list is stored before the map is told that it is there; the same goes for the lands below.
  GameData::Instance().MapSelfData->SelfCityInit(message.cityList);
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
  // A view may have been opened before the lands were known, and then its constructor found no
  // camps.
  if (Get()) Get()->InitArmyCampingInfo();
}
void MapServerView::Receive(const GcLandAddOrUpdate& message) {
  GameData::Instance().MapSelfData->OnSelfLandAddOrUpdate(message.land);
}
void MapServerView::Receive(const GcLandRemove& message) {
  GameData::Instance().MapSelfData->OnSelfLandDel(message.landId);
}

void MapServerView::InitArmyCampingInfo() {
  for (const ArmyViewModelPtr& army : Armies().GetSelfArmyStateList(ArmyConfig::ArmyWorkState::CAMPING)) {
    const std::string id = army->ArmyData->id.value_or("");
    // A camping army that stands on none of the player's lands gets no camp here. Missing
    // coordinates count as 0.
    if (auto land = GameData::Instance().MapSelfData->GetMapArmyInLand(id))
      armyCtrl->CreateMapArmyCampInfo(id, land->x.value_or(0), land->y.value_or(0));
  }
}

void MapServerView::OnArmyUpdate(const EventParam& change) {
  // A change whose new value isn't a whole army gives null here and is passed over.
  if (auto army = change.NewValue.As<MArmyData>()) armyCtrl->UpdateSelfArmyInfo(*army);
}

void MapServerView::OnAllianceChanged(const EventParam&) { ShowRelations(); }

// Around the view

namespace {
// The player's house there smokes for as long as an enemy holds the land; and nobody is offered to attack his own.
void ShowHolder(MapLandNodeData& land) {
  // Messages come from the login on, when there may be no map yet.
  if (!MapManager::Exists()) return;
  const MapManager& map = MapManager::Instance();
  Vector2Int city = MapUtils::GetrCityCenteGridPos(land.x, land.y);
  if (auto* houses = map.sceneCityBuildingScopeCtrl)
    houses->UpdateCityBuildingState(Scene().GetCityData(city.x, city.y), land);
  if (map.popupMenuCtrl && land.IsSelf()) map.popupMenuCtrl->OnLandTaken(land);
}
}  // namespace

void MapServerView::Receive(const GcEnterMap&) {
  if (auto* state = MapManager::Instance().sceneStateCtrl)
    state->StateMachine().ChangeState<MapVisionDataInitState>();
}

// After a lost link the player goes on where he was looking, unless his city stands elsewhere. The server begins at the city.
void MapServerView::Receive(const GcEyeshotInited&) {
  MapManager& map = MapManager::Instance();
  if (!map.cameraCtrl) return;
  const Vector2Int home(Scene().curPlayerX, Scene().curPlayerZ);
  // Stores the new home and compares it with the one before. The first time there is none, so the
  // map isn't moved. If the home was (40,60) and still is, the map starts again at the camera's
  // centre; if it is now (80,20), that step is left out.
  if (std::exchange(*lastHome, home) == home) {
    const Vector2Int seen = MapUtils::WorldPosToGridPos(map.cameraCtrl->GetVisionCenterPos());
    map.sceneCtrl->Init(seen.x, seen.y);
  }
  map.ShowMap();
  // This is the city's field, not the one in view. If the player looks elsewhere, the next
  // TellWhereToLook finds the two different and tells the server.
  if (Get()) Get()->field = Vector2Int(home.x / MapConfig::FIELD_ROWS, home.y / MapConfig::FIELD_COLS);
  if (map.startCloudEffectCtrl)
    map.startCloudEffectCtrl->ReversalCloudEffect({&map, &MapManager::OnCloudEffectDone});
}

namespace {
// What is told whole may leave out its zeros.
template <class Record>
void FillIn(Record& record) {
  // Walks the schema and puts 0 into each optional number that is missing; texts and nested
  // records stay as they are. A land told without x thus lies at x 0 instead of keeping an older
  // value. The record is changed in place, so it has to be done before the store reads it.
  for (const Schema::Field& field : Record::schema.fields)
    Schema::VisitField(&record, field, []<class T>(T& value) {
      if constexpr (requires {
                      requires std::is_arithmetic_v<typename T::value_type>;
                      value.has_value();
                    })
        if (!value.has_value()) value.emplace();
    });
}
}  // namespace

void MapServerView::Receive(const GcCityEnterEyeshot& message) {
  if (!message.city) return;
  const std::optional<int32_t> row = message.city->metaId;
  FillIn(*message.city);
  message.city->metaId = row;  // no city has row 0: without one it keeps its own
  const std::string id = message.city->id.value_or("");
  // Both are read before the store takes the record, as afterwards the old state is gone.
  const bool isKnown = Scene().GetCityDataById(id) != nullptr;
  const std::string before = AllianceOf(id);
  Scene().UpdateOrAddSceneCityData(*message.city);
  MapCityData* city = Scene().GetCityDataById(id);
  if (!city) return;
  // A city seen for the first time isn't a change of alliance, though its empty "before" would
  // look like one.
  if (isKnown && city->AllianceId() != before) ShowRelations();
  if (auto* farMap = MapManager::Instance().bigCityContorller) farMap->ShowNews({city->X, city->Y});
  if (IsInView(*city)) Frames().ViewCityEnter(city);
  // It may lie farther away than its lands, which the server has told of already.
  for (const auto& land : Scene().TakeLandsOf(city->Id)) Receive(GcLandEnterEyeshot{.land = land});
}

void MapServerView::Receive(const GcSceneCityUpdate& message) {
  // Read first, because the update overwrites it. Relations are refreshed only if the alliance
  // really differs.
  const std::string before = AllianceOf(message.cityId);
  Scene().UpdateSceneCity(message);
  if (AllianceOf(message.cityId) != before) ShowRelations();
}

void MapServerView::Receive(const GcLandEnterEyeshot& message) {
  if (!message.land) return;
  FillIn(*message.land);
  Scene().UpdateLandNode(*message.land);
  MapLandNodeData* land = Scene().GetMapLandTileDataById(message.land->id.value_or(""));
  // A land whose city isn't known yet waits in landsWithoutCity and can't be shown. It comes
  // through here again when GcCityEnterEyeshot takes it out.
  if (!land) return;
  ShowHolder(*land);
  if (IsInView(*land)) Frames().ViewLandEnter(land);
  if (Get() && !land->ArmyId().empty())
    Get()->armyCtrl->UpdateMapArmyCampingPos(land->ArmyId(), land->x, land->y);
}

void MapServerView::Receive(const GcSceneLandUpdate& message) {
  // A waiting land isn't in the scene proper, so the update is written into the waiting record,
  // which then takes the whole way of a new land. That matters when the new cityId names a city
  // that is known: the land needn't wait any longer.
  if (auto waiting = Scene().landsWithoutCity.Get(message.landId)) {
    waiting->armyId = message.armyId;
    waiting->ownerId = message.ownerId;
    waiting->cityId = message.cityId;
    waiting->allianceId = message.allianceId;
    return Receive(GcLandEnterEyeshot{.land = waiting});
  }
  MapLandNodeData* land = Scene().UpdateSceneLand(message);
  if (land) ShowHolder(*land);
  if (Get() && land && !land->ArmyId().empty())
    Get()->armyCtrl->UpdateMapArmyCampingPos(land->ArmyId(), land->x, land->y);
}

void MapServerView::Receive(const GcSceneEventEnterEyeshot& message) {
  if (!message.event) return;
  FillIn(*message.event);
  using Game::Meta::MetaNodeEvent;  // who knows none of a newer game's events leaves them out
  // FillIn has given metaId a value, so it can be read. With an empty table nothing is left out.
  if (MetaNodeEvent::Count() > 0 && !MetaNodeEvent::Get(*message.event->metaId)) return;
  if (!Scene().UpdateOrAddSceneEvent(*message.event)) return;
  MapEventNodeData* event = Scene().GetMapEventTileDataById(*message.event->id);
  if (event && IsInView(*event)) Frames().ViewEventEnter(event);
}

// Its way may have been told of before, or already when the army was last in sight.
void MapServerView::Receive(const GcSceneArmyEnterEyeshot& message) {
  if (!message.army || message.army->id.value_or("").empty()) return;
  Armies().MapArmyEnterEyeshot(message);
  // The remembered route counts only if it ends where the army is now heading; an older one would
  // draw a wrong line. If it fits, it is handled as if it had just been told, now that the army is
  // known.
  const auto route = Get() ? Get()->routes.Get(*message.army->id) : nullptr;
  if (route && route->endX == message.army->destX && route->endY == message.army->destY)
    Receive(GcSceneRouteEnterEyeshot{.route = route});
}

namespace {
// Where the server has seen it last, or to where it has come on this way. Else it begins the way.
Vector3 PlaceOnWay(const ArmyDetailVO& army, Vector3 start, Vector3 end) {
  const auto& told = army.armyData;
  const bool isNews =
      told && army.currPos == MapUtils::GridPosToWorldPos(told->x.value_or(0), told->y.value_or(0), true);
  // A moving army's place counts only if it was already heading for this end. A standing one's
  // counts only if it is exactly the tile the server named.
  if (army.isInMove ? army.targetPos != end : !isNews) return start;
  const Vector3 way = end - start;
  // This is the squared length, which is what the projection divides by. From (0,0,0) to (10,0,0)
  // with the army at (4,0,0.5): 40 / 100 gives share 0.4, the nearest point is (4,0,0) and the
  // distance 0.5. If that is less than a tile, the army stays where it is, else it goes to the
  // start. A way of no length gives share 0 and avoids a division by zero.
  const float length = glm::dot(way, way);
  const float share = length > 0 ? Engine::Clamp01(glm::dot(army.currPos - start, way) / length) : 0;
  return glm::distance(army.currPos, start + way * share) < MapConfig::tileSize ? army.currPos : start;
}
void ShowTimeLeft(const ArmyDetailVO& army) {
  // Other players' armies are left out: the time left is kept for the player's own.
  if (!Armies().GetSelfMapArmyInfo(army.armyId)) return;
  Armies().UpdateArmyRemainTime(army.armyId, army.time);
  GameFrame::DispatchEvent(ME_ArmyStateUpdate_Event());
}
}  // namespace

void MapServerView::Receive(const GcSceneArmyUpdateEyeshot& message) {
  ArmyDetailVOPtr army = Armies().GetMapArmyInfo(message.armyId);
  // An army that stands has no journey to speed up. The new speed is set before ShowTimeLeft reads
  // the army's time.
  if (!army || !army->isInMove) return;
  army->UpdateSpeed(message.speed);
  ShowTimeLeft(*army);
}

void MapServerView::Receive(const GcSceneRouteEnterEyeshot& message) {
  MapServerView* view = Get();
  if (!view || !message.route || message.route->id.value_or("").empty()) return;
  const MSceneRouteData& route = *message.route;
  Vector3 start = MapUtils::GridPosToWorldPos(route.startX.value_or(0), route.startY.value_or(0), true);
  Vector3 end = MapUtils::GridPosToWorldPos(route.endX.value_or(0), route.endY.value_or(0), true);
  MapLineViewModel way = view->lineCtrl->GetMapLineViewModel(*route.id);
  // Has to be asked before start and end are overwritten. If the line ran from A to B and now runs
  // from B to A, its direction is turned round.
  if (way.startPos == end && way.endPos == start) way.dir = -way.dir;  // the old way, gone back
  way.startPos = start;
  way.endPos = end;
  way.lineStyle = 3;
  view->lineCtrl->CreateShowLine(way);
  const std::string armyId = route.armyId.value_or("");
  // Remembered even if the army isn't known yet: GcSceneArmyEnterEyeshot then finds it and calls
  // this again. So army and route may come in either order.
  view->routes.Set(armyId, message.route);
  ArmyDetailVOPtr army = Armies().GetMapArmyInfo(armyId);
  if (!army) return;
  view->armyCtrl->InitMapArmyMoveInfo(army, *route.id, PlaceOnWay(*army, start, end), end);
  ShowTimeLeft(*army);
}

void MapServerView::Receive(const GcBattleStroke& message) {
  // Without a view battles and spoils are dropped; unlike cities and lands they leave nothing in
  // the store.
  if (Get()) Get()->battles->Begin(message);
}
void MapServerView::Receive(const GcMapDrop& message) {
  if (Get()) Get()->battles->TakeSpoils(message);
}

void MapServerView::Receive(const GcLeaveEyeshot& message) {
  const auto kind = static_cast<MapNodeDataType>(message.type);
  // The player's main city never leaves the store or the picture by this message.
  const MapCityData* home = Scene().MainCityData;
  if (home && kind == MapNodeDataType::City && message.id == home->Id)
    return;  // known wherever the player looks
  const MapServerView* view = Get();
  // With no view there is nothing drawn to take away, so only the store forgets it.
  if (!view) return Scene().OnLeaveEyeshot(message);
  // What shows it goes by the record, so it is told first.
  if (auto* land = kind == MapNodeDataType::Land ? Scene().GetMapLandTileDataById(message.id) : nullptr)
    Frames().ViewLandExit(land);
  if (auto* event = kind == MapNodeDataType::Event ? Scene().GetMapEventTileDataById(message.id) : nullptr)
    Frames().ViewEventExit(event);
  if (auto* city = kind == MapNodeDataType::City ? Scene().GetCityDataById(message.id) : nullptr)
    Frames().ViewCityExit(city);
  Scene().OnLeaveEyeshot(message);
  if (kind == MapNodeDataType::Route) view->lineCtrl->RemoveShowLine(message.id);
  if (kind != MapNodeDataType::Army) return;
  view->armyCtrl->RemoveMapArmyInfo(message);
  // The army's record goes only if the controller has let go of it too. If it still holds the army
  // after the call above, the record stays for it.
  if (!view->armyCtrl->GetMapArmyInfo(message.id)) Armies().MapArmyLeaveEyeshot(message);
}

// Whose map lives on the device hears no server.
template <class... Messages>
class MapServerProcessor : public Processor {
  // Makes one listener for each message type. Local mode is asked at each message, not when the
  // listeners are made, so it can be switched later.
  ListeningTable ListenModuleEvents() override {
    return {On<Messages>([](const Messages& message) {
      if (!MapDebugUtils::enabelLocalMode) MapServerView::Receive(message);
    })...};
  }
};

// Who has none may get a list without a body.
template <class... Lists>
class OwnListsProcessor : public Processor {
  // Listens to the raw message because the body may be missing. An empty list is then passed on,
  // so that the store is still initialised and the map still hears that the holdings are known.
  ListeningTable ListenModuleEvents() override {
    return {On<Lists>([](const Game::Net::Msg::BizMsg& message) {
      const auto list = message.Body.As<Lists>();
      if (!MapDebugUtils::enabelLocalMode) MapServerView::Receive(list ? *list : Lists());
    })...};
  }
};

// The two whole lists go through the processor that bears a missing body, the others straight to
// Receive. A new message needs both an overload of Receive and its name here.
ProcessorList MapServerModule::ListProcessors() {
  return New<OwnListsProcessor<GcCityInfo, GcLandInfo>,
             MapServerProcessor<GcCityAddOrUpdate, GcCityRemove, GcLandAddOrUpdate, GcLandRemove, GcEnterMap,
                                GcEyeshotInited, GcCityEnterEyeshot, GcSceneCityUpdate, GcLandEnterEyeshot,
                                GcSceneLandUpdate, GcSceneEventEnterEyeshot, GcSceneArmyEnterEyeshot,
                                GcSceneArmyUpdateEyeshot, GcSceneRouteEnterEyeshot, GcBattleStroke, GcMapDrop,
                                GcLeaveEyeshot>>();
}

}  // namespace HotFix_Project
