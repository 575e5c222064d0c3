// A console in which developers give commands: switches of the map, the offline game's gold and energy, and
// words for the game server, which decides who may say them.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

enum class GMCommandTypeEnum : int32_t {
  GM_CLOSE_MAP_CAMERA,
  GM_CLOSE_MAP_CAMERA_1,
  GM_CLOSE_MAP_CAMERA_2,
  GM_CLOSE_MAP_CAMERA_3,
  GM_CLOSE_MAP_CAMERA_4,
  GM_CLOSE_MAP_CAMERA_5,
  GM_CLOSE_CITY,
  GM_CLOSE_MAP_GROUND,
  GM_CLOSE_MAP_TERRITORY,
  GM_CLOSE_MAIN_UI,
  GM_MONEY,
  GM_ITEM,
  GM_OFFICEACTIVE,
  GM_OFFICE_POWER,
  GM_REFRESH_EVENT,
  GM_OCCUPY,
  GM_MAINCITY_UP,
  GM_ARMY_BACK,
  GM_SAVE_RES_LOAD_RECORD,
  GM_ALLIANCE_ADD_DKP,
  GM_ALLIANCE_ATTACK_X_Y,
  GM_RECON_X_Y_TX_TY,
  GM_COSTSTAMINA,
  GM_RECHANGE,
  GM_SET_GOLD,
  GM_SET_BODY
};

// With what the inputs of its row say.
void CreateGMCommand(GMCommandTypeEnum command, std::span<const std::string> inputs);

class GMModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
