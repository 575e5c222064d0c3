// How a window comes onto the screen and leaves it. A window has one animation, which the panel manager plays
// forward and backwards; it tells when it is over, by the clock, whatever became of the motion.
#pragma once

#include <any>
#include <functional>

#include "engine/base/Math.h"
#include "engine/kit/Tweener.h"
#include "ui/panel/SteadyTimer.h"

namespace HotFix_Project {

enum class PanelAnimationTypeEnum : int32_t { OpenAndClose, Open, Close, None };
enum class PanelAnimationZoomTypeEnum : int32_t { Expand, Shrink };

struct PanelAnimationConst {
  static constexpr float DEFAULT_ANIM_TIME = 0.3f;
  static constexpr float DEFAULT_ANIM_ZOOM_EXPAND_SHOW_ORIGINAL_SCALE = 0.85f;
  static constexpr float DEFAULT_ANIM_ZOOM_SHRINK_SHOW_ORIGINAL_SCALE = 2.5f;
};

class BasePanelAnimation {
 public:
  const PanelAnimationTypeEnum AnimType;
  const float AnimTime;

  BasePanelAnimation(PanelAnimationTypeEnum animType, float animTime)
      : AnimType(animType), AnimTime(animTime) {}
  virtual ~BasePanelAnimation() = default;

  // Calls `onDone` after the time, or at once when the window can't be seen.
  void PlayAnim(Engine::Object* window, float time, bool reverse, std::function<void()> onDone);
  void StopAnim();  // without calling anything
  bool IsPlayingForward() const { return isPlaying && !isReverse; }
  bool IsPlayingReverse() const { return isPlaying && isReverse; }

  // What the panel asked for under its bit ANIMATED.
  std::any animParameter;

 protected:
  virtual void Play(Engine::Object& window, float time, bool reverse) = 0;
  virtual void Finish() = 0;  // jumps to the end of what still moves
  virtual void Stop() = 0;

 private:
  void PlayAnimDone();

  std::function<void()> onDone;
  SteadyTimer timer;
  bool isPlaying = false, isReverse = false;
};

class PanelZoomAnimation : public BasePanelAnimation {
 public:
  Engine::Vector3 OffsetPos{0};  // where it comes from, if it moves as well
  PanelAnimationZoomTypeEnum showZoomAnimType = PanelAnimationZoomTypeEnum::Expand;
  PanelAnimationZoomTypeEnum hideZoomAnimType = PanelAnimationZoomTypeEnum::Shrink;

  using BasePanelAnimation::BasePanelAnimation;

 protected:
  void Play(Engine::Object& window, float time, bool reverse) override;
  void Finish() override;
  void Stop() override;

 private:
  Engine::Ref<Engine::ScaleTweener> _tweenScale;
  Engine::Ref<Engine::PositionTweener> _tweenPos;
};

// Slides the window, or the object that the panel names under its bit ANIMATED.
class PanelPosAnimation : public BasePanelAnimation {
 public:
  PanelPosAnimation(Engine::Vector3 startPos, Engine::Vector3 targetPos, PanelAnimationTypeEnum animType,
                    float animTime)
      : BasePanelAnimation(animType, animTime), _startPos(startPos), _targetPos(targetPos) {}

 protected:
  void Play(Engine::Object& window, float time, bool reverse) override;
  void Finish() override;
  void Stop() override;
  Engine::Ref<Engine::PositionTweener> _tweenPos;

 private:
  Engine::Vector3 _startPos, _targetPos;
};

class PanelAlphaAnimation : public BasePanelAnimation {
 public:
  using BasePanelAnimation::BasePanelAnimation;

 protected:
  void Play(Engine::Object& window, float time, bool reverse) override;
  void Finish() override;
  void Stop() override;

 private:
  Engine::Ref<Engine::AlphaTweener> _tweenAlpha;
};

}  // namespace HotFix_Project
