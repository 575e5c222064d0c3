/*
 * Fills the pooled records of lands and events from what the server tells, and answers questions
 * that depend on the scene's other records. A land keeps only the id of its city and looks the
 * record up through Scene() on every call, so it has no city once the scene has dropped that one.
 * Binding keeps both sides in step: the land leaves its old city's list, takes the new id and
 * enters the new list. Fields set through SetAndAddChange are noted as changes; the rest are
 * written without a note.
 */
#include "map/data/MapNodeData.h"

#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/map.h"
#include "schema/records.h"

namespace HotFix_Project {

using Game::Protocols::GcSceneLandUpdate;
using Game::Protocols::MSceneEventData;
using Game::Protocols::MSceneLandData;

const BaseMeta* MapNodeDataBase::TableMeta() {
  if (!tableMeta) tableMeta = GetMeta(metaId);
  return tableMeta;
}

void MapNodeDataBase::SetCell(int32_t newX, int32_t newY) {
  x = newX;
  y = newY;
  // tileRect starts at worldPos, so the position has to be worked out first.
  worldPos = MapUtils::GridPosToWorldPos(x, y, true);
  tileRect = {worldPos.x, worldPos.z, MapConfig::tileSize, MapConfig::tileSize};
}

// Lands

MapLandNodeData* MapLandNodeData::Get() {
  return MapObjPool::GetMapObj<MapLandNodeData>(MapObjPoolType::LandData);
}

void MapLandNodeData::Recycle(MapLandNodeData* data) {
  MapObjPool::RecycleMapObj(data, MapObjPoolType::LandData);
}

// The five fields read with value() must be there; UpdateLandNode checks them before it calls. The
// other three keep their old value when the message leaves them out.
void MapLandNodeData::UpdateFrom(const MSceneLandData& data) {
  if (data.armyId) SetAndAddChange(*data.armyId, armyId, "armyId");
  if (data.allianceId) AllianceId = *data.allianceId;
  if (data.cityId) CityId = *data.cityId;
  UpdateData(data.id.value(), data.x.value(), data.y.value(), data.ownerId.value(),
             static_cast<MapNodeDataType>(data.type.value()));
}

void MapLandNodeData::UpdateFrom(MapCityData& city) {
  CityId = city.Id;
  // The middle tile gets an id put together here: owner 7 and city "c12" give "7c12".
  UpdateData(Engine::ToText(city.OwnerId) + city.Id, city.X, city.Y, city.OwnerId, MapNodeDataType::Land);
  BindToCity(&city);
}

void MapLandNodeData::UpdateData(const std::string& newId, int32_t newX, int32_t newY, int64_t newOwnerId,
                                 MapNodeDataType newType) {
  id = newId;
  SetCell(newX, newY);
  nodeDataType = newType;
  ownerId = newOwnerId;
}

void MapLandNodeData::UpdateFromSceneLand(const GcSceneLandUpdate& data) {
  SetAndAddChange(data.armyId, armyId, "armyId");
  SetAndAddChange(data.ownerId, ownerId, "ownerId");
  // Binding comes before CityId is overwritten below, because the old city is found by the old id.
  if (!data.cityId.empty() && data.cityId != CityId) BindToCity(Scene().GetCityDataById(data.cityId));
  CityId = data.cityId;
  AllianceId = data.allianceId;
}

void MapLandNodeData::UpdateOwnerId(int64_t newOwnerId, const std::string& newAllianceId) {
  ownerId = newOwnerId;
  AllianceId = newAllianceId;
}

void MapLandNodeData::BindToCity(MapCityData* cityData) {
  // Without a city the land stays where it is bound; the old binding is given up only when a new
  // one follows.
  if (!cityData) return;
  UnbindFromCity();
  CityId = cityData->Id;
  cityData->AddLand(this);
}

void MapLandNodeData::UnbindFromCity() {
  if (MapCityData* city = CityData()) city->RemoveLand(this);
}

MapCityData* MapLandNodeData::CityData() const { return Scene().GetCityDataById(CityId); }

MapEventNodeData* MapLandNodeData::EventNodeData() const { return Scene().GetMapEventTileDataByPos(x, y); }

bool MapLandNodeData::IsSelf() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  return player && player->id == ownerId;
}

// A land on the city's own middle counts even without the flag: with a city at 12,30 the land at
// 12,30 is base, the one at 12,31 only if flagged.
bool MapLandNodeData::IsCityBase() const {
  if (IsLandCityBase) return true;
  const MapCityData* city = CityData();
  return city && city->X == x && city->Y == y;
}

// The city decides here, not ownerId. A land whose city isn't known reads as ENEMY even if the
// player holds it, which is why IsSelfOrFriend asks IsSelf first.
MapNodeRelation MapLandNodeData::Relation() const {
  const MapCityData* city = CityData();
  if (!city) return MapNodeRelation::ENEMY;
  if (city->IsSelf()) return MapNodeRelation::SELF;
  return city->IsFriend() ? MapNodeRelation::FRIEND : MapNodeRelation::ENEMY;
}

const BaseMeta* MapLandNodeData::GetMeta(int32_t row) const { return MetaBuilding::Get(row); }

// Events

MapEventNodeData* MapEventNodeData::Get() {
  return MapObjPool::GetMapObj<MapEventNodeData>(MapObjPoolType::EventData);
}

void MapEventNodeData::Recycle(MapEventNodeData* data) {
  MapObjPool::RecycleMapObj(data, MapObjPoolType::EventData);
}

// Needs all five fields, which UpdateOrAddSceneEvent checks beforehand.
void MapEventNodeData::UpdateData(const MSceneEventData& eventData) {
  NpcMetaId = eventData.npcMetaId.value();
  SetCell(eventData.x.value(), eventData.y.value());
  id = eventData.id.value();
  SetAndAddChange(eventData.metaId.value(), metaId, "eventMetaId");
}

const BaseMeta* MapEventNodeData::GetMeta(int32_t row) const {
  const MetaNodeEvent* meta = MetaNodeEvent::Get(row);
  if (!meta) Debug::LogError("not find MetaNodeEvent by metaId=={0}", row);
  return meta;
}

// Armies

MapArmyNodeData* MapArmyNodeData::Get() {
  return MapObjPool::GetMapObj<MapArmyNodeData>(MapObjPoolType::ArmyData);
}

void MapArmyNodeData::Recycle(MapArmyNodeData* data) {
  MapObjPool::RecycleMapObj(data, MapObjPoolType::ArmyData);
}

// Making them

MapLandNodeData* MapTileDataFactory::CreateLandData(const MSceneLandData& landData) {
  MapLandNodeData* land = MapLandNodeData::Get();
  // When the pool gives nothing, null is handed on, and the scene's store tests for it.
  if (land) land->UpdateFrom(landData);
  return land;
}

MapEventNodeData* MapTileDataFactory::CreateEventData(const MSceneEventData& eventData) {
  MapEventNodeData* event = MapEventNodeData::Get();
  if (event) event->UpdateData(eventData);
  return event;
}

}  // namespace HotFix_Project
