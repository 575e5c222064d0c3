// What the map's menus and their items are keyed by.
#pragma once

#include <cstdint>

namespace HotFix_Project {

// There are menus for a wild tile, a city, a land and an army.
struct MapPopupMenuType {
  enum : int32_t {
    None = -1,
    Terrain,
    City,
    Building,
    Army,
    Monster,
    Land,
    Campsite,
    Exploit,
    State,
    AllianceBoss,
    BoneTower,
    AllianceState,
    KingWarBuilding,
    WorldBoss,
    BuildingTitle
  };
};

struct MapPopupMenuItemType {
  enum : int32_t {
    Icon,
    Label,
    Texture,
    IconLabel,
    ExpandButton,
    Coordinate,
    CoordinateTo,
    CityTitle,
    CityBaseInfo,
    CityResourceInfo,
    CityStatus,
    CityColonizer,
    FightingCapacity,
    Recon,
    MapTerrainTitle,
    MapLandTitle,
    MapBuildingTitle,
    MapResourceDesc,
    MapTerrainInfo,
    Template,
    ArmyTitle,
    Button,
    MapTerrainExplore,
    MapExploit,
    MapNodeInfo,
    MapReconInfo,
    CityInfo,
    MapCityMilitary,
    MapArmyInfo,
    FightButton,
    RemainTimeLabel,
    MapBoneTowerInfo,
    MapAllianceStateInfo
  };
};

}  // namespace HotFix_Project
