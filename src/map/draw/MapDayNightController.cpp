/*
 * Runs a clock of four phases and sends its darkness, from 0 to 1, to what is drawn by it.
 * UpdateController waits out a full state by scene time, then adds up frame time through a
 * transition, and Tell hands each factor to the second class by way of MapManager. That one passes
 * it to MapNight and to the materials it has gathered, and keeps the last factor for those that
 * join later. Init has to run first, or the clock does not move.
 */
#include "map/draw/MapDayNightController.h"

#include <algorithm>

#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/log/Debug.h"
#include "config/SettingTables.h"
#include "engine/base/Clock.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "map/data/MapManager.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapNight.h"
#include "map/draw/MapResController.h"
#include "map/flow/MapDebugUtils.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

void MapDayNightController::Init() {
  const MetaSetting* setting = MetaSetting::Inst();
  if (!MapDebugUtils::enableDebugDayNightTime && setting && setting->nightView.size() >= 4) {
    // In the order of the round: entry 0 is the day, 1 dusk, 2 the night, 3 dawn. With fewer than
    // four entries the durations stay as they were.
    Engine::GlobalValue<float>* durations[] = {&dayDuration, &nightTime, &nightDuration, &dayTime};
    for (size_t i = 0; i < 4; i++) *durations[i] = static_cast<float>(setting->nightView[i]);
  }
  hasStarted = true;
  ChangeDayNight(Daytime);
}

void MapDayNightController::ChangeDayNight(State newState) {
  state = newState;
  startTime = Engine::Time().sinceSceneLoad;
  passed = 0;
  if (state != Transition) Tell(state == NightTime ? 1 : 0);
}

float MapDayNightController::Duration() const {
  if (state == Transition) return isSwitchNight ? nightTime : dayTime;
  return state == NightTime ? nightDuration : dayDuration;
}

void MapDayNightController::UpdateController() {
  if (!enableDayNight || !hasStarted) return;
  if (state != Transition) {
    if (Engine::Time().sinceSceneLoad - startTime < Duration()) return;
    // Set before the change, since Duration and the next frames read from it which way the
    // transition goes.
    isSwitchNight = state == Daytime;
    return ChangeDayNight(Transition);
  }
  // With 5 seconds for each transition, frames of 0.1 add 0.02; after 2 seconds dusk tells 0.4,
  // and dawn 0.6. A length of 0 ends the transition in its first frame.
  passed += Duration() > 0 ? UpdateManager::deltaTime() / Duration() : 1;
  if (passed >= 1) return ChangeDayNight(isSwitchNight ? NightTime : Daytime);
  Tell(isSwitchNight ? passed : 1 - passed);
}

void MapDayNightController::Tell(float newFactor) {
  factor = newFactor;
  if (auto* followers = MapManager::Instance().cityRenderDayNightCtrl) followers->UpdateDayNight(factor);
}

MapCityRenderDayNightController::MapCityRenderDayNightController() {
  Engine::Object* mask = MapResController::DayNightMaskObj();
  if (!mask) return;
  Engine::Vector3 end = MapUtils::GridPosToWorldPos(MapConfig::MAP_ROWS, MapConfig::MAP_COLS);
  mask->SetParent(&MapResController::CityContainer(), false);
  mask->SetLocalPosition(end / 2.0f);
  mask->SetLocalScale({end.x, 1, end.z});
  mask->SetActive(true);
}

void MapCityRenderDayNightController::Dispose() {
  UpdateDayNight(0);  // the materials are shared, and may be used again
  materials.clear();
}

void MapCityRenderDayNightController::TryAddRenderByType(Engine::Object* building, MapCityResType) {
  if (!building) return Debug::LogError("MapCityDayNightRenders TryAddRender render is null!");
  AddMaterials(*building);
}

void MapCityRenderDayNightController::AddMaterials(const Engine::Object& object) {
  for (const auto* renderer : object.GetAllBelow<Engine::Renderer>(true)) {
    Engine::Material* material = renderer->SharedMaterial();
    if (!material || !material->HasValue("_DaytimeFactor")) continue;
    if (std::find(materials.begin(), materials.end(), material) != materials.end()) continue;
    materials.push_back(material);
    // A full state sends nothing while it lasts, so without this a building that comes at night
    // would look like day until dawn.
    material->values.floats.Set("_DaytimeFactor", lastFactor);
  }
}

void MapCityRenderDayNightController::UpdateDayNight(float factor) {
  lastFactor = factor;
  MapNight::Set(factor);
  for (const auto& material : materials)
    if (material) material->values.floats.Set("_DaytimeFactor", factor);
}

}  // namespace HotFix_Project
