// Day and night over a map: a round of full day, dusk, full night and dawn. What follows the hour is
// MapNight, with its mask and its lights, and each material with the value "_DaytimeFactor", 0 by day and 1
// by night.
#pragma once

#include <vector>

#include "engine/base/GlobalValue.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Material;
class Object;
}  // namespace Engine

namespace HotFix_Project {

enum class MapCityResType : int32_t;

class MapDayNightController : public IMapController {
 public:
  // Seconds: of the full day, of dusk, of the full night and of dawn. The table of settings has others.
  static inline Engine::GlobalValue<float> dayDuration{5}, nightTime{5}, nightDuration{5}, dayTime{5};

  enum State : int32_t { Daytime, Transition, NightTime };

  void Init();
  void ChangeDayNight(State state);                               // begins it
  void UpdateController() override;                               // once a frame
  void ChangeEnableState(bool state) { enableDayNight = state; }  // while off, the hour stands still
  State CurrentState() const { return state; }

 private:
  float Duration() const;
  void Tell(float newFactor);

  bool enableDayNight = true;
  bool hasStarted = false;
  State state = Daytime;
  bool isSwitchNight = false;  // the next full state is the night
  double startTime = 0;        // of a full state, since the scene was loaded
  float passed = 0;            // of a transition, from 0 to 1
  float factor = 0;
};

// Knows the materials that follow the hour, and tells it to them.
class MapCityRenderDayNightController : public IMapController {
 public:
  MapCityRenderDayNightController();
  void Dispose() override;

  void TryAddRenderByType(Engine::Object* building, MapCityResType type);
  void UpdateDayNight(float factor);

 private:
  void AddMaterials(const Engine::Object& object);

  std::vector<Engine::Ref<Engine::Material>> materials;
  float lastFactor = 0;
};

}  // namespace HotFix_Project
