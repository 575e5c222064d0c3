/*
 * Loads the clouds once, gathers their position tweeners in _tp and runs these backwards to close
 * and forwards to part, with a sound either way. The callback for the end of the parting hangs on
 * the first tweener alone. If the prefab can't be loaded, _tp stays empty and the calls still
 * work.
 */
#include "map/flow/MapStartCloudEffectController.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/scene/Timer.h"
#include "ui/GameSounds.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

namespace {

constexpr const char* cloudSound = "Res/Audios/cloud_disappear.ogg";
constexpr float closingTime = 1, partingTime = 2;

}  // namespace

void MapStartCloudEffectController::InitController() {
  // The constructor has called this already; loading again would add a second set of tweeners to
  // _tp.
  if (_obj) return;
  _obj = ResourcesManager::LoadSceneObject(_path, true);
  if (!_obj) return;
  _obj->SetParent(&UIManager::GetInst()->popLayer->object, false);
  _obj->SetLocalPosition(Engine::Vector3(0));
  // An upright screen is higher than the design, which the clouds are made for.
  const Engine::UIRoot& root = *UIManager::GetInst()->uiRoot;
  _obj->SetLocalScale(root.Size().y / static_cast<float>(root.manualHeight));
  // One bank of clouds on each side.
  for (auto* tween : _obj->GetAllBelow<Engine::PositionTweener>(true)) _tp.push_back(tween);
}

void MapStartCloudEffectController::Run(float duration, bool forward) {
  for (Engine::PositionTweener* tween : _tp) {
    tween->delay = 0;
    tween->duration = duration;
    tween->Play(forward);
    tween->ResetToBeginning();
  }
  GameSounds::Play(cloudSound);
}

void MapStartCloudEffectController::PlayCloudEffect() {
  // The callback of the last parting may still hang here and would be called again once the clouds
  // have closed.
  if (!_tp.empty()) _tp[0]->onFinished.Clear();
  Run(closingTime, false);
}

void MapStartCloudEffectController::StopCloudEffect() {
  // Parting runs forwards from 0, so 0 is the closed end.
  for (Engine::PositionTweener* tween : _tp) tween->Sample(0, false);
}

void MapStartCloudEffectController::ReversalCloudEffect(Engine::Callback<> callback) {
  // Without clouds the player waits just as long.
  if (_tp.empty())
    Engine::CallAfter(nullptr, partingTime, callback);
  else
    _tp[0]->onFinished.Set(callback);
  Run(partingTime, true);
}

void MapStartCloudEffectController::Dispose() {
  _tp.clear();
  if (_obj) ResourcesManager::Unload(_path, _obj, true);
  _obj = nullptr;
}

}  // namespace HotFix_Project
