/*
 * Carries a play from its creation to its cleanup. PlayAnim makes one effect for each object and
 * lists the handle in a global list that is stepped in every late update. A step reports starts,
 * ends the effects that are over and, once none is left, finishes the play. The effects gather
 * their tweens and whatever they borrow from the pool while they are created, and give it all back
 * in OnAnimDone.
 */
#include "ui/effects/AnimEffect.h"

#include "Code/Framework/scene/GameInstance.h"
#include "Code/Framework/scene/SceneObjectUtils.h"
#include "engine/base/Clock.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "ui/effects/ObjectPoolManager.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Engine;

void BaseAnimEffectMonitor::OnAllAnimDone(const BaseTemplateConfig::ObjectList&) {
  // The list is emptied before anything is disposed, so a second call finds nothing to dispose
  // twice.
  for (const TemplateConfigPtr& config : std::exchange(templateConfigList, {}))
    if (config) config->Dispose();
}

// One object

void BaseAnimEffect::PlaceBelow(Object* root) {
  Obj->SetParent(root, false);
  Obj->ResetPose();
  if (root) Obj->SetLayerBelow(root->layer);
  Obj->SetActive(true);
}

Object& BaseAnimEffect::TakeCarrier(Object* root) {
  carrier = ObjectPoolManager::Instance().SpawnEmptySceneObject()->go;
  SceneObjectUtils::SetParentToCurrentPos(Obj, carrier);
  carrier->SetParent(root, false);
  if (root) carrier->SetLayerBelow(root->layer);
  carrier->SetActive(true);
  Obj->SetActive(true);
  return *carrier;
}

void BaseAnimEffect::TakeFollower(Object& target, Object* root) {
  follower = &ObjectPoolManager::Instance().SpawnUIFollowTarget();
  if (root) {
    AttachChild(*root, follower->object);
    AttachChild(follower->object, *Obj);
  } else {
    SceneObjectUtils::SetParentToCurrentPos(Obj, &follower->object);
  }
  follower->target = &target;
  follower->SetEnabled(true);
  follower->disableIfInvisible = false;
  // Brought up to date before Visible() decides below whether the object shows at first.
  follower->ForceUpdate();
  follower->object.SetActive(true);
  Obj->SetActive(follower->Visible());
}

Tween& BaseAnimEffect::Run(Tween tween, float delay) {
  // The reference points into the vector and may dangle after the next Run, so ease and loops have
  // to be chained on at once.
  return tweens.emplace_back(std::move(tween)).SetDelay(delay);
}

void BaseAnimEffect::FadeTo(float alpha, float seconds, float delay) {
  Object& object = *Obj;
  fades = true;
  // Zero hides it during the delay. The tween doesn't read this value back: its getter gives 1, so
  // the fade begins from full.
  AlphaWay::Write(object, 0);
  Run(TweenFloat(
          &object, [] { return 1.0f; }, [&object](float now) { AlphaWay::Write(object, now); }, alpha,
          seconds),
      delay)
      .SetEase(Ease::OutSine);
}

void BaseAnimEffect::TellStart(float delay) { startTime = Time().now + delay; }
void BaseAnimEffect::WaitLast(float seconds) { endTime = Time().now + seconds; }

void BaseAnimEffect::MoveLast(Object& mover, const std::function<Vector3()>& target, bool isLocal,
                              float seconds, float delay) {
  RunLast(isLocal ? MoveLocal(mover, target(), seconds) : Move(mover, target(), seconds), delay)
      .SetEase(Ease::Linear);
  double start = Time().now + delay;
  movingTarget = {&mover, target, isLocal, start, start + seconds};
}

bool BaseAnimEffect::HasStarted() {
  // Without TellStart there is no start time, and the effect never reports a start.
  if (!startTime || Time().now < *startTime) return false;
  startTime.reset();
  return true;
}

bool BaseAnimEffect::IsOver() {
  if (!Obj || Obj->IsBeingDestroyed()) return true;
  // It floats on where the thing was that it followed.
  if (follower && !follower->target) follower->SetEnabled(false);
  // A set end time outranks the tweens; they are not asked then.
  if (endTime) return Time().now >= *endTime;
  return !last.IsActive() || HasArrived();
}

bool BaseAnimEffect::HasArrived() {
  if (!movingTarget || Time().now <= movingTarget->start) return false;
  auto& [mover, place, isLocal, start, end] = *movingTarget;
  Vector3 target = place();
  // The target is aimed at anew with only the time that is left, so its moving doesn't put off the
  // arrival: with an end at 5 seconds, a step at 4.8 leaves 0.2.
  float remaining = static_cast<float>(end - Time().now);
  if (remaining <= 0 || target == (isLocal ? mover->LocalPosition() : mover->Position())) return true;
  last.Retarget(target, remaining, true);
  return false;
}

void BaseAnimEffect::OnAnimDone() {
  // The tweens must die before the object goes home. An endless one would otherwise go on moving
  // an object that may serve elsewhere by then.
  for (Tween& tween : tweens) tween.Kill();
  ObjectPoolManager& pool = ObjectPoolManager::Instance();
  if (Obj && !Obj->IsBeingDestroyed()) {
    if (fades) AlphaWay::Write(*Obj, 1);
    Obj->SetParent(home ? home.Get() : &GameInstance::HideRoot(), false);
    if (!home) pool.Recycle("", Obj);
  }
  // Only now, when the object has left it; before, the object would go back to the pool along with
  // its carrier.
  if (carrier) pool.RecycleEmptySceneObject(carrier);
  if (follower) pool.RecycleUIFollowTarget(&follower->object);
}

// One play

struct PlayingEffects {
  std::vector<AnimEffectHandlePtr> handles;

  PlayingEffects() { Loop().Add(Stage::LateUpdateList, {this, &PlayingEffects::Step}); }
  void Step() {
    // Goes over a copy, since a finished play takes itself out of the list and callbacks may start
    // or stop others.
    for (const AnimEffectHandlePtr& handle : std::vector(handles))
      Guarded("An effect", [&] { handle->Step(); });
  }
};

namespace {
constinit Global<PlayingEffects> playing;
}

// The info moves into the handle first because the effects keep a reference to it, and animCount
// is set before createAnim because rows are centred by it. Nothing is stepped in here, so
// listeners added right after the call miss nothing.
AnimEffectHandlePtr BaseAnimEffectHandle::PlayAnim(BaseAnimEffectInfo info, const CreateAnim& createAnim) {
  auto handle = std::make_shared<BaseAnimEffectHandle>();
  handle->info = std::move(info);
  handle->active = true;
  int32_t count = handle->info.animCount = static_cast<int32_t>(handle->info.objList.size());
  for (int32_t i = 0; i < count; i++) {
    auto& anim = handle->anims.emplace_back(std::make_shared<BaseAnimEffect>(handle->info, i));
    // An object that is gone gets no motions, but its effect is listed all the same; the first
    // step finds it over and counts it off.
    if (anim->Obj) createAnim(*anim);
  }
  if (count > 0) playing->handles.push_back(handle);
  return handle;
}

void BaseAnimEffectHandle::Step() {
  for (const auto& anim : std::vector(anims)) {
    if (anim->HasStarted()) {
      if (info.monitor) info.monitor->OnAnimStart(anim->Obj);
      info.OnStartAnimAction(anim->Obj);
    }
    if (anim->IsOver()) End(anim);
  }
  if (anims.empty()) Finish();
}

void BaseAnimEffectHandle::End(const std::shared_ptr<BaseAnimEffect>& anim) {
  // A callback may have stopped the play during this step. What is no longer listed has ended
  // already and must not be counted again.
  if (!std::erase(anims, anim)) return;
  anim->OnAnimDone();
  info.animCount--;
  if (info.monitor) info.monitor->OnStageAnimDone(anim->Obj);
  info.OnStageAnimDoneAction(anim->Obj);
}

void BaseAnimEffectHandle::Finish() {
  // Leaving the global list may drop the last reference to this handle, and the callbacks still
  // need it.
  auto self = shared_from_this();
  if (!std::exchange(active, false)) return;
  std::erase(playing->handles, self);
  if (info.monitor) info.monitor->OnAllAnimDone(info.objList);
  info.OnAllAnimDoneAction(info.objList);
}

void BaseAnimEffectHandle::StopAnim() {
  if (anims.empty()) return;
  auto self = shared_from_this();
  for (const auto& anim : std::vector(anims)) End(anim);
  Finish();
}

void BaseAnimEffectHandle::StopAllAnim() {
  for (const AnimEffectHandlePtr& handle : std::vector(playing->handles)) handle->StopAnim();
}

}  // namespace HotFix_Project
