/*
 * Lays out the island around the player's city, takes the orders to attack and turns won tiles
 * into the city's lands. Init places the scenery, sorts its markers into blocked tiles and
 * resource tiles, and then walks the rings of allLandClockwisePos, pairing positions with table
 * rows. Later calls look tiles up by grid index in what was filled there, so Init has to come
 * first. OccupiedLandSuccess moves _landMode from Auto to Initiative; until then AttackTargetLand
 * and FindAttackLandPath turn the player away.
 */
#include "offline/island/SMapController.h"

#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapResTypeCom.h"
#include "map/draw/MapSceneLandController.h"
#include "map/grid/MapGrid.h"
#include "map/grid/MapUtils.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/actors/TargetUtils.h"
#include "offline/guide/GuideSwitch.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/records.h"

namespace HotFix_Project::VQD {

using Engine::Object, Engine::Vector2, Engine::Vector2Int, Engine::Vector3, std::string;

namespace {

constexpr int32_t landMetaId = 3001;
constexpr int32_t startingCityBaseLands = 8;  // those around the city belong to it

string TextOf(Vector2Int pos) { return Engine::Format("({0}, {1})", {pos.x, pos.y}); }

}  // namespace

// LoadMap reads mainCityPos and mapCityData, and moves curTargetLandListIndex past saved lands, so
// all three are set before it. The mode is chosen last, because LandCount has to include the
// initial and saved lands which LoadMap adds to the city.
void SMapController::Init(MapCityData* city) {
  SGameConfig::Init();
  TargetUtils::curTargetLandListIndex = *SGameConfig::initialTerritory;
  mainCityPos = {city->X, city->Y};
  mainCityWorldPos = MapUtils::GridPosToWorldPos(city->X, city->Y, true);
  mapCityData = city;
  InitMap(city->X, city->Y);
  LoadMap();
  TargetUtils::StartFindTargetLand();
  bool isPlayersTurn = city->LandCount() >= SGameConfig::autoAttackLimit || GuideSwitch::guideTest();
  _landMode = isPlayersTurn ? MapOccupiedLandMode::Initiative : MapOccupiedLandMode::Auto;
}

void SMapController::Dispose() {
  unlocking.Stop();
  TargetUtils::StopFindTargetLand();
  allLandClockwisePos.clear();
  landNpcDic.clear();
}

SMapController::Region SMapController::IslandRegion() const {
  return {mainCityPos - SPlayerData::mapRangeMin, mainCityPos + SPlayerData::mapRangeMax};
}

void SMapController::InitMap(int32_t x, int32_t y) {
  if (map) return;
  if (Object* camera = MapManager::Instance().cameraCtrl->CameraTran()) {
    map = &camera->GetOrAdd<MapGrid>();
    map->estimateType = SGameConfig::isUse8Directions ? EstimateType::Diagonal : EstimateType::Manhattan;
    map->GenerateMap(x, y);
  }
  // The side of a ring is 2 * offset - 1, and rangeSizeMax itself is left out: a value of 5 gives
  // offsets 2, 3 and 4 with sides 3, 5 and 7.
  for (int32_t offset = 2, size = 3; offset < SPlayerData::rangeSizeMax; offset++, size += 2)
    for (Vector2Int pos : MapCityUtils::GetRoundRangeOffset1(x, y, size, offset))
      allLandClockwisePos.push_back(pos);
}

// The scenery moves to the city first, as the markers' places are read from it. CheckMapRange then
// needs the lakes and mountains among the markers.
void SMapController::LoadMap() {
  mapRoot = MapResController::GetMapGameObj(SMapConst::MapRootPath);
  if (mapRoot) {
    mapRoot->SetActive(true);
    mapRoot->SetPosition({mainCityWorldPos.x, mapRoot->Position().y, mainCityWorldPos.z});
  }
  FindResourceMarkers();
  CheckMapRange();
  GenerateLand();
}

// Before the lands are laid out: a land with something on it is no place for a soldier.
void SMapController::FindResourceMarkers() {
  if (!mapRoot) return;
  for (MapResTypeCom* marker : mapRoot->GetAllBelow<MapResTypeCom>()) {
    marker->RefreshPloygon();
    mapResTypeComList.push_back(marker);
    // Lakes and mountains stay in the list alone, to be tested by their outline. Of two markers on
    // one tile, mapResRegion keeps the later.
    if (!IsResourcePoint(marker->type) && marker->type != MapResType::TreasureChest) continue;
    Vector2Int pos = MapUtils::WorldPosToGridPos(marker->object.Position());
    mapResRegion[MapUtils::GetIndexFromGrid(pos)] = marker;
  }
}

// Lakes and mountains can neither be tapped nor crossed.
void SMapController::CheckMapRange() {
  Vector2Int min = -SPlayerData::mapRangeMin, max = SPlayerData::mapRangeMax;
  for (int32_t x = min.x; x <= max.x; x++) {
    for (int32_t y = min.y; y <= max.y; y++) {
      if (x == 0 && y == 0) continue;
      Vector2Int pos = mainCityPos + Vector2Int(x, y);
      Vector3 center = MapUtils::GridPosToWorldPos(pos.x, pos.y, true);
      // The middle of the tile decides: one whose edge reaches into a lake stays open as long as
      // its centre is dry.
      if (CheckCanClick(Vector2(center.x, center.z))) continue;
      int32_t index = MapUtils::GetIndexFromGrid(pos);
      noClickRegion.insert(index);
      if (map) map->UpdateNodeState(index, true);
    }
  }
}

// Gives each position on the island the next table row, until the rows run out. A position outside
// uses up neither a row nor a list index. Blocked tiles are not left out, so a land in a lake
// takes a row, too.
void SMapController::GenerateLand() {
  const Region region = IslandRegion();
  const auto rows = MetaDemo_Npc::GetAll();
  const auto& savedLands = SimulationDataCenter::Instance().playerGameData->playerCacheData.landList;
  int32_t initLandCount = SGameConfig::initialTerritory;
  Debug::Log("GenerateLand initLandCount=============={0}, landMetaList.Count={1},{2},{3}", initLandCount,
             rows.size(), TextOf(region.min), TextOf(region.max));

  int32_t listIndex = 0;
  for (Vector2Int pos : allLandClockwisePos) {
    if (listIndex >= static_cast<int32_t>(rows.size())) break;
    if (!region.Contains(pos)) continue;
    const int32_t index = MapUtils::GetIndexFromGrid(pos);
    const MetaDemo_Npc& row = rows[listIndex];
    landNpcDic[index] = &row;

    // With an initialTerritory of 10, the list indices 0 to 9 become the player's; 0 to 7 are
    // marked as the city's base as well, 8 and 9 are not.
    if (initLandCount > 0) {
      initLandCount--;
      TestAddLandTile(pos.x, pos.y, true);
      MapLandNodeData* land = Scene().GetMapLandDataByIndex(index);
      if (land && listIndex < startingCityBaseLands) land->IsLandCityBase = true;
    }
    if (savedLands.Contains(Engine::ToText(index))) {
      TestAddLandTile(pos.x, pos.y, true);
      // The target starts at initialTerritory and moves over saved lands up to the first gap. From
      // 10, with 10, 11 and 13 saved, it goes to 11 and then 12, and stays there. This relies on
      // listIndex rising in order.
      if (TargetUtils::curTargetLandListIndex == listIndex)
        TargetUtils::curTargetLandListIndex = listIndex + 1;
    }
    TheIsland().actorCtrl->AddNpcLand(listIndex, index, pos, row);
    listIndex++;
  }
}

// Answers from the set that CheckMapRange filled, by index alone; a tile outside the tested range
// counts as open.
bool SMapController::CheckCanClick(int32_t index, Vector2Int) const { return !noClickRegion.contains(index); }

bool SMapController::CheckCanClick(Vector2 worldPoint) const {
  for (MapResTypeCom* marker : mapResTypeComList)
    if (marker && (marker->type == MapResType::Lake || marker->type == MapResType::Mountain) &&
        marker->Contains(worldPoint))
      return false;
  return true;
}

bool SMapController::CheckHaveNpcMeta(int32_t index) const {
  if (index == MapUtils::GetIndexFromGrid(mainCityPos)) {
    Debug::Log("CheckHaveNpcMeta is main city");
    return true;
  }
  return landNpcDic.contains(index);
}

bool SMapController::IsMapResPoint(int32_t landIndex) const { return mapResRegion.contains(landIndex); }

Vector2Int SMapController::TryGetLandPos(int32_t landListIndex) const {
  if (landListIndex >= 0 && landListIndex < static_cast<int32_t>(allLandClockwisePos.size()))
    return allLandClockwisePos[landListIndex];
  Debug::LogError("not find LandPos by landListIndex={0},allLandClockwisePos.Count={1}", landListIndex,
                  allLandClockwisePos.size());
  return {0, 0};
}

void SMapController::TestAddLandTile(int32_t newX, int32_t newY, bool isSelf) {
  const int32_t index = MapUtils::GetIndexFromGrid(newX, newY);
  if (MapLandNodeData* known = Scene().GetMapLandDataByIndex(index)) {
    known->CityId.clear();
    if (auto* lands = MapManager::Instance().sceneLandCtrl) lands->TryRefreshLand(known);
    return;
  }
  Game::Protocols::MSceneLandData record;
  record.id = Engine::ToText(index);
  record.cityId = isSelf ? mapCityData->Id : "";
  record.ownerId = mapCityData->OwnerId;
  record.x = newX;
  record.y = newY;
  record.type = static_cast<int32_t>(MapNodeDataType::Land);
  record.metaId = landMetaId;
  MapLandNodeData* land = MapLandNodeData::Get();
  land->UpdateFrom(record);
  mapCityData->AddLand(land);
  Scene().AddMapTileData(land, index);
}

void SMapController::OccupiedLandSuccess(NpcLand* npcLand) {
  // The land joins the city before LandCount is read below, so that the conquest which reaches the
  // limit is the one that ends the automatic mode.
  TestAddLandTile(npcLand->landPos.x, npcLand->landPos.y, true);
  npcLand->OccupiedState();
  auto marker = mapResRegion.find(npcLand->index);
  if (marker != mapResRegion.end() && marker->second)
    SaveUtils::AddResPoint(npcLand->index, static_cast<int32_t>(marker->second->type), false);
  // Happens once, as the mode is Initiative afterwards. The mode changes before the guides hear of
  // it, so one that asks LandMode gets the new one. With a limit of 20 they are told of list index
  // 19, the twentieth land.
  if (mapCityData->LandCount() >= SGameConfig::autoAttackLimit &&
      _landMode != MapOccupiedLandMode::Initiative) {
    autoAttackEndNpcLand = npcLand;
    TargetUtils::AutoAttackLandModeFinish();
    _landMode = MapOccupiedLandMode::Initiative;
    Vector2Int next = TryGetLandPos(SGameConfig::autoAttackLimit - 1);
    TheIsland().TellGuides(&PlayerGuide::OnPlayersTurn, MapUtils::GetIndexFromGrid(next));
  }
  TheIsland().TellGuides(&PlayerGuide::OnLandTaken, npcLand->index);
}

// The first check that fails ends the order. An index without a land and a switched-off
// enableMultiArmyMarch end it silently, and a land that is taken already just leaves a log line.
void SMapController::AttackTargetLand(int32_t index) {
  if (_landMode == MapOccupiedLandMode::Auto) return SCommonUtils::Refuse("tipAutoAttack");
  const SActorController& actors = *TheIsland().actorCtrl;
  NpcLand* land = actors.GetNpcLandByIndex(index);
  if (!land) return;
  const int32_t condition = land->landNpcMeta->condition;
  if (SGameConfig::enableCheckSoldierLevel && !actors.HaveSoldierByLevel(condition))
    return SCommonUtils::Refuse("tipVisitCondition", {condition});
  if (!SGameConfig::enableMultiArmyMarch) return;
  if (actors.ArmyMarchCount() >= MetaDemo_Setting::Inst()->marchCountLimit)
    return SCommonUtils::Refuse("tips002");
  if (!land->GetAttackerList().empty()) return SCommonUtils::Refuse("tips001");
  if (land->LandData()) return Debug::Log("npcLand.LandData not null");
  SArmyUtils::InitiativeMarch(land);
}

// Returns the lands without LandData, those still to be taken, in the order of map->path, which
// FindPath fills. An empty list can also mean the automatic mode or a missing grid.
std::vector<NpcLand*> SMapController::FindAttackLandPath(Vector2Int pos) {
  std::vector<NpcLand*> lands;
  if (_landMode == MapOccupiedLandMode::Auto) {
    SCommonUtils::Refuse("tipAutoAttack");
    return lands;
  }
  if (!map) return lands;
  map->FindPath(mainCityPos, pos);
  for (const Node* node : map->path) {
    NpcLand* land = TheIsland().actorCtrl->GetNpcLandByIndex(node->index);
    if (!land) {
      Debug::LogError("SMapController not find NpcLand by pos ={0}", TextOf(node->pos));
    } else if (!land->LandData()) {
      lands.push_back(land);
    }
  }
  return lands;
}

// Takes the positions on the island even where the table had no row. OccupiedLandSuccess is not
// called, so _landMode stays as it is.
void SMapController::TestAllLandUnlock() {
  if (unlocking.IsRunning()) return;
  const Region region = IslandRegion();
  Debug::Log("Delay allPos.Count============={0}", allLandClockwisePos.size());
  Debug::Log("GenerateLand leftTop={0} rightButtom= {1}", TextOf(Vector2Int(region.min.x, region.max.y)),
             TextOf(Vector2Int(region.max.x, region.min.y)));
  std::vector<Vector2Int> lands;
  for (Vector2Int pos : allLandClockwisePos)
    if (region.Contains(pos)) lands.push_back(pos);
  unlocking = RoutineManager::Instance().StartRoutine(UnlockLands(std::move(lands)));
}

// One in each frame.
Engine::Routine SMapController::UnlockLands(std::vector<Vector2Int> lands) {
  // The routine outlives the call that started it, so it owns its list; a reference to the
  // caller's would dangle after the first wait.
  for (Vector2Int pos : lands) {
    TheIsland().mapCtrl->TestAddLandTile(pos.x, pos.y, true);
    co_await Engine::NextFrame();
  }
  Debug::Log("Delay after list.Count======{0}", lands.size());
}

void SMapController::Spawn(int32_t startY, int32_t startX, int32_t endY, int32_t endX) {
  std::vector<Vector2Int> lands = FogBlockUtils::GetFogBlockSub(startY, startX, endY, endX);
  for (Vector2Int pos : lands) TestAddLandTile(pos.x, pos.y, true);
  templist.insert(templist.end(), lands.begin(), lands.end());
  if (Object* cloud = MapResController::BlockEffectCloud()) {
    cloud->SetParent(&MapResController::BlockEffectCloudContainer());
    cloud->SetPosition(MapUtils::GridPosToWorldPos(startX, startY - 4));
  }
  Debug::Log("Spawn one count={0},templist.Count={1}", lands.size(), templist.size());
}

}  // namespace HotFix_Project::VQD
