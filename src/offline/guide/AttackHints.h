// A finger points at a place until the map is touched: at the land that has to fall before the one whose menu
// is open, or where the player can go on. And once in a game somebody explains why the best soldiers stay at
// home.
#pragma once

#include "engine/base/Ref.h"
#include "map/data/IMapController.h"
#include "map/flow/PlayerGuide.h"

namespace Engine {
class Object;
}

namespace HotFix_Project::VQD {

class NpcLand;

class AttackHints : public IMapController, public PlayerGuide {
 public:
  void PointAt(const NpcLand* land);  // or at none
  void ExplainWhoMarches();           // those who stand nearest
  void OnMenuClosed() override { PointAt(nullptr); }
  void Dispose() override { PointAt(nullptr); }

 private:
  Engine::Ref<Engine::Object> finger;
};

}  // namespace HotFix_Project::VQD
