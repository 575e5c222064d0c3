// What stands on a tile of the world map: a land, an event, or nothing that is known. The store of the scene
// (MapSceneGameData) makes and changes these records; renders, menus and panels read them as IMapTileData.
// They come from the map's pool: hold them as Ref<MapLandNodeData>.
#pragma once

#include "map/data/FieldUpdatableData.h"
#include "map/grid/MapConfig.h"
#include "map/menus/MapPopupMenuType.h"
#include "ui/popupmenu/PopupMenuItemData.h"

namespace Game::Meta {
class BaseMeta;
}
namespace Game::Protocols {
struct GcSceneLandUpdate;
struct MSceneEventData;
struct MSceneLandData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapCityData;
class MapEventNodeData;

// Between the player and who holds a tile.
enum class MapNodeRelation : int32_t { NONE, FRIEND, ENEMY, SELF, NPC };

enum class MapNodeDataType : int32_t { BLANK, Land, Event, City, Army, Route, Player = 99 };

class IMapTileData : public FieldUpdatableData, public IPopupMenuData {
 public:
  virtual int32_t TilePosX() const = 0;
  virtual int32_t TilePosZ() const = 0;
  virtual MapNodeDataType NodeDataType() const = 0;
  virtual const std::string& Id() const = 0;
  virtual const Game::Meta::BaseMeta* TableMeta() { return nullptr; }  // its row of configuration, or none
  virtual MapNodeRelation Relation() const { return MapNodeRelation::NONE; }
  virtual bool ShouldBattle() const { return false; }  // a tap on it leads to a fight
  virtual void UpdateFrom(const Game::Protocols::MSceneLandData&) {}
};

class MapNodeDataBase : public IMapTileData {
 public:
  std::string id;
  int32_t x = 0, y = 0;  // the tile's row and column
  int32_t metaId = 0;
  Engine::Vector3 worldPos{0};  // the tile's middle
  Engine::Rect tileRect;        // from there on, over one tile's width

  int32_t TilePosX() const override { return x; }
  int32_t TilePosZ() const override { return y; }
  const std::string& Id() const override { return id; }
  const Game::Meta::BaseMeta* TableMeta() override;  // looked up once

 protected:
  void SetCell(int32_t newX, int32_t newY);
  virtual const Game::Meta::BaseMeta* GetMeta(int32_t metaId) const = 0;

 private:
  const Game::Meta::BaseMeta* tableMeta = nullptr;
};

// A land: it can be owned, belong to a city, and have an army on it. Observers hear "armyId" and "ownerId".
class MapLandNodeData : public MapNodeDataBase {
 public:
  MapNodeDataType nodeDataType = MapNodeDataType::BLANK;  // as the server says
  bool IsLandCityBase = false;                            // part of a city's own ground
  std::string CityId, AllianceId;                         // the owner's; empty for none

  static MapLandNodeData* Get();
  static void Recycle(MapLandNodeData* data);

  // The player who holds it. 0 is nobody, and the player of a map without a server.
  int64_t OwnerId() const { return ownerId; }
  const std::string& ArmyId() const { return armyId; }  // empty when none is there or on its way

  void UpdateFrom(const Game::Protocols::MSceneLandData& data) override;
  void UpdateFrom(MapCityData& city);  // becomes the city's middle
  void UpdateData(const std::string& id, int32_t x, int32_t y, int64_t ownerId, MapNodeDataType nodeDataType);
  void UpdateFromSceneLand(const Game::Protocols::GcSceneLandUpdate& data);
  void UpdateOwnerId(int64_t ownerId, const std::string& allianceId);

  void BindToCity(MapCityData* cityData);  // none is ignored
  void UnbindFromCity();
  MapCityData* CityData() const;            // or none
  MapEventNodeData* EventNodeData() const;  // on the same tile, or none

  bool IsSelf() const;  // the player's
  bool IsCityBase() const;
  bool IsCityBaseExtraLand() const { return !IsCityBase(); }
  bool IsSelfOrFriend() const { return IsSelf() || Relation() == MapNodeRelation::FRIEND; }

  MapNodeDataType NodeDataType() const override { return nodeDataType; }
  MapNodeRelation Relation() const override;  // goes by its city
  int32_t MenuType() const override { return IsCityBase() ? MapPopupMenuType::City : MapPopupMenuType::Land; }

 protected:
  const Game::Meta::BaseMeta* GetMeta(int32_t metaId) const override;

 private:
  int64_t ownerId = 0;
  std::string armyId;
};

// A monster, a treasure and the like. Observers hear "eventMetaId".
class MapEventNodeData : public MapNodeDataBase {
 public:
  int32_t NpcMetaId = 0;  // who guards it

  static MapEventNodeData* Get();
  static void Recycle(MapEventNodeData* data);
  void UpdateData(const Game::Protocols::MSceneEventData& eventData);

  MapNodeDataType NodeDataType() const override { return MapNodeDataType::Event; }
  MapNodeRelation Relation() const override { return MapNodeRelation::SELF; }
  int32_t MenuType() const override { return MapPopupMenuType::Terrain; }

 protected:
  const Game::Meta::BaseMeta* GetMeta(int32_t metaId) const override;
};

// Stands for a tile of which there is no record, when a person taps it or an effect marks it.
class MapFakeNodeData : public IMapTileData {
 public:
  std::string id;
  int32_t x = 0, y = 0;

  int32_t TilePosX() const override { return x; }
  int32_t TilePosZ() const override { return y; }
  const std::string& Id() const override { return id; }
  MapNodeDataType NodeDataType() const override { return MapNodeDataType::BLANK; }
  int32_t MenuType() const override { return MapPopupMenuType::Terrain; }
};

// An army that was tapped.
class MapArmyNodeData : public MapObjPoolClass, public IPopupMenuData {
 public:
  std::string Id, armyID;
  int32_t endX = 0, endY = 0;  // the tile it marches to
  float speed = 0, x = 0, y = 0;
  std::string ownerName, head, country;
  int64_t startTime = 0, totalTime = 0;  // of its march
  static constexpr MapNodeDataType type = MapNodeDataType::Army;
  static constexpr bool IsSelf = true;

  static MapArmyNodeData* Get();
  static void Recycle(MapArmyNodeData* data);
  int32_t MenuType() const override { return MapPopupMenuType::Army; }
};

struct MapTileDataFactory {
  static MapLandNodeData* CreateLandData(const Game::Protocols::MSceneLandData& landData);
  static MapEventNodeData* CreateEventData(const Game::Protocols::MSceneEventData& eventData);
};

}  // namespace HotFix_Project
