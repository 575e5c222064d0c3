// Moves one value of something on the interface, once: a number on a label, a bar, a place. Screens keep the
// handles in a list and stop them together before they play their entrance again.
//
//   anims.push_back(SimpleAnimManager::Instance().PlayScaleSimpleAnim(*icon, Vector3(0), Vector3(1), 0.3f));
//   SimpleAnimManager::StopAnim(anims);
#pragma once

#include <string>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Tween.h"

namespace HotFix_Project {

// Stopping leaves the value where it is, and tells nobody. Letting go of it leaves it running.
class SimpleAnim {
 public:
  SimpleAnim() = default;
  SimpleAnim(Engine::Tween tween) : tween(std::move(tween)) {}
  SimpleAnim(Engine::AlphaTweener& fade) : fade(&fade) {}

  void StopAnim();

 private:
  Engine::Tween tween;
  Engine::Ref<Engine::AlphaTweener> fade;
};

class SimpleAnimManager : public Singleton<SimpleAnimManager> {
 public:
  using Done = Engine::Callback<>;  // not called when it is stopped

  // The format has a place {0} for the number; none: the number alone.
  SimpleAnim PlayLabelSimpleAnim(Engine::Label& label, int64_t startValue, int64_t endValue, float delay = 0,
                                 const std::string& formatKey = "", Done onComplete = nullptr);
  SimpleAnim PlayProgressSimpleAnim(Engine::ProgressBar& progressBar, float progress, float delay = 0,
                                    Done onComplete = nullptr);
  SimpleAnim PlayAlphaSimpleAnim(Engine::Object& target, float startValue, float endValue, float duration,
                                 Done onComplete = nullptr, float delay = 0);
  // These two keep their own value during the delay; a turn has its start at once.
  SimpleAnim PlayScaleSimpleAnim(Engine::Object& go, Engine::Vector3 start, Engine::Vector3 end,
                                 float duration, float delay = 0, Done callback = nullptr,
                                 Engine::Ease ease = Engine::Ease::OutQuad);
  SimpleAnim PlayLocalPosSimpleAnim(Engine::Object& go, Engine::Vector3 start, Engine::Vector3 end,
                                    float duration, float delay = 0, Done callback = nullptr,
                                    Engine::Ease ease = Engine::Ease::OutQuad);
  SimpleAnim PlayRotationSimpleAnim(Engine::Object& target, Engine::Vector3 startValue,
                                    Engine::Vector3 endValue, float duration, float delay = 0,
                                    Engine::Turn mode = Engine::Turn::Shortest,
                                    Engine::Ease ease = Engine::Ease::OutQuad, Done onComplete = nullptr);

  static void StopAnim(std::vector<SimpleAnim>& list);
};

}  // namespace HotFix_Project
