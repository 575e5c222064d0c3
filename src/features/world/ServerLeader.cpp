#include "features/world/ServerLeader.h"

#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "engine/scene/Timer.h"
#include "features/GameData.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/SoldierGameData.h"
#include "features/guide/GuideManager.h"
#include "features/resources/CurrencyGameData.h"
#include "map/data/MapCityData.h"
#include "map/data/MapEventUtils.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapManager.h"
#include "map/flow/MapServerView.h"
#include "map/menus/MapPopupMenuItems.h"
#include "map/menus/MapPopupMenus.h"
#include "model/PlayerGameInfo.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/records.h"
#include "ui/popupmenu/PopupMenuAsset.h"

namespace HotFix_Project {

void ServerLeader::Init() { MapManager::Instance().Add(std::make_unique<MapServerView>()); }

// A server that never says what is in view leaves the player in the clouds: the link begins anew.
void ServerLeader::Enter() {
  constexpr float patience = 15;
  MapManager::Instance().AskServerForMap();
  Engine::CallAfter(nullptr, patience, [] {
    if (MapManager::Instance().startCloudEffectCtrl) Game::Net::NetworkManager::Instance().Close();
  });
}
void ServerLeader::Begin() { GuideManager::Instance().InitGuideInfo(); }
void ServerLeader::Dispose() {
  if (GuideManager::Exists()) GuideManager::Instance().Stop();
}

bool ServerLeader::TapTile(Engine::Vector2Int cell, int32_t) {
  for (auto kind : {GuideTriggerTypeEnum::GUIDE_CLICK_LAND, GuideTriggerTypeEnum::GUIDE_CLICK_UI})
    GuideManager::Instance().UpdateGuideInfo(cell, kind);
  return false;
}

MapNodeCard ServerLeader::TellNode(IMapTileData& tile) {
  auto* land = dynamic_cast<MapLandNodeData*>(&tile);
  if (!land) return {};
  if (!land->IsCityBase()) return {.head = "flag", .landName = GroundName({land->x, land->y}), .power = "0"};
  const MapCityData* city = land->CityData();
  if (!city) return {.head = "castle"};
  return {.head = "castle",
          .cityName = city->NameWithAllianceAlias(),
          .cityLv = Engine::Format("Lv.{0}", {city->Level()})};
}

std::optional<FightButtonPopupMenuItemWindow::Target> ServerLeader::TellTarget(Engine::Vector2Int tile) {
  MapFakeNodeData place;
  place.x = tile.x;
  place.y = tile.y;
  const auto* guards = MapEventUtils::GetMetaInitialNpcByTileData(&place);
  return FightButtonPopupMenuItemWindow::Target{
      .name = GroundName(tile), .power = guards ? guards->totalPower : 0, .head = guards ? guards->icon : ""};
}

void ServerLeader::Order(const std::string& button, const MapMenuTarget& target) {
  using ID = PopupMenuAsset;
  IMapTileData* tile = target.tile;
  auto* land = dynamic_cast<MapLandNodeData*>(tile);
  const bool isCity = target.type == MapMenuType::City;
  if (tile && button == ID::Attack) ArmyOperateUtils::Attack(*tile);
  if (land && isCity && button == ID::Despoil) ArmyOperateUtils::DespoilCity(*land);
  if (land && !isCity && button == ID::Despoil) ArmyOperateUtils::Despoil(*land);
  if (land && !isCity && button == ID::Camping) ArmyOperateUtils::Camping(*land);
  if (land && !isCity && button == ID::Return) ArmyOperateUtils::Return(*land);
  if (target.army && button == ID::Speedup) ArmyOperateUtils::Speedup(*target.army);
}

PlayerFigures ServerLeader::TellPlayer() {
  const GameData& data = GameData::Instance();
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  return {.power = data.SoldierData->GetSoldierPower(),
          .energy = data.CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_STAMINA),
          .level = player && player->playerInfo ? player->playerInfo->level.value_or(1) : 1,
          .lands = static_cast<int32_t>(data.MapSelfData->LandDataDic.Count())};
}

}  // namespace HotFix_Project
