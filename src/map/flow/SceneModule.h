// Puts one scene in the place of another behind the loading screen, and opens the world map once its scene is
// there. ME_SceneSwitch asks for it.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

struct SceneConst {
  static constexpr const char* WORLD_MAP_SCENE_NAME = "WorldMap";
  static constexpr const char* WORLD_MAP_SCENE_RES_PATH = "Res/Scenes/WorldMap";
  static constexpr bool WORLD_MAP_ASYNC_LOAD = true;

  // The officials' room; {0} is the number of a light map.
  static constexpr const char* OfficaleSceneModelPath = "Res/Scenes/OfficaleRoom/Prefab/OfficaleRoomModel";
  static constexpr const char* OfficaleSceneModelLightMapPath =
      "Res/Scenes/OfficaleRoom/Lightmap/OfficaleRoom_Lightmap-{0}_comp_light.exr";
  static constexpr const char* OfficaleSceneModelLightMapDirPath =
      "Res/Scenes/OfficaleRoom/Lightmap/OfficaleRoom_Lightmap-{0}_comp_dir.png";
  static constexpr const char* OfficaleSceneModelLightMapShadowMaskPath =
      "Res/Scenes/OfficaleRoom/Lightmap/OfficaleRoom_Lightmap-{0}_comp_shadowmask.png";
  static constexpr const char* OfficaleSceneModelLightDataPath =
      "Res/Scenes/OfficaleRoom/LightmapData/OfficaleRoom_LightmapData.asset";
};

void SwitchToWorldMap();

class SceneModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
