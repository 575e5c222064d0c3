// A short effect on the map, as often as it is wanted: each showing plays for its time and waits for the
// next. Whoever shows it owns it.
//
//   MapArmyBattleEffect dust("Res/Prefabs/Effects/Map/map_fangzhi_dust.prefab", 1);
//   dust.ShowEffect(soldier.Position());
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Idle.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Object;
}
namespace Game::Protocols {
struct GcBattleStroke;
}

namespace HotFix_Project {

class MapArmyBattleEffect : public Engine::Referable {
 public:
  MapArmyBattleEffect(std::string path, float showTime) : _path(std::move(path)), _showTime(showTime) {}
  ~MapArmyBattleEffect() override { UnloadEffect(); }

  void ShowEffect(Engine::Vector3 position);
  void UnloadEffect();  // all at once, those that still play too
  void Dispose() { UnloadEffect(); }

  size_t IdleCount() const { return _idleEffectList.Count(); }
  size_t ShownCount() const { return _showEffectDic.size(); }

 private:
  void OnDelayRecoveryObjDone(Engine::Ref<Engine::Object> instance);

  const std::string _path;
  const float _showTime;
  Engine::Idle<Engine::Ref<Engine::Object>> _idleEffectList;
  std::vector<Engine::Ref<Engine::Object>> _showEffectDic;
};

// What a fight's end looks like, when the server tells of one.
class MapArmyBattleController : public IMapController {
 public:
  MapArmyBattleController();
  void ShowBattleResultEffect(const Game::Protocols::GcBattleStroke* msg);
  void ShowMapGetMoneyEffect(Engine::Vector3) {}
  void Dispose() override;

 private:
  MapArmyBattleEffect _occupiedEffect, _battleWinEffect, _battleLostEffect;
};

}  // namespace HotFix_Project
