// The number on a resource label that counts up when gained resources arrive. What is gained while it counts
// makes it count on, to the new number.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/kit/Label.h"
#include "engine/scene/Tween.h"

namespace HotFix_Project {

class AddResourceAnim : public Engine::Referable {
 public:
  enum class AnimStageEnum : int32_t { None, ScaleIn, ScrollNum, ScaleOut };

  Engine::Callback<> onEnd;  // the label says again what it says else

  explicit AddResourceAnim(Engine::Label& label) : _addText(&label) {}
  ~AddResourceAnim() override { Dispose(); }

  void ShowAnim(int64_t startNum, int64_t targetNum);
  void UpdateShowNum(int64_t targetNum);  // of what counts already; else nothing
  int64_t GetCurrShowNum() const { return _currShowNum; }
  AnimStageEnum Stage() const { return _animStage; }
  void Dispose() { _tweener.Kill(); }

 private:
  void OnScaleInDone();
  void OnScrollDone();
  void OnScaleOutDone();
  void UpdateCurrShowNum(int64_t num);

  AnimStageEnum _animStage = AnimStageEnum::None;
  Engine::Ref<Engine::Label> _addText;
  Engine::Tween _tweener;
  int64_t _startNum = 0, _targetNum = 0, _currShowNum = 0;
};

}  // namespace HotFix_Project
