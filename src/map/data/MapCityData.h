// A city as the map shows it, with the lands that belong to it. It stands on the middle tile of a block of
// 10 by 10. MapSceneGameData makes and changes these records; observers hear the fields named below.
#pragma once

#include "engine/base/OrderedMap.h"
#include "map/data/FieldUpdatableData.h"

namespace Game::Protocols {
struct GcSceneCityUpdate;
struct MSceneCityData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapLandNodeData;

struct MapCityDataField {
  static constexpr std::string_view HAVE_LAND_DESPOIL = "haveLandDespoil", NAME = "name", LEVEL = "level",
                                    COUNTRY = "country", ALLIANCE_ALIAS = "allianceAlias",
                                    ALLIANCE_ID = "allianceId";
};

class MapCityData : public FieldUpdatableData {
 public:
  std::string Id;
  int32_t X = 0, Y = 0;  // the middle tile's row and column
  int64_t OwnerId = 0;
  int32_t OwnerType = 0;  // 0 for a city that no player holds
  int32_t MetaId = 0;     // MetaInitialCity
  bool IsSub = false;     // not its owner's main city
  bool InAuction = false;
  std::string HeadIcon, AllianceName;  // the owner's

  // By their ids. In the player's own city the middle tile is one of them, MainLand.
  Engine::OrderedMap<std::string, Engine::Ref<MapLandNodeData>> AllLandDic;
  Engine::Ref<MapLandNodeData> MainLand;
  Engine::Event<> OnCityLandCountEvent;

  static MapCityData* Get();
  static void Recycle(MapCityData* data);

  void UpdateFrom(const Game::Protocols::MSceneCityData& sceneCity);
  void UpdateFromSceneCity(const Game::Protocols::GcSceneCityUpdate& sceneCityUpdate);
  void TryAddCityBaseLand();  // the player's own city gets its middle tile as a land

  const std::string& Name() const { return name; }
  void SetName(const std::string& value);
  const std::string& AllianceId() const { return allianceId; }
  void SetAllianceId(const std::string& value);
  const std::string& AllianceAlias() const { return allianceAlias; }
  void SetAllianceAlias(const std::string& value);
  std::string NameWithAllianceAlias() const;  // "[ABC]Stormhold"
  std::string Title() const;                  // what stands over it on the map
  static std::string TitleOfOwn(bool isSub);
  const std::string& Country() const { return countryCode; }
  void SetCountry(const std::string& value);
  std::string FlagPath() const;  // a sprite
  int32_t Level() const { return level; }
  void UpdateLevel(int32_t newLevel);

  bool IsSelf() const;
  bool IsFriend() const;  // of the player's alliance

  void AddLand(MapLandNodeData* land);
  void RemoveLand(MapLandNodeData* land);
  int32_t LandCount() const { return static_cast<int32_t>(AllLandDic.Count()); }

  bool HaveLandDespoil() const;  // one of its lands has been plundered
  void UpdateLandDespoil(bool state);

 private:
  void NotifyLandCountChanged();

  std::string name, allianceId, allianceAlias, countryCode = "CN";
  int32_t level = 0;
  bool haveLandDespoil = false;
};

}  // namespace HotFix_Project
