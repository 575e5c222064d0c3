// The island of the early game leads the map: SMapManager's controllers answer what the map asks.
#pragma once

#include "map/flow/MapLeader.h"
#include "map/flow/MapMusic.h"
#include "offline/screens/EnergyVideos.h"

namespace HotFix_Project::VQD {

// Declared with its underlying type, so this header can name it without the guide's headers. The
// type must be the same at the definition.
enum class GuidedTouch : int32_t;

// The city's orders are a private base: from outside they are reached only through CityOrders.
class IslandLeader : public MapLeader, private MapCityOrders {
 public:
  void Init() override;
  void Enter() override;
  bool StaysAroundCity() const override { return true; }
  void Begin() override;
  void Update() override;
  void Dispose() override;

  std::optional<Engine::Vector2Int> FindFigure(const Engine::Ray& ray, const Engine::Pick& hit) override;
  void TouchInVain() override;
  bool TapObject(const Engine::Object& object) override;
  bool TapTile(Engine::Vector2Int cell, int32_t index) override;
  bool StartDrag(int32_t index) override;
  bool Drag(int32_t index, Engine::Vector3 place) override;
  bool EndDrag(int32_t index, Engine::Vector3 place) override;
  void LetGo() override;

  void OnMenuOpens(IMapTileData& tile) override;
  std::vector<WantedPlace> TellWanted(const IMapTileData& tile) const override;
  void OnMenuCloses() override;
  bool KeepsMenuOpen() const override;
  bool AnswerBackKey() override;
  MapNodeCard TellNode(IMapTileData& tile) override;
  std::optional<FightButtonPopupMenuItemWindow::Target> TellTarget(Engine::Vector2Int tile) override;
  void Order(const std::string& button, const MapMenuTarget& target) override;

  const char* Music() const override { return MapMusic::day; }
  PlayerFigures TellPlayer() override;
  std::string TellEnergyRule() const override;
  std::optional<VideoOffer> TellVideo() const override { return EnergyVideos::Tell(); }
  void WatchVideo() override { EnergyVideos::Ask(); }
  bool TakesTouch(MainButton button) override;
  // The conversion to the private base is possible only inside the class. The caller gets no
  // ownership, and the pointer lasts as long as the leader.
  MapCityOrders* CityOrders() override { return this; }

 private:
  // Private here, yet callable through MapCityOrders, whose virtual functions these override.
  int64_t TrainingPrice() const override;
  bool CanPay(int64_t price) const override;
  bool CheckCanTrain() const override;
  bool IsTapAllowed(bool isPointedAt) const override;
  bool TrainOneSoldier(float& needTime, int32_t& soldierQueueCount,
                       std::function<void(int32_t soldiersLeft)> callBack) override;
  void TryLevelUp() override;

  // The index matters for touches on land; others, such as fog, leave it at 0. Static, because it
  // works on TheIsland() alone.
  static bool MayTouch(GuidedTouch touch, int32_t index = 0);
};

}  // namespace HotFix_Project::VQD
