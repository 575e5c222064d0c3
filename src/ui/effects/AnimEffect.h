// Things that fly, float and pop: coins to the resource bar, items into the bag, a "+100" over a castle. One
// play animates a list of objects, one after the other, and counts them home:
//
//   auto play = AnimEffectManager::Instance().PlayFlyToPosAnimEffect(
//       {.objList = coins->ObjList(), .startPos = from, .targetPos = to, .time = 1, .monitor = monitor},
//       {.radius = 80, .height = 40, .rootTran = &GameInstance::UIPoolTran(), .useLocal = true});
//   play->AnimInfo().OnAllAnimDoneAction.Add({this, &Panel::OnCoinsHome});
//
// An effect ends when its last motion does, when its object is gone, or when the play is stopped. Whatever it
// took from the pool is back there then. All times are seconds of game time.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/scene/Object.h"
#include "engine/scene/Tween.h"
#include "ui/effects/TemplateConfig.h"

namespace HotFix_Project {

class UIFollowTarget;

// Watches a play from outside: may lead it to a moving target, and gives back what was loaded for it.
class BaseAnimEffectMonitor : public std::enable_shared_from_this<BaseAnimEffectMonitor> {
 public:
  bool Active = true;
  Engine::Vector3 targetPos{0};
  std::vector<TemplateConfigPtr> templateConfigList;

  explicit BaseAnimEffectMonitor(std::vector<TemplateConfigPtr> configs = {})
      : templateConfigList(std::move(configs)) {}
  explicit BaseAnimEffectMonitor(TemplateConfigPtr config) : templateConfigList{std::move(config)} {}
  virtual ~BaseAnimEffectMonitor() = default;

  virtual Engine::Vector3 UpdateTargetPos() { return targetPos; }
  virtual void OnAnimStart(Engine::Object*) {}
  virtual void OnStageAnimDone(Engine::Object*) {}
  virtual void OnAllAnimDone(const BaseTemplateConfig::ObjectList& list);
  virtual void Stop() { Active = false; }
  virtual void Dispose() {}
};

using AnimEffectMonitorPtr = std::shared_ptr<BaseAnimEffectMonitor>;

// One play. The monitor hears of everything before the others do.
struct BaseAnimEffectInfo {
  using ObjectList = BaseTemplateConfig::ObjectList;

  ObjectList objList;
  Engine::Vector3 startPos{0}, targetPos{0};  // in the world or below some object, as the effect says
  float time = 1;                             // from which each effect takes the lengths of its motions
  AnimEffectMonitorPtr monitor = nullptr;

  int32_t animCount = 0;  // still on their way
  Engine::Event<Engine::Object*> OnStartAnimAction = {}, OnStageAnimDoneAction = {};
  Engine::Event<const ObjectList&> OnAllAnimDoneAction = {};
};

// One object on its way. The kinds of effects say what it does, each motion with the seconds until it begins.
class BaseAnimEffect {
 public:
  const BaseAnimEffectInfo& AnimInfo;
  const Engine::Ref<Engine::Object> Obj;
  const int32_t index;

  BaseAnimEffect(const BaseAnimEffectInfo& info, int32_t index)
      : AnimInfo(info), Obj(info.objList[index]), index(index) {}

  // Puts the object below a root, which may be none, or below something there that carries it: an empty
  // object, or one that keeps over a thing in the world.
  void PlaceBelow(Engine::Object* root);
  Engine::Object& TakeCarrier(Engine::Object* root);
  void TakeFollower(Engine::Object& target, Engine::Object* root);
  // Where it goes in the end. None: back to the pool that lent it.
  Engine::Ref<Engine::Object> home;

  Engine::Tween& Run(Engine::Tween tween, float delay);
  void FadeTo(float alpha, float seconds, float delay);  // unseen before, and whole again afterwards
  void TellStart(float delay);

  // Its end is the effect's: a motion, a way to a target that may move, or a time.
  Engine::Tween& RunLast(const Engine::Tween& tween, float delay) { return last = Run(tween, delay); }
  void MoveLast(Engine::Object& mover, const std::function<Engine::Vector3()>& target, bool isLocal,
                float seconds, float delay);
  void WaitLast(float seconds);

 private:
  friend class BaseAnimEffectHandle;
  bool HasStarted();  // true once
  bool IsOver();
  bool HasArrived();
  void OnAnimDone();

  std::vector<Engine::Tween> tweens;
  Engine::Tween last;
  std::optional<double> startTime, endTime;
  bool fades = false;
  Engine::Ref<Engine::Object> carrier;
  Engine::Ref<UIFollowTarget> follower;

  struct MovingTarget {
    Engine::Ref<Engine::Object> mover;
    std::function<Engine::Vector3()> place;
    bool isLocal;
    double start, end;
  };
  std::optional<MovingTarget> movingTarget;
};

class BaseAnimEffectHandle : public std::enable_shared_from_this<BaseAnimEffectHandle> {
 public:
  using CreateAnim = std::function<void(BaseAnimEffect& anim)>;

  // A play without objects stays active and never tells of an end.
  static std::shared_ptr<BaseAnimEffectHandle> PlayAnim(BaseAnimEffectInfo info,
                                                        const CreateAnim& createAnim);

  bool Active() const { return active; }
  BaseAnimEffectInfo& AnimInfo() { return info; }
  // Ends its effects now, as if they were over.
  void StopAnim();
  static void StopAllAnim();

 private:
  friend struct PlayingEffects;
  void Step();
  void End(const std::shared_ptr<BaseAnimEffect>& anim);
  void Finish();

  BaseAnimEffectInfo info;
  std::vector<std::shared_ptr<BaseAnimEffect>> anims;  // those on their way
  bool active = false;
};

using AnimEffectHandlePtr = std::shared_ptr<BaseAnimEffectHandle>;

}  // namespace HotFix_Project
