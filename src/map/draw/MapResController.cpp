/*
 * Makes the map's parent objects, shared assets and effects when they are first asked for, and
 * keeps them in one static store that the functions here work on. Scene objects made from
 * templates go through MapObjResPool, and have to come back with the path they were taken by.
 * Dispose ends users before what they hang on: assets and the land effect first, then bars and
 * pool, and the containers last.
 */
#include "map/draw/MapResController.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/DayNight.h"
#include "engine/base/Global.h"
#include "engine/draw/Material.h"
#include "map/draw/MapObjResPool.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr const char* dayNightPrefabPath = "Res/Prefabs/WorldMap/Weather/DayNight.prefab";

// An empty entry means that the thing has not been made yet or has been given up, and its getter
// then makes it.
struct Shared {
  Ref<Object> cityContainer, territoryContainer, cityBigContainer, camEffectContainer,
      mapUIFollowContainerRoot, popupMenuContainer, mapEventContainer, blockEffectCloudContainer;
  Ref<BloomConfig> bloomConfig;
  Ref<Material> blockEffectMat, dayNightMat;
  Ref<Object> dayNightMaskObj;
  std::unique_ptr<LoadTemplateComponent> landSelectEffect;
};
constinit Global<Shared> shared;

// A container on its way out counts as missing, so that nothing new is hung on an object that is
// about to go.
Object& Container(Ref<Object>& container, const char* name) {
  if (!container || container->IsBeingDestroyed()) container = &Object::Create(name);
  return *container;
}

}  // namespace

MapResController::~MapResController() = default;

Object& MapResController::PoolContainer() { return MapObjResPool::Container(); }
Object& MapResController::CityContainer() { return Container(shared->cityContainer, "CityContainer"); }
Object& MapResController::TerritoryContainer() {
  return Container(shared->territoryContainer, "TerritoryContainer");
}
Object& MapResController::CityBigContainer() {
  return Container(shared->cityBigContainer, "CityBigContainer");
}
Object& MapResController::MapUIFollowContainerRoot() {
  return Container(shared->mapUIFollowContainerRoot, "MapUIFollowContainerRoot");
}
Object& MapResController::PopupMenuContainer() {
  return Container(shared->popupMenuContainer, "PopupMenuContainer");
}
Object& MapResController::MapEventContainerTran() {
  return Container(shared->mapEventContainer, "MapEventContainer");
}
Object& MapResController::BlockEffectCloudContainer() {
  return Container(shared->blockEffectCloudContainer, "BlockEffectCloudContainer");
}

Object* MapResController::CameraEffectContainer() {
  // The camera of UIManager goes first; Camera::Main is asked only while there is no UIManager.
  Camera* camera = UIManager::GetInst() ? UIManager::GetInst()->MainCamera() : Camera::Main();
  if (!camera) return nullptr;
  Object& container = Container(shared->camEffectContainer, "CameraEffectContainer");
  // The camera may be another one than at the last call, so the parent is compared each time. The
  // pose is reset only after a move, and a pose set in between stays.
  if (container.Parent() != &camera->object) {
    container.SetParent(&camera->object, false);
    container.ResetPose();
  }
  return &container;
}

BloomConfig* MapResController::BloomEffectConfig() {
  // When loading yields nothing the entry stays empty, so the next call tries again and the caller
  // has to expect none.
  if (!shared->bloomConfig)
    shared->bloomConfig = ResourcesManager::LoadResource<BloomConfig>(BloomConfigPath);
  return shared->bloomConfig;
}

Material* MapResController::BlockEffectMatMat() {
  if (!shared->blockEffectMat) shared->blockEffectMat = ResourcesManager::LoadMaterial(BlockEffectMatPath);
  return shared->blockEffectMat;
}

Material& MapResController::DayNightMat() {
  // Made here and not loaded from a path, which is why Dispose destroys it as an asset instead of
  // unloading it.
  if (!shared->dayNightMat) shared->dayNightMat = &Material::Create(GlobalUnlitDiffuseShader);
  return *shared->dayNightMat;
}

Object* MapResController::DayNightMaskObj() {
  if (!shared->dayNightMaskObj)
    shared->dayNightMaskObj = ResourcesManager::LoadSceneObject(dayNightPrefabPath, true);
  return shared->dayNightMaskObj;
}

LoadTemplateComponent& MapResController::LandSelectEffect() {
  std::unique_ptr<LoadTemplateComponent>& effect = shared->landSelectEffect;
  // The effect is made anew only when it has neither object nor parent; one that has a parent but
  // no object yet is kept.
  if (!effect || (effect->Obj() == nullptr && effect->ParentTran() == nullptr)) {
    // The callback reads the store when it runs and captures nothing. The effect is therefore
    // stored before LoadTemplate is called, so that the callback finds it even if it runs at once.
    effect = std::make_unique<LoadTemplateComponent>([] { shared->landSelectEffect->SetActive(false); });
    effect->LoadTemplate(landSelectEffectPath, &PopupMenuContainer(), {true, true, true, true, true});
  }
  return *effect;
}

Object* MapResController::GetMapGameObj(const std::string& path) {
  return MapObjResPool::GetMapGameObj(path);
}

void MapResController::RecycleMapGameObj(Object* go, const std::string& path) {
  MapObjResPool::RecycleMapGameObj(go, path);
}

void MapResController::UnLoadAllAttackLandFX(const std::vector<Ref<Object>>& canAttackLandEffectList) {
  // This also removes the path's entry from the pool. The effects in the list are unloaded
  // directly and never pass through the pool; emptying the list is left to the caller, as it is
  // const here.
  MapObjResPool::Unload(CityAttackLandFXPath);
  for (const Ref<Object>& effect : canAttackLandEffectList)
    if (effect) ResourcesManager::Unload(CityAttackLandFXPath, effect, true);
}

Object* MapResController::GetCityResById(const std::string& resId, std::string& resPath) {
  // An id of "12" gives "Res/Prefabs/CityRes/12.prefab". The path is written before the model is
  // fetched, so the caller has it even when the result is none.
  resPath = Format(CityResPath, {resId});
  Object* building = GetMapGameObj(resPath);
  if (!building) Debug::LogError("GetCityResById error by path ={0}", resPath);
  return building;
}

void MapResController::Dispose() {
  Shared& all = *shared;
  DestroyAsset(all.dayNightMat);
  // Things that were never made are passed over. The callers use std::exchange, so the store's
  // entry is already empty when the unloading begins.
  auto unload = [](const char* path, Referable* thing) {
    if (thing) ResourcesManager::Unload(path, thing, true);
  };
  unload(dayNightPrefabPath, std::exchange(all.dayNightMaskObj, nullptr));
  unload(BloomConfigPath, std::exchange(all.bloomConfig, nullptr));
  // It hangs under the popup menu container, so it has to end before that is destroyed below.
  if (all.landSelectEffect) all.landSelectEffect->Dispose();
  all.landSelectEffect = nullptr;
  unload(BlockEffectMatPath, std::exchange(all.blockEffectMat, nullptr));
  ClearBars();  // what they hang on goes, too
  // The pool destroys its own container, which is why that one is not in the list below.
  MapObjResPool::Dispose();
  for (Ref<Object>* container :
       {&all.cityContainer, &all.territoryContainer, &all.cityBigContainer, &all.camEffectContainer,
        &all.mapUIFollowContainerRoot, &all.popupMenuContainer})
    Destroy(std::exchange(*container, nullptr));
}

}  // namespace HotFix_Project
