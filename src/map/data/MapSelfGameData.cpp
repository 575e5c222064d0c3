/*
 * Keeps the player's cities and lands in two tables by id and derives the main city and the honour
 * from them. Store files a record with its place turned into a tile of the scene, and SumHonor
 * then works both results out afresh from the whole tables. SelfCityInit doesn't sum, so
 * SelfLandInit or Init has to follow it before the results fit the new cities.
 */
#include "map/data/MapSelfGameData.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "model/DiffEvents.h"
#include "model/GameData.h"
#include "schema/records.h"

namespace HotFix_Project {

namespace {

template <class Holding>
std::shared_ptr<Holding> InScene(std::shared_ptr<Holding> holding) {
  // Writes into the shared record itself, not a copy, so a record must come through here only
  // once: a second pass would convert a tile of the scene as if it were a place in the world. A
  // missing coordinate counts as 0.
  auto cell = MapUtils::WorldGridPosToSceneGridPos(holding->x.value_or(0), holding->y.value_or(0));
  holding->x = cell.x;
  holding->y = cell.y;
  return holding;
}

template <class Meta, class Holding>
int32_t HonorOf(const Holding& holding) {
  const Meta* meta = Meta::Get(holding.metaId.value_or(0));
  return meta ? meta->honor : 0;
}

// A record without an id can't be told from others.
template <class Table, class Holding>
void Store(Table& table, const std::shared_ptr<Holding>& holding) {
  if (holding && holding->id) table.Set(*holding->id, InScene(holding));
}

}  // namespace

void MapSelfGameData::SelfCityInit(const std::vector<City>& cityList) {
  _allCityDataDic.Clear();
  for (const City& city : cityList) Store(_allCityDataDic, city);
}

void MapSelfGameData::SelfLandInit(const std::vector<Land>& landList) {
  LandDataDic.Clear();
  for (const Land& land : landList) Store(LandDataDic, land);
  SumHonor();
}

MapSelfGameData::City MapSelfGameData::Init() {
  SumHonor();
  if (!MainCityData) Debug::LogError("PlayerData.cityModule.cityList not find mainCity Data!!!! ");
  return MainCityData;
}

void MapSelfGameData::OnSelfCityAddOrUpdate(City newCityData) {
  Store(_allCityDataDic, newCityData);
  SumHonor();
}

void MapSelfGameData::OnSelfCityDel(const std::string& cityId) {
  _allCityDataDic.Remove(cityId);
  SumHonor();
}

void MapSelfGameData::OnSelfLandAddOrUpdate(Land newLandData) {
  Store(LandDataDic, newLandData);
  SumHonor();
}

void MapSelfGameData::OnSelfLandDel(const std::string& landId) {
  LandDataDic.Remove(landId);
  SumHonor();
}

void MapSelfGameData::SumHonor() {
  _honorPoint = 0;
  MainCityData = nullptr;
  for (const auto& [id, city] : _allCityDataDic) {
    _honorPoint += HonorOf<MetaInitialCity>(*city);
    // A record that doesn't say counts as a main city; if there are several, the last one visited
    // stays.
    if (!city->subCity.value_or(false)) MainCityData = city;
  }
  for (const auto& [id, land] : LandDataDic) _honorPoint += HonorOf<MetaResource>(*land);
  OldHonorPoint = _honorPoint;
}

void MapSelfGameData::OnCityLvUpdate(const Game::Protocols::EventParam& param) {
  const ME_PlayerCityLevelChange change{.preCityLevel = param.OldValue.As<int32_t>().value_or(0),
                                        .curCityLevel = param.NewValue.As<int32_t>().value_or(0)};
  // The scene's city gets its level before the event goes out, so listeners already find the new
  // one there.
  if (MapCityData* city = GameData::Instance().MapSceneData->MainCityData)
    city->UpdateLevel(change.curCityLevel);
  Frame::GameFrame::DispatchEvent(change);
}

MapSelfGameData::Land MapSelfGameData::GetMapArmyInLand(const std::string& armyId) const {
  if (armyId.empty()) return nullptr;
  for (const auto& [id, land] : LandDataDic)
    if (land->armyId == armyId) return land;
  return nullptr;
}

}  // namespace HotFix_Project
