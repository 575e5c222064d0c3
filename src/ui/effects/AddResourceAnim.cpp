/*
 * Takes one label through a chain of tweens: it grows in, counts to the target, shrinks away and
 * is then brought back. The completion callback of a stage puts the next tween into the one shared
 * handle, so killing that handle stops the whole chain. The stage decides whether a new target
 * joins the running count or starts the chain afresh.
 */
#include "ui/effects/AddResourceAnim.h"

#include "engine/base/Text.h"

namespace HotFix_Project {

using namespace Engine;

void AddResourceAnim::ShowAnim(int64_t startNum, int64_t targetNum) {
  if (!_addText) return;
  // A label that was shown anew has ended the motion without a word.
  bool runs = _tweener.IsActive();
  if (runs && (_animStage == AnimStageEnum::ScaleIn || _animStage == AnimStageEnum::ScrollNum))
    return UpdateShowNum(targetNum);
  _tweener.Kill();
  _startNum = startNum;
  _targetNum = targetNum;
  UpdateCurrShowNum(startNum);
  _animStage = AnimStageEnum::ScaleIn;
  _tweener = ScaleTo(_addText->object, 1, 0.5f);
  _tweener.SetOwner(this).SetEase(Ease::OutExpo).OnComplete({this, &AddResourceAnim::OnScaleInDone});
}

void AddResourceAnim::UpdateShowNum(int64_t targetNum) {
  if (_animStage != AnimStageEnum::ScaleIn && _animStage != AnimStageEnum::ScrollNum) return;
  _targetNum = targetNum;
  // While it still grows in, storing the target is enough, as OnScaleInDone reads it when it
  // builds the count.
  if (_animStage == AnimStageEnum::ScaleIn) return;
  // Measured from the first number, not the shown one: 55000 more takes 5.5 seconds, 2000 more the
  // least time of 4.
  float seconds = static_cast<float>(targetNum - _startNum) / 10000;
  _tweener.Retarget(targetNum, std::clamp(seconds, 4.0f, 6.0f), true);
}

void AddResourceAnim::OnScaleInDone() {
  _animStage = AnimStageEnum::ScrollNum;
  _tweener = TweenInt64(
      this, [this] { return _currShowNum; }, [this](int64_t now) { UpdateCurrShowNum(now); }, _targetNum,
      1.2f);
  _tweener.SetDelay(1).OnComplete({this, &AddResourceAnim::OnScrollDone});
}

void AddResourceAnim::OnScrollDone() {
  if (!_addText) return;
  _animStage = AnimStageEnum::ScaleOut;
  _tweener = ScaleTo(_addText->object, 0, 0.5f);
  _tweener.SetOwner(this).SetEase(Ease::InExpo).OnComplete({this, &AddResourceAnim::OnScaleOutDone});
}

void AddResourceAnim::OnScaleOutDone() {
  _animStage = AnimStageEnum::None;
  // The label goes on as it was before.
  if (onEnd) onEnd();
  if (_addText) _tweener = ScaleTo(_addText->object, 1, 0.25f).SetEase(Ease::OutBack);
}

void AddResourceAnim::UpdateCurrShowNum(int64_t num) {
  _currShowNum = num;
  if (_addText) _addText->SetText(ToText(num));
}

}  // namespace HotFix_Project
