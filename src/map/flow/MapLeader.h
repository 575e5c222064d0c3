// Who leads the game on the world map: the island of the early game (offline/IslandLeader), or a game server
// (features/world/ServerLeader). The map shows things and takes touches; what these mean is asked here:
//
//   if (!TheMapLeader().TapTile(cell, index)) ShowMenuLogic(cell.x, cell.y, index);
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/input/Picker.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class IMapTileData;
class MapEventNodeData;
class MapLandNodeData;
struct MapMenuTarget;

// What the card of one of the player's tiles says. What is empty isn't shown.
struct MapNodeCard {
  std::string head;                                           // a sprite
  std::string cityName, cityLv, levelUpNeed, levelUpNeedDes;  // a city: lands that its next level takes
  std::string soldierName, soldierLv, landName, power;        // a land
  std::string title;                                          // any other tile
  bool isGold = false;                                        // the power is income
};

// The figures beside the player's portrait.
struct PlayerFigures {
  int64_t power = 0, energy = 0;
  int32_t level = 1;
  std::optional<int32_t> lands;  // none: as many as the city has

  // What he has taken: those that the castle stands on are no conquests.
  int32_t Conquests(int32_t landsOfCity) const {
    constexpr int32_t castle = 9;
    return std::max(lands.value_or(landsOfCity) - castle, 0);
  }
};

// Films that bring energy, on this day.
struct VideoOffer {
  int32_t seen = 0, limit = 0;
};
enum class MainButton : int32_t { WorldMap, Portrait, Lands, Power };

// Behind the buttons on the bar over the player's own city.
class MapCityOrders {
 public:
  virtual ~MapCityOrders() = default;
  virtual int64_t TrainingPrice() const = 0;
  virtual bool CanPay(int64_t price) const = 0;
  virtual bool CheckCanTrain() const = 0;
  // False while the player is led to something else. Where the finger points he may always tap.
  virtual bool IsTapAllowed(bool isPointedAt) const = 0;
  // As STrainController has it.
  virtual bool TrainOneSoldier(float& needTime, int32_t& soldierQueueCount,
                               std::function<void(int32_t soldiersLeft)> callBack) = 0;
  virtual void TryLevelUp() = 0;
};

class MapLeader {
 public:
  virtual ~MapLeader() = default;

  // The map's life, in this order

  virtual void Init() = 0;  // says where the view opens: MapSceneGameData::curPlayerX and curPlayerZ
  // Behind the clouds, which part once there is something to see. The main screen comes with the map.
  virtual void Enter() = 0;
  virtual void Begin() {}                                 // they have parted
  virtual bool StaysAroundCity() const { return false; }  // there is nothing to see farther away
  virtual void Update() {}                                // at the end of each frame
  virtual void Dispose() {}

  // Touches. True when there is no more to come of one.

  // Figures stand up over the tile behind them: the tile of the one that the ray means, rather than what it has hit, or
  // none.
  virtual std::optional<Engine::Vector2Int> FindFigure(const Engine::Ray& /*ray*/,
                                                       const Engine::Pick& /*hit*/ = {}) {
    return {};
  }
  virtual void TouchInVain() {}  // beside the map, or it takes none now
  virtual bool TapObject(const Engine::Object&) { return false; }
  virtual bool TapTile(Engine::Vector2Int /*cell*/, int32_t /*index*/) { return false; }
  // Where an army on the way is going; none for one that has no menu.
  virtual std::optional<Engine::Vector2Int> TellMarch(const std::string& /*armyId*/) { return {}; }
  // True when what lies there has opened a screen of its own.
  virtual bool MeetEvent(const MapLandNodeData& /*land*/, MapEventNodeData& /*event*/) { return false; }
  virtual bool StartDrag(int32_t /*index*/) { return false; }
  virtual bool Drag(int32_t /*index*/, Engine::Vector3 /*place*/) { return false; }
  virtual bool EndDrag(int32_t /*index*/, Engine::Vector3 /*place*/) { return false; }
  virtual void LetGo() {}  // the map takes no more touches, in the middle of a drag, too

  // The menu over a tile

  virtual void OnMenuOpens(IMapTileData&) {}
  // What the player may want to see or touch while the tile's menu is open.
  virtual std::vector<WantedPlace> TellWanted(const IMapTileData&) const { return {}; }
  virtual void OnMenuCloses() {}
  virtual bool KeepsMenuOpen() const { return false; }
  virtual bool AnswerBackKey() { return false; }  // when no screen and no menu is open: closes what else is
  // Buttons of PopupMenuAsset that this game has there, behind those of every game.
  virtual std::vector<std::string> MoreButtons(const MapMenuTarget&) { return {}; }
  virtual MapNodeCard TellNode(IMapTileData& tile) = 0;
  virtual std::optional<FightButtonPopupMenuItemWindow::Target> TellTarget(Engine::Vector2Int tile) = 0;
  // A button of PopupMenuAsset was tapped. One that means nothing here does nothing.
  virtual void Order(const std::string& button, const MapMenuTarget& target) = 0;

  // Music

  virtual const char* Music() const = 0;               // with which a day begins: one of MapMusic
  virtual bool IsBattleNear() const { return false; }  // armies are about to meet

  // The player, as the main screen shows him

  virtual PlayerFigures TellPlayer() = 0;
  virtual std::string TellEnergyRule() const { return ""; }           // what a touch on his energy tells
  virtual std::optional<VideoOffer> TellVideo() const { return {}; }  // or none: they would bring him nothing
  virtual void WatchVideo() {}
  // A button of the main screen was touched. True when it was for something else than what it leads to.
  virtual bool TakesTouch(MainButton) { return false; }
  virtual MapCityOrders* CityOrders() { return nullptr; }  // or none: his city has no buttons on the map
};

// By MapDebugUtils::enabelLocalMode, which stays as it is while there is a map.
MapLeader& TheMapLeader();

}  // namespace HotFix_Project
