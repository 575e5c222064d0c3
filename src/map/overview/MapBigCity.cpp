#include "map/overview/MapBigCity.h"

#include "engine/scene/Object.h"
#include "features/GameData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

using Engine::Object;

namespace {

constexpr float modelScale = 10, heightOverGround = 10;
// A block's template covers one tile.
constexpr float areaScale = MapBigCity::blockTiles;
// Areas are seen from far away, and through them the ground.
constexpr float borderAlpha = 0.7f, areaAlpha = 0.3f;

}  // namespace

MapBigCity::MapBigCity(int32_t posX, int32_t posY, std::string allianceId, bool isMainCity, bool isLeaderCity)
    : PosX(posX),
      PosY(posY),
      AlianceID(std::move(allianceId)),
      IsMainCity(isMainCity),
      IsLeaderCity(isLeaderCity) {
  IsAllyFriend = GetIsAllyFriend();
}

MapBigCity::~MapBigCity() {
  if (cityObj) MapResController::RecycleMapGameObj(cityObj, CityTemplatePath);
  if (planObj) MapResController::RecycleMapGameObj(planObj, PlanTemplatePath);
}

MapCityData* MapBigCity::GetCityData() const {
  return GameData::Instance().MapSceneData->GetCityData(PosX, PosY);
}

bool MapBigCity::GetIsMyCity() const {
  const MapCityData* city = GetCityData();
  return city && city->IsSelf();
}

bool MapBigCity::GetIsAllyFriend() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  if (AlianceID.empty() || !player || !player->playerInfo) return false;
  return player->playerInfo->allianceId == AlianceID && !GetIsMyCity();
}

void MapBigCity::InitCityMsg() {
  IsSelf = GetIsMyCity();
  SetCityAppearance();
}

void MapBigCity::SetCityAppearance() {
  PlanTemplatePath = "Res/Templates/WorldMap/Items/BlockEffect.template";
  if (IsSelf) {
    CityTemplatePath = "Res/Templates/CityRes/build_den_001.template";
    PlanType = PlanColorType::Mine;
  } else if (IsAllyFriend) {
    if (IsMainCity) CityTemplatePath = "Res/Templates/CityRes/build_high_001.template";
    PlanType = PlanColorType::Friend;
  } else {
    if (IsMainCity && IsLeaderCity) CityTemplatePath = "Res/Templates/CityRes/build_high_002.template";
    PlanType = PlanColorType::Other;
  }
}

void MapBigCity::CreatEntityCity() {
  if (!planObj) {
    InitCityMsg();
    if (!cityObj) cityObj = CreatObj(CityTemplatePath, modelScale);
    planObj = CreatObj(PlanTemplatePath, areaScale);
  }
  if (LandBlock* area = planObj ? planObj->GetBelow<LandBlock>(true) : nullptr) {
    area->borders = PlanBorders;
    area->color = PlanColor.WithAlpha(borderAlpha);
    if (IsSelf) area->SetRelation(MapNodeRelation::SELF);  // as on the near map, to be found at a glance
    area->fill = PlanColor.WithAlpha(areaAlpha);
  }
  SetObjVisible(true);
}

Object* MapBigCity::CreatObj(const std::string& path, float scale) const {
  Object* object = path.empty() ? nullptr : MapResController::GetMapGameObj(path);
  if (!object) return nullptr;
  object->SetParent(&MapResController::CityBigContainer(), false);
  object->ResetPose();
  object->SetLocalScale(Engine::Vector3(scale));
  Engine::Vector2Int place = GetWorldPos();
  object->SetLocalPosition({place.x, heightOverGround, place.y});
  return object;
}

void MapBigCity::SetObjVisible(bool visible) {
  if (cityObj) cityObj->SetActive(visible);
  if (planObj) planObj->SetActive(visible);
}

Engine::Vector2Int MapBigCity::GetWorldPos() const {
  Engine::Vector3 place = MapUtils::GridPosToWorldPos(PosX, PosY);
  return {static_cast<int32_t>(place.x), static_cast<int32_t>(place.z)};
}

}  // namespace HotFix_Project
