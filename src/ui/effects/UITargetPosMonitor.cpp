/*
 * Gives the target of a flight its reactions: a short dip at each arrival and an optional effect
 * at the end. The effect is loaded with the monitor, so it is ready when the last thing lands, and
 * is unloaded by a timer or by Dispose, whichever comes first.
 */
#include "ui/effects/UITargetPosMonitor.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "ui/effects/PanelEffects.h"

namespace HotFix_Project {

using namespace Engine;

UITargetPosMonitor::UITargetPosMonitor(std::vector<TemplateConfigPtr> configs, Object* tran,
                                       std::string effectPath)
    : BaseAnimEffectMonitor(std::move(configs)), _targetTran(tran), _effectPath(std::move(effectPath)) {
  // A dip cut short by an earlier monitor may have left it smaller.
  if (_targetTran) _targetTran->SetLocalScale(1);
  InitEffect();
}

void UITargetPosMonitor::InitEffect() {
  if (_effectPath.empty() || !_targetTran) return;
  _effectObj = ResourcesManager::LoadSceneObject(_effectPath, true);
  if (!_effectObj) return;
  _effect = _effectObj->Get<UIEffectControllerComponent>();
  AttachChild(*_targetTran, *_effectObj);
}

void UITargetPosMonitor::OnStageAnimDone(Object*) {
  if (!_targetTran) return;
  // Arrivals can come faster than a dip lasts. Without the reset the next dip would start from a
  // half-shrunk target and return to that size.
  _tweener.Kill();
  _targetTran->SetLocalScale(1);
  _tweener = ScaleTo(*_targetTran, 0.8f, 0.1f).SetLoops(2, Loops::BackAndForth);
}

void UITargetPosMonitor::OnAllAnimDone(const BaseTemplateConfig::ObjectList& list) {
  if (_effect) {
    _effect->Play();
    // The play is over and may let go of this.
    _handle = CallAfter(nullptr, 1.5, [this, self = shared_from_this()] { UnloadEffect(); });
  }
  BaseAnimEffectMonitor::OnAllAnimDone(list);
}

void UITargetPosMonitor::UnloadEffect() {
  // The timer and Dispose both end here; the cleared reference keeps the second call from
  // unloading again.
  _handle.Cancel();
  if (_effectObj) ResourcesManager::Unload(_effectPath, _effectObj, true);
  _effectObj = nullptr;
  _effect = nullptr;
}

void UITargetPosMonitor::Dispose() {
  // From here on an arrival no longer moves the target.
  _targetTran = nullptr;
  UnloadEffect();
}

}  // namespace HotFix_Project
