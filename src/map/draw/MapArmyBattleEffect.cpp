/*
 * Plays short effects on the map and uses their objects again. ShowEffect takes an idle object or
 * loads a new one, lists it as shown and starts a timer, whose end hides the object and makes it
 * idle. UnloadEffect stops the timers and gives back the idle and the shown objects alike. The
 * controller holds three such effects and chooses among them by a battle's result.
 */
#include "map/draw/MapArmyBattleEffect.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/scene/Timer.h"
#include "map/grid/MapUtils.h"
#include "schema/messages/battle.h"

namespace HotFix_Project {

using namespace Engine;

void MapArmyBattleEffect::ShowEffect(Vector3 position) {
  Ref<Object> instance = _idleEffectList.Take();
  if (instance) {
    instance->SetLocalPosition(position);
  } else {
    instance = ResourcesManager::LoadSceneObject(_path, true);
    // Nothing has been listed or timed by now, so a failed load leaves no trace and the next call
    // tries again.
    if (!instance) return Debug::LogError("ShowEffect error _path={0}", _path);
    instance->SetParent(&GameInstance::ArmyRootTran(), false);
    instance->ResetPose();
    instance->SetLocalPosition(position);
  }
  instance->SetActive(true);
  _showEffectDic.push_back(instance);
  CallAfter(this, _showTime, [this, instance] { OnDelayRecoveryObjDone(instance); });
}

void MapArmyBattleEffect::OnDelayRecoveryObjDone(Ref<Object> instance) {
  // Entries whose object has meanwhile gone are dropped on the way. If it is this very object, it
  // does not become idle either.
  std::erase_if(_showEffectDic, [&](const Ref<Object>& shown) { return !shown || shown == instance; });
  if (!instance) return;
  instance->SetActive(false);
  _idleEffectList.Put(instance);
}

void MapArmyBattleEffect::UnloadEffect() {
  // The timers must go first: one that fired later would put an unloaded object among the idle
  // ones.
  CancelTimers(this);
  std::deque<Ref<Object>> all = _idleEffectList.TakeAll();
  all.insert(all.end(), _showEffectDic.begin(), _showEffectDic.end());
  _showEffectDic.clear();
  for (const Ref<Object>& instance : all)
    if (instance) ResourcesManager::Unload(_path, instance, true);
}

namespace {
constexpr float resultHeight = 3.5f;
}

MapArmyBattleController::MapArmyBattleController()
    : _occupiedEffect("Res/Prefabs/Effects/Map/map_land_get.prefab", 1.4f),
      _battleWinEffect("Res/Prefabs/Effects/Map/map_win.prefab", 3.5f),
      _battleLostEffect("Res/Prefabs/Effects/Map/map_lost.prefab", 3.5f) {}

void MapArmyBattleController::ShowBattleResultEffect(const Game::Protocols::GcBattleStroke* msg) {
  if (!msg) return;
  // A victory shows two effects, one on the ground and one 3.5 units above it; a defeat shows just
  // the upper one.
  Vector3 place = MapUtils::GridPosToWorldPos(msg->x, msg->y, true),
          above = place + Vector3(0, resultHeight, 0);
  if (msg->win) _occupiedEffect.ShowEffect(place);
  (msg->win ? _battleWinEffect : _battleLostEffect).ShowEffect(above);
}

void MapArmyBattleController::Dispose() {
  for (MapArmyBattleEffect* effect : {&_occupiedEffect, &_battleWinEffect, &_battleLostEffect})
    effect->Dispose();
}

}  // namespace HotFix_Project
