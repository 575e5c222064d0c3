// What the island has to tell: of some lands there is a story, once in a save, when they become the player's. Ships
// bring news, and somebody calls for help from the tower.
#pragma once

#include <string>

#include "map/data/IMapController.h"
#include "map/flow/PlayerGuide.h"

namespace HotFix_Project::VQD {

class NpcLand;

class LandStories : public IMapController, public PlayerGuide {
 public:
  void Begin();  // the lands are there
  void OnLandTaken(int32_t index) override;
  void CheckGuide(NpcLand* npcLand);  // tells the land's story, if there is one
  void ShipTips(const std::string& shipName);
  void OnClickHelp();  // the bubble of whoever calls

 private:
  void DevilTowerLogic();
};

}  // namespace HotFix_Project::VQD
