// The game server leads the map: it says what lies there, and takes the player's orders to his armies.
#pragma once

#include "map/flow/MapLeader.h"
#include "map/flow/MapMusic.h"

namespace HotFix_Project {

class ServerLeader : public MapLeader {
 public:
  void Init() override;
  void Enter() override;
  void Begin() override;
  void Update() override;
  void Dispose() override;
  bool TapTile(Engine::Vector2Int cell, int32_t index) override;
  std::optional<Engine::Vector2Int> TellMarch(const std::string& armyId) override;
  bool MeetEvent(const MapLandNodeData& land, MapEventNodeData& event) override;
  std::vector<std::string> MoreButtons(const MapMenuTarget& target) override;
  MapNodeCard TellNode(IMapTileData& tile) override;
  std::optional<FightButtonPopupMenuItemWindow::Target> TellTarget(Engine::Vector2Int tile) override;
  void Order(const std::string& button, const MapMenuTarget& target) override;
  const char* Music() const override { return MapMusic::world; }
  bool IsBattleNear() const override;
  PlayerFigures TellPlayer() override;
  std::string TellEnergyRule() const override;
};

}  // namespace HotFix_Project
