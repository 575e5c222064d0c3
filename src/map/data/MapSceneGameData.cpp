/*
 * Keeps the records of the cities, lands and events that the server tells of. Each can be found by
 * its id and by its tile's index, so whatever adds, moves or removes one has to keep both tables
 * in step. Single tiles enter by AddMapTileData and leave by DoRemoveTileData; cities enter by
 * AddSceneCity and leave by InternalDeleteCityData. A land that names a city not yet known waits
 * in landsWithoutCity until TakeLandsOf hands it out. InitMapData has to run before tiles are
 * accepted, and RecycleAll shuts the store again. Records go back to a pool, so read what is
 * needed from one before its Recycle.
 */
#include "map/data/MapSceneGameData.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/utilities/MathUtil.h"
#include "config/CityTables.h"
#include "engine/base/Random.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "schema/IMessage.h"
#include "schema/messages/map.h"
#include "schema/records.h"

namespace HotFix_Project {

using Engine::Ref;
using Engine::Vector2Int;
using Game::Protocols::GcLeaveEyeshot;
using Game::Protocols::GcSceneCityUpdate;
using Game::Protocols::GcSceneLandUpdate;
using Game::Protocols::MSceneCityData;
using Game::Protocols::MSceneEventData;
using Game::Protocols::MSceneLandData;

namespace {

int32_t IndexOf(const IMapTileData& tile) {
  return MapUtils::GetIndexFromGrid(tile.TilePosX(), tile.TilePosZ());
}
int32_t IndexOf(const MapCityData& city) { return MapUtils::GetIndexFromGrid(city.X, city.Y); }

// Takes out the entry only when it is this very record.
template <class Table, class Record>
void RemoveRecord(Table& table, int32_t index, const Record* record) {
  // Another record may have taken over the index meanwhile; removing by index alone would make
  // that one impossible to find by its place.
  if (table.Get(index) == record) table.Remove(index);
}

}  // namespace

MapSceneGameData& Scene() { return *GameData::Instance().MapSceneData; }

void MapSceneGameData::InitMapData() {
  if (_mapData.empty())
    return Debug::LogError("InitMapData _mapData is null,please check map bytes !!!!!!!!!!");
  RecycleAll();
  // Has to follow RecycleAll, which sets it to false.
  hasTables = true;
  const MetaBuilding* highest = MetaBuilding::LastData();
  // Takes the last row as the highest level, or 100 when the table has no rows.
  MaxCityLevel = highest ? highest->level : 100;
  MapConfig::UpdateMapRowAndCol(1500, 1500);
  if (!MapDebugUtils::enabelLocalMode) FindHome();
}

// A coordinate that is missing counts as 0. Without a main city the former home position stays.
void MapSceneGameData::FindHome() {
  if (auto mainCity = GameData::Instance().MapSelfData->Init()) {
    curPlayerX = mainCity->x.value_or(0);
    curPlayerZ = mainCity->y.value_or(0);
  }
}

// Cities

MapCityData* MapSceneGameData::AddSceneCity(const MSceneCityData& cityData) {
  MapCityData* city = MapCityData::Get();
  if (!city) return nullptr;
  // The record is filled before it is entered, since both tables take their keys from it: Id for
  // one, X and Y for the other.
  city->UpdateFrom(cityData);
  _cityDic.Add(city->Id, city);
  _cityIndexDic.Set(IndexOf(*city), city);
  // The city is the main one before its land is told of: who shows the land asks for it.
  const auto& ownMainCity = GameData::Instance().MapSelfData->MainCityData;
  if (ownMainCity && ownMainCity->id == city->Id) MainCityData = city;
  city->TryAddCityBaseLand();
  return city;
}

void MapSceneGameData::UpdateOrAddSceneCityData(const MSceneCityData& data) {
  if (data.id.value_or("").empty()) {
    return Debug::LogError("UpdateOrAddSceneCityData error sceneCityData.id.value=null,x={0},y={1}",
                           data.x.value_or(0), data.y.value_or(0));
  }
  if (!data.ownerType || !data.ownerId || !data.x || !data.y)
    return Debug::LogError("The city {0} comes without its owner or its place", *data.id);
  MapCityData* city = GetCityDataById(*data.id);
  if (!city) {
    AddSceneCity(data);
    return;
  }
  // The city may have moved, so its index entry goes while X and Y still hold the old place. If it
  // moves from 10,10 to 20,10, the entry for 10,10 is removed, then the one for 20,10 is set;
  // after the update the old index could no longer be worked out.
  RemoveRecord(_cityIndexDic, IndexOf(*city), city);
  city->UpdateFrom(data);
  _cityIndexDic.Set(IndexOf(*city), city);
}

// Changes a known city only. For an unknown id it makes nothing and returns null.
MapCityData* MapSceneGameData::UpdateSceneCity(const GcSceneCityUpdate& sceneCity) {
  MapCityData* city = GetCityDataById(sceneCity.cityId);
  if (city) city->UpdateFromSceneCity(sceneCity);
  return city;
}

std::optional<int64_t> MapSceneGameData::DoDeleteCity(const std::string& cityId) {
  MapCityData* city = GetCityDataById(cityId);
  if (!city) return std::nullopt;
  // Read now, because the record goes back to the pool in the next step.
  int64_t ownerId = city->OwnerId;
  InternalDeleteCityData(*city);
  return ownerId;
}

void MapSceneGameData::InternalDeleteCityData(MapCityData& city) {
  // Both entries go before Recycle, as their keys are read from the record itself.
  _cityDic.Remove(city.Id);
  RemoveRecord(_cityIndexDic, IndexOf(city), &city);
  MapCityData::Recycle(&city);
}

MapCityData* MapSceneGameData::GetCityData(int32_t centerGridX, int32_t centerGridZ) const {
  return GetCityDataByIndex(MapUtils::GetIndexFromGrid(centerGridX, centerGridZ));
}

bool MapSceneGameData::CheckIsSelfCityByCenterPos(int32_t gridX, int32_t gridZ) const {
  return MainCityData && MainCityData->X == gridX && MainCityData->Y == gridZ;
}

// Lands and events

void MapSceneGameData::UpdateLandNode(const MSceneLandData& node) {
  // A known land is updated in place. An unknown one becomes a record only if it isn't unowned,
  // its city is known and its tile has no land yet. If it names a city that isn't known, what was
  // told is kept for later: owner 5 with unknown city "c1" waits, while a plain land with owner 0
  // is dropped.
  if (!node.id || !node.x || !node.y || !node.ownerId || !node.type)
    return MapDebugUtils::DebugLogError("UpdateNode failed MSceneLandData is null");
  if (MapLandNodeData* land = GetMapLandTileDataById(*node.id)) {
    land->UpdateFrom(node);
    return OnLandDataChange(land, MapSceneDataChangeType::Update);
  }
  // Owner 0 alone isn't enough: a node of another type than Land goes on even without an owner.
  bool isUnowned = *node.type == static_cast<int32_t>(MapNodeDataType::Land) && *node.ownerId == 0;
  int32_t index = MapUtils::GetIndexFromGrid(*node.x, *node.y);
  const std::string cityId = node.cityId.value_or("");
  MapCityData* city = GetCityDataById(cityId);
  // What was kept earlier under this id goes first, so nothing outdated stays behind when the land
  // has lost its owner or its city has come.
  landsWithoutCity.Remove(*node.id);
  if (!isUnowned && !city && !cityId.empty()) landsWithoutCity.Set(*node.id, Schema::New(node));
  if (isUnowned || !city || GetMapLandDataByIndex(index)) return;
  MapLandNodeData* land = MapTileDataFactory::CreateLandData(node);
  if (!land) return;
  // Bound before it is added: AddMapTileData announces the land, and whoever hears of it can
  // already find it in its city's list.
  land->BindToCity(city);
  AddMapTileData(land, index);
}

std::vector<MapSceneGameData::ToldLand> MapSceneGameData::TakeLandsOf(const std::string& cityId) {
  // Collects first and removes afterwards, so the table doesn't change while it is being walked.
  // Each land is handed out once; the caller has to do something with it or it is forgotten.
  std::vector<ToldLand> lands;
  for (const auto& [id, land] : landsWithoutCity)
    if (land->cityId == cityId) lands.push_back(land);
  for (const ToldLand& land : lands) landsWithoutCity.Remove(*land->id);
  return lands;
}

MapLandNodeData* MapSceneGameData::UpdateSceneLand(const GcSceneLandUpdate& sceneLand) {
  MapLandNodeData* land = GetMapLandTileDataById(sceneLand.landId);
  if (!land) return nullptr;
  land->UpdateFromSceneLand(sceneLand);
  // Announced after the update, so listeners read the new values. A land without a record is not
  // created here.
  OnLandDataChange(land, MapSceneDataChangeType::Update);
  return land;
}

// True only when a new record was made. An update of a known event, a refused message and an empty
// pool all give false.
bool MapSceneGameData::UpdateOrAddSceneEvent(const MSceneEventData& node) {
  if (!node.id || !node.x || !node.y || !node.metaId || !node.npcMetaId) {
    Debug::LogError("An event comes without its id, place, kind or guard");
    return false;
  }
  if (MapEventNodeData* event = GetMapEventTileDataById(*node.id)) {
    event->UpdateData(node);
    return false;
  }
  int32_t index = MapUtils::GetIndexFromGrid(*node.x, *node.y);
  // A tile holds one event. The one already there stays, and the newcomer is refused before a
  // record is taken from the pool.
  if (GetMapEventTileDataByIndex(index)) {
    Debug::LogError("The event {0} comes to a tile that has one", *node.id);
    return false;
  }
  MapEventNodeData* event = MapTileDataFactory::CreateEventData(node);
  if (event) AddMapTileData(event, index);
  return event != nullptr;
}

void MapSceneGameData::AddMapTileData(IMapTileData* data, int32_t index) {
  // InitMapData opens the store and RecycleAll closes it; in between a tile can be added.
  if (!hasTables) {
    return MapDebugUtils::DebugLogError(
        "MapGameData AddMapLandData tileIdKeyTable is null!!!!!!!!!!!!!!!!!!!!!!");
  }
  if (!data || data->Id().empty())
    return Debug::LogError("MapGameData AddMapTileData data.Id.IsNullOrEmpty()！");
  // The first record under an id stays, and so does the first under an index. A land is announced
  // as added only if its tile was free.
  if (!_tileIdKeyTable.Get(data->Id())) _tileIdKeyTable.Set(data->Id(), data);
  if (auto* land = dynamic_cast<MapLandNodeData*>(data)) {
    if (GetMapLandDataByIndex(index)) return;
    _mapLandIndexDic.Set(index, land);
    OnLandDataChange(land, MapSceneDataChangeType::Add);
  } else if (auto* event = dynamic_cast<MapEventNodeData*>(data)) {
    if (!GetMapEventTileDataByIndex(index)) _eventDataDic.Set(index, event);
  }
}

void MapSceneGameData::DoRemoveTileData(IMapTileData* data) {
  if (!data) return Debug::LogError("Remove Grid Failed, Grid Index {0}", -1);
  if (_tileIdKeyTable.Get(data->Id()) == data) _tileIdKeyTable.Remove(data->Id());
  if (auto* land = dynamic_cast<MapLandNodeData*>(data)) {
    // The land leaves both tables before the announcement, so a listener that looks it up by id or
    // index finds none, though the record it is given can still be read.
    RemoveRecord(_mapLandIndexDic, IndexOf(*land), land);
    // Whoever takes the land off the map reads its record now: afterwards it is gone.
    OnLandDataChange(land, MapSceneDataChangeType::Del);
    // Unbinding comes before Recycle, because it needs the land's CityId, and the city would
    // otherwise go on listing a record that is back in the pool.
    land->UnbindFromCity();
    MapLandNodeData::Recycle(land);
  } else if (auto* event = dynamic_cast<MapEventNodeData*>(data)) {
    RemoveRecord(_eventDataDic, IndexOf(*event), event);
    MapEventNodeData::Recycle(event);
  }
}

void MapSceneGameData::OnLeaveEyeshot(const GcLeaveEyeshot& leaveEyeshot) {
  // The type comes as a plain number. Kinds other than land, event and city are ignored.
  switch (static_cast<MapNodeDataType>(leaveEyeshot.type)) {
    case MapNodeDataType::Land:
      // The land may be only waiting for its city, without a record. If it stayed here,
      // TakeLandsOf could later hand out a land that has left the view.
      landsWithoutCity.Remove(leaveEyeshot.id);
      if (auto* land = GetMapLandTileDataById(leaveEyeshot.id)) DoRemoveTileData(land);
      break;
    case MapNodeDataType::Event:
      if (auto* event = GetMapEventTileDataById(leaveEyeshot.id)) DoRemoveTileData(event);
      break;
    case MapNodeDataType::City:
      DoDeleteCity(leaveEyeshot.id);
      break;
    default:
      break;
  }
}

MapLandNodeData* MapSceneGameData::GetMapLandTileDataById(const std::string& id) const {
  // One id table serves lands and events alike, so the cast turns an event's id into null here.
  return dynamic_cast<MapLandNodeData*>(GetMapTileData(id));
}

MapLandNodeData* MapSceneGameData::GetMapLandTileDataByPos(int32_t x, int32_t y) const {
  return GetMapLandDataByIndex(MapUtils::GetIndexFromGrid(x, y));
}

MapEventNodeData* MapSceneGameData::GetMapEventTileDataById(const std::string& id) const {
  return dynamic_cast<MapEventNodeData*>(GetMapTileData(id));
}

MapEventNodeData* MapSceneGameData::GetMapEventTileDataByPos(int32_t x, int32_t y) const {
  return GetMapEventTileDataByIndex(MapUtils::GetIndexFromGrid(x, y));
}

// Around a tile

std::vector<MapLandNodeData*> MapSceneGameData::GetAroundLandNodes(int32_t checkX, int32_t checkZ) const {
  // Looks only at the four tiles that share a side: for 10,10 these are 9,10, then 10,9, 10,11 and
  // 11,10. Tiles without a land record are left out, so the list may be empty.
  std::vector<MapLandNodeData*> lands;
  for (Vector2Int side : {Vector2Int(-1, 0), Vector2Int(0, -1), Vector2Int(0, 1), Vector2Int(1, 0)})
    if (auto* land = GetMapLandTileDataByPos(checkX + side.x, checkZ + side.y)) lands.push_back(land);
  return lands;
}

std::vector<MapLandNodeData*> MapSceneGameData::GetMainCityAroundLandNodes() const {
  if (!MainCityData) return {};
  return GetAroundLandNodes(MainCityData->X, MainCityData->Y);
}

MapLandNodeData* MapSceneGameData::RandomMainCityAroundLandNode() const {
  auto lands = GetMainCityAroundLandNodes();
  return lands.empty() ? nullptr : lands[Engine::Chance().Index(static_cast<int32_t>(lands.size()))];
}

Vector2Int MapSceneGameData::RandomMainCityAroundLandNodesPos() const {
  if (!MainCityData) return {0, 0};
  int32_t place = Engine::Chance().Index(8);
  // The draw of 0 to 7 skips 4, the middle of a three by three block. A draw of 4 becomes 5, which
  // gives the offsets 5 / 3 - 1 = 0 and 5 % 3 - 1 = 1; a draw of 7 becomes 8 and gives 1 and 1.
  if (place >= 4) place++;  // not the middle one of the nine
  return {curPlayerX + place / 3 - 1, curPlayerZ + place % 3 - 1};
}

// True means that the callback ended the walk or that the tile has no index; false means that the
// walk ran to its end. The callback gets the neighbour's index, the land there and the land in the
// centre, and either land may be null.
bool MapSceneGameData::GetSelfAllTileData(int32_t x, int32_t y, const AroundCallback& callback) const {
  int32_t index = MapUtils::GetIndexFromGrid(x, y);
  if (index < 0) return true;
  MapLandNodeData* center = GetMapLandDataByIndex(index);
  for (AroundTileEnumerator around = VisitAround(x, y); around.MoveNext();)
    if (callback(around.currentIndex(), around.Current(), center)) return true;
  return false;
}

int32_t MapSceneGameData::AroundTileEnumerator::currentIndex() const {
  // Outside the steps 0 to 7 there is no neighbour, and -1 says so.
  if (centerIndex < 0 || loopIndex < 0 || loopIndex >= 8) return -1;
  const Vector2Int center = MapUtils::GetGridFromIndex(centerIndex);
  // Which neighbours a tile has depends on whether its x is even or odd: x = 8 uses the first set
  // of offsets, x = 7 the second.
  const auto& [dx, dz] = ::Frame::Utils::GameCommonUtils::Tile_OFFSET[center.x % 2][loopIndex];
  return MapUtils::GetIndexFromGrid(center.x + dx, center.y + dz);
}

MapLandNodeData* MapSceneGameData::AroundTileEnumerator::Current() const {
  return GameData::Instance().MapSceneData->GetMapLandDataByIndex(currentIndex());
}

// Letting go

namespace {

template <class Key, class Record>
std::vector<Ref<Record>> RecordsOf(const MapSceneGameData::Table<Key, Record>& table) {
  // A list of its own lets the callers remove entries from the table while they go through the
  // records. A record that goes in the meantime leaves an empty Ref, so they test each one before
  // use.
  std::vector<Ref<Record>> records;
  for (const auto& [key, record] : table) records.push_back(record);
  return records;
}

bool IsInside(const Engine::Rect& tiles, int32_t x, int32_t z) {
  return tiles.Contains({static_cast<float>(x), static_cast<float>(z)});
}

}  // namespace

// The player's main city stays wherever the view is. Any other city stays while its middle or one
// of its lands is inside: with the middle just outside, a single land within the view is enough to
// keep it.
bool MapSceneGameData::IsToForget(const MapCityData& city, const Engine::Rect& tiles) const {
  if (MainCityData == &city || IsInside(tiles, city.X, city.Y)) return false;
  return std::ranges::none_of(city.AllLandDic, [&](const auto& entry) {
    const Ref<MapLandNodeData>& land = entry.value;
    return land && IsInside(tiles, land->x, land->y);
  });
}

bool MapSceneGameData::IsToForget(const IMapTileData& tile, const Engine::Rect& tiles) const {
  if (IsInside(tiles, tile.TilePosX(), tile.TilePosZ())) return false;
  const auto* land = dynamic_cast<const MapLandNodeData*>(&tile);
  // Outside the view an event always goes. A land goes only if the player doesn't own it and its
  // city is no longer known.
  return !land || (!land->IsSelf() && !land->CityData());
}

void MapSceneGameData::ClearSceneNodes(const Engine::Rect& curSceneRect) {
  // Cities go first. A land is kept while its city can be found, so the lands of a city dropped
  // here can go in the second loop of the same call.
  for (const auto& city : RecordsOf(_cityDic))
    if (city && IsToForget(*city, curSceneRect)) InternalDeleteCityData(*city);
  for (const auto& tile : RecordsOf(_tileIdKeyTable))
    if (tile && IsToForget(*tile, curSceneRect)) DoRemoveTileData(tile);
}

// Does the work of ClearSceneNodes with one removal per frame: 30 records to forget take 30
// frames, while those that stay cost no wait. The rectangle is passed by value because the routine
// outlives the call that started it.
Engine::Routine MapSceneGameData::FrameClearSceneNodes(Engine::Rect curSceneRect) {
  // What comes while this runs is left for the next time; what goes reads as none.
  for (const auto& city : RecordsOf(_cityDic)) {
    // Asked again at each record's turn, since its city, owner or lands may have changed during
    // the waits.
    if (!city || !IsToForget(*city, curSceneRect)) continue;
    InternalDeleteCityData(*city);
    co_await Engine::EndOfFrame();
  }
  for (const auto& tile : RecordsOf(_tileIdKeyTable)) {
    if (!tile || !IsToForget(*tile, curSceneRect)) continue;
    DoRemoveTileData(tile);
    co_await Engine::EndOfFrame();
  }
}

void MapSceneGameData::RecycleAll() {
  for (const auto& tile : RecordsOf(_tileIdKeyTable)) {
    // Lands go back without an announcement and without being unbound, as their cities are
    // recycled right after them.
    if (auto* land = dynamic_cast<MapLandNodeData*>(tile.Get())) MapLandNodeData::Recycle(land);
    if (auto* event = dynamic_cast<MapEventNodeData*>(tile.Get())) MapEventNodeData::Recycle(event);
  }
  for (const auto& city : RecordsOf(_cityDic)) MapCityData::Recycle(city);
  _tileIdKeyTable.Clear();
  _mapLandIndexDic.Clear();
  _eventDataDic.Clear();
  _cityDic.Clear();
  _cityIndexDic.Clear();
  _cityHaveLandDespoilTable.clear();
  landsWithoutCity.Clear();
  mapBlocks.clear();
  // From here on AddMapTileData refuses tiles until InitMapData has run again.
  hasTables = false;
}

int32_t MapSceneGameData::HonorPoint() const { return GameData::Instance().MapSelfData->HonorPoint(); }

void MapSceneGameData::Dispose() {
  RecycleAll();
  // RecycleAll leaves the map's own data in place for another InitMapData; once it is cleared
  // here, InitMapData only logs an error until it is filled again.
  _mapData.clear();
}

}  // namespace HotFix_Project
