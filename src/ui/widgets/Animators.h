// Components that keep things in motion: blinking in step, filling bars, turning, flying to a target.
#pragma once

#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/draw/Renderer.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

// Kinds of their own, so that the kit's tweeners, which Begin uses, stay apart from these on the same object.
struct SyncAlphaWay : Engine::AlphaWay {};
struct ProgressBarWay : Engine::TweenedValue<float> {
  static float Read(const Engine::Object& object);
  static void Write(Engine::Object& object, float to);
};

// Fades to and fro together with all others: whoever comes to life joins in where they are.
class SyncAlphaAnimator : public Engine::PropertyTweener<SyncAlphaWay> {
 public:
  int32_t syncGroup = 0;

  SyncAlphaAnimator() { from = to = 1; }
  static Engine::AlphaTweener& Begin(Engine::Object& object, float duration, float target) {
    return Engine::AlphaTweener::Begin(object, duration, target);
  }
  // The one to follow: the present leader, of whatever group, else the last one that runs in this group.
  static SyncAlphaAnimator* GetLeader(int32_t group);

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
};

class ProgressBarAnimator : public Engine::PropertyTweener<ProgressBarWay> {
 public:
  ProgressBarAnimator() { from = to = 1; }
  static Engine::FillTweener& Begin(Engine::Object& object, float duration, float target) {
    return Engine::FillTweener::Begin(object, duration, target);
  }
};

// Flies to a place on the interface, which may move, and is gone when it arrives.
class AnimationCurveMove : public Engine::Component {
 public:
  Engine::Curve curve;  // the step of a frame, by its length and the speed

  // Seen from the interface, or else from the world below that place of it.
  void Move(Engine::Object* uitarget, float speed, bool isUI, bool calcTarget);
  void CalcTarget();

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  Engine::Ref<Engine::Object> uitarget;
  Engine::Vector3 target{0}, dir{0};
  float speed = 1;
  bool move = false, calcTarget = true, isUI = false;
};

// Hands on what the events of an animation call.
class AnimationEventListener : public Engine::Component {
 public:
  Engine::Callback<> onVoidFrame;
  Engine::Callback<float> onFloatFrame;
  Engine::Callback<int32_t> onIntFrame;
  Engine::Callback<const std::string&> onStringFrame, onObjectFrame;

  // On the object or below it; made, when asked, beside the first animator there.
  static AnimationEventListener* Get(Engine::Object& object, bool addNew);

  void OnMessage(std::string_view method, std::string_view text) override;
};

// Lets a surface's picture flow.
class UVAnimComponent : public Engine::Component {
 public:
  float xSpeed = 0, ySpeed = 0, tilingX = 1, tilingY = 1;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;

 private:
  Engine::Vector4 area{1, 1, 0, 0};  // scale, then offset
  Engine::Ref<Engine::Renderer> renderer;
};

class Rotate : public Engine::Component {
 public:
  Engine::Vector3 axis{0};
  float rate = 0;  // degrees a second, for each unit of the axis
  bool useWorldSpace = false;
  // Seconds from step to step; 0: in each picture. What is large and soft can do with fewer, as all that lies over
  // and under it is drawn anew each time.
  float interval = 0;

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  float waited = 0;
};

// Names animations to play in turn. Nothing plays them yet.
class SequencePlayAnimationComponent : public Engine::Component {
 public:
  std::vector<std::string> animationQueue;
  float cyclePerAction = 6;

  void SwitchAnimationTo(int32_t index);

  void Describe(Engine::Fields& fields) override;
  void OnStart() override { SwitchAnimationTo(0); }

 private:
  int32_t currentPlayerIndex = -1;
};

}  // namespace HotFix_Project
