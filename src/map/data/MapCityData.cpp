/*
 * Fills a pooled city record from server messages and lets its observers know which fields became
 * different. UpdateFrom takes the city's full data and UpdateFromSceneCity a later update, and
 * both pass names, alliance and level through setters that report only real changes. Whether the
 * city is the player's own is not stored but found each time by comparing OwnerId with the current
 * player, so the owner has to be set before anything that asks. The record also keeps the city's
 * lands and announces when their number changes.
 */
#include "map/data/MapCityData.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "map/grid/MapUtils.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/map.h"
#include "schema/records.h"

namespace HotFix_Project {

using Game::Protocols::GcSceneCityUpdate;
using Game::Protocols::MPlayerInfoData;
using Game::Protocols::MSceneCityData;

namespace {

// Null while there is no player data or no info in it, so callers test it first.
const MPlayerInfoData* PlayerInfo() {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  return player ? player->playerInfo.get() : nullptr;
}

}  // namespace

MapCityData* MapCityData::Get() { return MapObjPool::GetMapObj<MapCityData>(MapObjPoolType::CityData); }

// Has to name the same pool type that Get takes from.
void MapCityData::Recycle(MapCityData* data) { MapObjPool::RecycleMapObj(data, MapObjPoolType::CityData); }

void MapCityData::UpdateFrom(const MSceneCityData& sceneCity) {
  HeadIcon = sceneCity.headIcon.value_or("");
  // Id, owner and position are required, as value() throws when one is absent; the fields read
  // with value_or get a default instead.
  Id = sceneCity.id.value();
  OwnerType = sceneCity.ownerType.value();
  OwnerId = sceneCity.ownerId.value();
  InAuction = sceneCity.inAuction.value_or(false);
  IsSub = sceneCity.subCity.value_or(false);
  X = sceneCity.x.value();
  Y = sceneCity.y.value();
  if (sceneCity.metaId) {
    MetaId = *sceneCity.metaId;
  } else {
    // The record keeps the MetaId it had, and the rest is still filled in.
    Debug::LogError(" sceneCity.metaId is null");
  }
  SetAllianceId(sceneCity.allianceId.value_or(""));
  std::string name = sceneCity.name.value_or(""), alias = sceneCity.allianceAliasName.value_or("");
  AllianceName = sceneCity.allianceName.value_or("");
  int32_t newLevel = sceneCity.level.value_or(0);
  if (OwnerType == 0) {
    // Nobody's city is named by keys, and its level lies in the terrain.
    name = LocalizationManager::GetContent(name);
    if (!alias.empty()) alias = LocalizationManager::GetContent(alias);
    if (!AllianceName.empty()) AllianceName = LocalizationManager::GetProcessedText(AllianceName);
    // Needs X and Y from above, and replaces the level that the message gave.
    newLevel = Scene().GetMapTileLevel(MapUtils::GetIndexFromGrid(X, Y));
  }
  SetName(name);
  SetAllianceAlias(alias);
  // A player's city without a level quietly counts as 1. Nobody's city passes the terrain's level
  // on as it is, so a 0 there is logged in UpdateLevel.
  UpdateLevel(OwnerType == 0 ? newLevel : std::max(newLevel, 1));
  MapDebugUtils::DebugLog(
      "{0} MSceneCityData！！！！ UpdateFrom "
      "sceneRow={1},sceneCol={2},this.Name={3},this.ownerType={4},this.isSelf={5},this.Id={6} "
      ",this.ownerId={7}",
      OwnerType == 0 ? "NPC" : "Player", X, Y, this->name, OwnerType, IsSelf(), Id, OwnerId);
}

void MapCityData::UpdateFromSceneCity(const GcSceneCityUpdate& update) {
  InAuction = update.inAuction;
  IsSub = update.subCity;
  SetName(update.ownerType == 0 ? LocalizationManager::GetContent(update.name) : update.name);
  OwnerType = update.ownerType;
  OwnerId = update.ownerId;
  UpdateLevel(update.level);
  // Comes after OwnerId is set, because an empty country is filled from the player's own only if
  // IsSelf says so.
  SetCountry(update.country);
  HeadIcon = update.headIcon;
  SetAllianceId(update.allianceId);
  // The land gets the new owner and alliance together, so both are set by now.
  if (MainLand) MainLand->UpdateOwnerId(OwnerId, allianceId);
}

void MapCityData::TryAddCityBaseLand() {
  // A land that is there already is refreshed whoever owns the city; only a new one is kept for
  // the player's own city.
  if (MainLand) return MainLand->UpdateFrom(*this);
  if (!IsSelf()) return;
  MapLandNodeData* land = MapLandNodeData::Get();
  // MainLand stays empty then, so the next call tries again.
  if (!land) return;
  MainLand = land;
  land->UpdateFrom(*this);
  Scene().AddMapTileData(land, MapUtils::GetIndexFromGrid(X, Y));
}

void MapCityData::SetName(const std::string& value) { SetAndAddChange(value, name, MapCityDataField::NAME); }

void MapCityData::SetAllianceId(const std::string& value) {
  SetAndAddChange(value, allianceId, MapCityDataField::ALLIANCE_ID);
}

void MapCityData::SetAllianceAlias(const std::string& value) {
  SetAndAddChange(value, allianceAlias, MapCityDataField::ALLIANCE_ALIAS);
}

std::string MapCityData::NameWithAllianceAlias() const {
  // The alias ABC and the name Rome give "[ABC]Rome".
  return allianceAlias.empty() ? name : LocalizationManager::GetContent("[{0}]{1}", allianceAlias, name);
}

std::string MapCityData::Title() const {
  // The player's own city shows a fixed title in place of its name and alias.
  if (IsSelf()) return TitleOfOwn(IsSub);
  return NameWithAllianceAlias() + (IsSub ? LocalizationManager::GetContent("ViceCity02") : "");
}

std::string MapCityData::TitleOfOwn(bool isSub) {
  return LocalizationManager::GetContent(isSub ? "ViceCity01" : "public2004");
}

void MapCityData::SetCountry(const std::string& value) {
  std::string country = value;
  // The given country comes first, then the player's for his own city, and "CN" when both are
  // empty.
  if (country.empty() && IsSelf() && PlayerInfo()) country = PlayerInfo()->country.value_or("");
  if (country.empty()) country = "CN";
  SetAndAddChange(country, countryCode, MapCityDataField::COUNTRY);
}

std::string MapCityData::FlagPath() const {
  // Asks the player's data first, so the flag of his own city follows them even before countryCode
  // is updated.
  if (IsSelf() && PlayerInfo() && PlayerInfo()->country) return *PlayerInfo()->country;
  return countryCode;
}

void MapCityData::UpdateLevel(int32_t newLevel) {
  if (newLevel == 0) {
    Debug::LogError("MapCityData UpdateLevel error newLevel==0,id={0},x={1},y={2},ownerType={3}", Id, X, Y,
                    OwnerType);
    // Level 0 counts as an error, but the city goes on with 1, so observers are never told of a 0.
    newLevel = 1;
  }
  SetAndAddChange(newLevel, level, MapCityDataField::LEVEL);
}

bool MapCityData::IsSelf() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  // False for every city until the player's data are there.
  return player && player->id == OwnerId;
}

bool MapCityData::IsFriend() const {
  // Without the first test, a city and a player that both have no alliance could pass for friends.
  return !allianceId.empty() && PlayerInfo() && PlayerInfo()->allianceId == allianceId;
}

void MapCityData::AddLand(MapLandNodeData* land) {
  AllLandDic.Set(land->id, land);
  NotifyLandCountChanged();
}

void MapCityData::RemoveLand(MapLandNodeData* land) {
  AllLandDic.Remove(land->id);
  NotifyLandCountChanged();
}

void MapCityData::NotifyLandCountChanged() {
  if (IsSelf()) {
    // The city's own land gives no honour.
    Frame::GameFrame::DispatchEvent(
        ME_HonorPointChange{.honorPoint = LandCount() - 1, .oldHonorPoint = LandCount() - 2});
  }
  // Told for any city, while the honour event above is only for the player's own.
  OnCityLandCountEvent();
}

// Either the record's own flag or the scene's note under the city's id is enough.
bool MapCityData::HaveLandDespoil() const { return haveLandDespoil || Scene().GetCitLandDespoilState(Id); }

void MapCityData::UpdateLandDespoil(bool state) {
  if (state) Scene().AddCitLandDespoilState(Id);
  SetAndAddChange(state, haveLandDespoil, MapCityDataField::HAVE_LAND_DESPOIL);
}

}  // namespace HotFix_Project
