/*
 * Decides whose side a city of the zoomed-out map is on and derives its name, level, model and
 * colour type from that. The record of the near map is asked first, the list of the player's own
 * cities second. The constructor settles only the alliance; InitCityMsg must run before the name
 * or the look is used, and again when the near map learns more.
 */
#include "map/overview/MapBigCity.h"

#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

MapBigCity::MapBigCity(int32_t posX, int32_t posY, std::string allianceId, bool isMainCity, bool isLeaderCity)
    : PosX(posX),
      PosY(posY),
      AlianceID(std::move(allianceId)),
      IsMainCity(isMainCity),
      IsLeaderCity(isLeaderCity) {
  IsAllyFriend = GetIsAllyFriend();
}

MapCityData* MapBigCity::GetCityData() const {
  return GameData::Instance().MapSceneData->GetCityData(PosX, PosY);
}

const Game::Protocols::MPlayerCityData* MapBigCity::GetOwnData() const {
  for (const auto& [id, own] : GameData::Instance().MapSelfData->GetSelfAllCityData())
    if (own->x == PosX && own->y == PosY) return own.get();
  return nullptr;
}

bool MapBigCity::GetIsMyCity() const {
  if (const MapCityData* city = GetCityData()) return city->IsSelf();
  // The near map forgets what is far from where it was last looked at.
  return GetOwnData();
}

bool MapBigCity::GetIsAllyFriend() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  // An empty id is turned away first, or it could match a player who has no alliance either.
  if (AlianceID.empty() || !player || !player->playerInfo) return false;
  return player->playerInfo->allianceId == AlianceID && !GetIsMyCity();
}

void MapBigCity::InitCityMsg() {
  IsSelf = GetIsMyCity();
  if (const MapCityData* city = GetCityData()) {
    Name = city->Title();
    // Where neither source knows the city, name and level keep what they had.
    Level = city->Level();
  } else if (const auto* own = GetOwnData()) {
    Level = own->level.value_or(0);
  }
  // Comes after the lookup so that an own city's title replaces the one from the near map.
  if (IsSelf) Name = MapCityData::TitleOfOwn(!IsMainCity);
  SetCityAppearance();
}

void MapBigCity::SetCityAppearance() {
  PlanTemplatePath = "Res/Templates/WorldMap/Items/BlockEffect.template";
  if (IsSelf) {
    CityTemplatePath = "Res/Templates/CityRes/build_den_001.template";
    PlanType = PlanColorType::Mine;
  } else if (IsAllyFriend) {
    // A friend's lesser city sets no model path. If the path is still empty, MapBigCityNames gives
    // the city no name.
    if (IsMainCity) CityTemplatePath = "Res/Templates/CityRes/build_high_001.template";
    PlanType = PlanColorType::Friend;
  } else {
    if (IsMainCity && IsLeaderCity) CityTemplatePath = "Res/Templates/CityRes/build_high_002.template";
    PlanType = PlanColorType::Other;
  }
}

Engine::Vector2Int MapBigCity::GetWorldPos() const {
  Engine::Vector3 place = MapUtils::GridPosToWorldPos(PosX, PosY);
  // The y of the result is the scene's z, and fractions are cut off: 12.7 becomes 12.
  return {static_cast<int32_t>(place.x), static_cast<int32_t>(place.z)};
}

}  // namespace HotFix_Project
