// The world map as a game server would fill it, with this page in the server's place: cities of friends and
// enemies with their lands, events, armies on their ways, day and night.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class ReconController;

class MapWorldPage : public Engine::Component {
 public:
  MapWorldPage();
  ~MapWorldPage() override;
  // What the page shows from the start: "day" or "night" stands still.
  void OnMessage(std::string_view method, std::string_view text) override;

  void OnStart() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  struct March {
    std::string army;
    Engine::Vector2Int from, to;
  };
  void SendCity(const std::string& id, const std::string& name, Engine::Vector2Int middle, int64_t owner,
                int32_t level, const std::string& alliance);
  void SendLands(const std::string& city, Engine::Vector2Int middle, int64_t owner, int32_t radius);
  void SendEvent(int32_t kind, Engine::Vector2Int tile);
  void SendMarch(March& march);
  void SendWorld();
  void SendCrowd();
  void SendOverview();
  void TurnHome();
  void ShowPart();

  std::string part;
  std::unique_ptr<ReconController> scouts;
  std::vector<March> marches;
};

}  // namespace HotFix_Project
