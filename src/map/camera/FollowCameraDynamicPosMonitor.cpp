/*
 * Turns the position of an interface object into a point in the scene, by way of the screen: the
 * interface camera gives the screen point, and the effect camera gives the place behind it. The
 * constructor also loads an optional effect and hangs it on that object; Dispose lets both go.
 */
#include "map/camera/FollowCameraDynamicPosMonitor.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "ui/effects/PanelEffects.h"

namespace HotFix_Project {

using Engine::Camera, Engine::Object, Engine::Vector3;

FollowCameraDynamicPosMonitor::FollowCameraDynamicPosMonitor(
    std::vector<TemplateConfigPtr> templateConfigList, Object* tran, Camera* effectCamera, Camera* uiCamera,
    std::string path)
    : BaseAnimEffectMonitor(std::move(templateConfigList)),
      _tran(tran),
      _effectCamera(effectCamera),
      _uiCamera(uiCamera),
      _effectPath(std::move(path)) {
  InitEffect();
}

void FollowCameraDynamicPosMonitor::InitEffect() {
  if (_effectPath.empty()) return;
  _effectObj = ResourcesManager::LoadSceneObject(_effectPath, true);
  if (!_effectObj) return;
  _effect = _effectObj->Get<UIEffectControllerComponent>();
  _effectObj->SetParent(_tran, false);
  // Set after the parent, so that zero means the middle of the place.
  _effectObj->SetLocalPosition(Vector3(0));
}

// While it flies the place or a camera may end: then the last target holds.
Vector3 FollowCameraDynamicPosMonitor::UpdateTargetPos() {
  if (_tran && _uiCamera && _effectCamera) {
    Vector3 screen = _uiCamera->WorldToScreen(_tran->Position());
    targetPos = CameraUtil::GetWorldPosOnPlane(*_effectCamera, screen, true);
  }
  return targetPos;
}

// Runs again from the destructor after an explicit Dispose; the cleared object makes the second
// call do nothing. Unload needs the path, so that is cleared afterwards.
void FollowCameraDynamicPosMonitor::UnloadEffect() {
  if (_effectObj) ResourcesManager::Unload(_effectPath, _effectObj, true);
  _effectPath.clear();
  _effectObj = nullptr;
  _effect = nullptr;
}

void FollowCameraDynamicPosMonitor::Dispose() {
  _tran = nullptr;
  UnloadEffect();
}

}  // namespace HotFix_Project
