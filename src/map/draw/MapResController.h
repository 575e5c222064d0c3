// Keeps what the pictures of the map share: the objects under which its things stand, effects and models by
// their templates, and the bars that hang over lands, soldiers and cities. All of it is made on first use and
// ends with the map. Who takes something gives it back:
//
//   std::shared_ptr<MapLandBarWindow> bar = MapResController::GetLandBarWindow();
//   bar->Anchor()->SetPosition(land.worldPos);
//   MapResController::RecycleLandInfoWindow(bar);
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Material;
class Object;
}  // namespace Engine

namespace HotFix_Project {

class BloomConfig;
class LoadTemplateComponent;
class MapArmyInfoWindow;
class MapCityBaseInfoWindow;
class MapFogUnlockWindow;
class MapLandBarWindow;
class MapResBarWindow;
class MapSoldierBarWindow;

class MapResController : public IMapController {
 public:
  static constexpr const char* BloomConfigPath = "Res/Config/BloomConfig.asset";
  static constexpr const char* SmokeEffectPath =
      "Res/Prefabs/Effects/Building/scene_land_zhanling_mid.prefab";
  static constexpr const char* CityAttackLandFXPath = "Res/Prefabs/WorldMap/Items/BlockEffectFade.prefab";
  static constexpr const char* BlockEffectPath = "Res/Prefabs/WorldMap/Items/BlockEffect.prefab";
  static constexpr const char* BlockEffectCloudPath = "Res/Prefabs/WorldMap/Items/BlockEffect_cloud.prefab";
  static constexpr const char* BlockEffectMatPath = "Res/Shared/WorldMap/Common/Materials/BlockEffectMat.mat";
  static constexpr const char* CityResPath = "Res/Prefabs/CityRes/{0}.prefab";
  static constexpr const char* landSelectEffectPath = "Res/Prefabs/WorldMap/Items/fx_miaozhun.prefab";
  // By these names materials take them.
  static constexpr const char* GlobalUnlitDiffuseShader = "Res/Shaders/GlobalUnlitDiffuse";
  static constexpr const char* GlobalUnlitDiffuseZWriteOff = "Res/Shaders/GlobalUnlitDiffuseZWriteOff";

  ~MapResController() override;
  void Dispose() override;

  // Parents of the map's things, at the root of the scene

  static Engine::Object& PoolContainer();  // what waits in the pool of scene objects
  static Engine::Object& CityContainer();
  static Engine::Object& TerritoryContainer();
  static Engine::Object& CityBigContainer();
  static Engine::Object* CameraEffectContainer();  // on the main camera; none without one
  static Engine::Object& MapUIFollowContainerRoot();
  static Engine::Object& PopupMenuContainer();
  static Engine::Object& MapEventContainerTran();
  static Engine::Object& BlockEffectCloudContainer();

  // Shared assets

  static BloomConfig* BloomEffectConfig();
  static Engine::Material* BlockEffectMatMat();
  static Engine::Material& DayNightMat();
  static Engine::Object* DayNightMaskObj();
  static LoadTemplateComponent& LandSelectEffect();  // marks the land whose menu is open

  // Scene objects, each to be given back. They come switched off, or as their template is.

  static Engine::Object* GetMapGameObj(const std::string& path);
  static void RecycleMapGameObj(Engine::Object* go, const std::string& path);

  static Engine::Object* BlockEffect() { return GetMapGameObj(BlockEffectPath); }
  static Engine::Object* BlockEffectCloud() { return GetMapGameObj(BlockEffectCloudPath); }
  static Engine::Object* CityAttackLandFX() { return GetMapGameObj(CityAttackLandFXPath); }
  static void UnLoadBlockEffect(Engine::Object* go) { RecycleMapGameObj(go, BlockEffectPath); }
  static void UnLoadBlockCloudEffect(Engine::Object* go) { RecycleMapGameObj(go, BlockEffectCloudPath); }
  static void RecycleCityAttackLandFX(Engine::Object* go) { RecycleMapGameObj(go, CityAttackLandFXPath); }
  // These, and those that wait in the pool, for good.
  static void UnLoadAllAttackLandFX(const std::vector<Engine::Ref<Engine::Object>>& canAttackLandEffectList);
  // The building's model, and the path under which to give it back.
  static Engine::Object* GetCityResById(const std::string& resId, std::string& resPath);
  static void UpLoadCityRes(Engine::Object* cityRes, const std::string& path) {
    RecycleMapGameObj(cityRes, path);
  }

  // Bars that follow an anchor on the map. They come hidden; none when their template is missing.

  static void PreloadUILandBar();
  static void PreloadUISoldierBar();
  static void PreloadUIResBar();
  static void PreloadUIFogUnlockWindow();
  static void PreloadUICityInfo();
  static void PreloadUIArmyInfo();
  static void ClearBars();  // those that wait
  static std::shared_ptr<MapLandBarWindow> GetLandBarWindow();
  static std::shared_ptr<MapSoldierBarWindow> GetSoldierBarWindow();
  static std::shared_ptr<MapResBarWindow> GetResBarWindow();
  static std::shared_ptr<MapFogUnlockWindow> GetFogUnlockBarWindow();
  static std::shared_ptr<MapCityBaseInfoWindow> GetCityInfoWindow();
  static std::shared_ptr<MapArmyInfoWindow> GetArmyInfoWindow();
  static void RecycleLandInfoWindow(std::shared_ptr<MapLandBarWindow> window);
  static void RecycleSoldierInfoWindow(std::shared_ptr<MapSoldierBarWindow> window);
  static void RecycleResBarWindow(std::shared_ptr<MapResBarWindow> window);
  static void RecycleFogUnlockWindow(std::shared_ptr<MapFogUnlockWindow> window);
  static void RecycleCityInfoWindow(std::shared_ptr<MapCityBaseInfoWindow> window);
  static void RecycleArmyInfoWindow(std::shared_ptr<MapArmyInfoWindow> window);
};

}  // namespace HotFix_Project
