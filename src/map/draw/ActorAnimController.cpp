/*
 * Turns a direction and a state into the name of a clip and plays it on the animator found below
 * the object. The setters store their value and rebuild the name and the mirroring, but the new
 * clip starts only with PlayAnim or DelayPlay. Events from the clips go on to one registered
 * listener. Two smaller components pass on the end of a clip and start clips at random points.
 */
#include "map/draw/ActorAnimController.h"

#include "engine/animation/Animator.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"

using Engine::Animator;

namespace {

// By direction: the clips of the west are those of the east, mirrored.
struct Look {
  const char* name;
  bool isMirrored;
};
// Indexed by Direction, so the order must stay that of the enum: NW is 1 and gives the NE clips,
// mirrored.
constexpr Look looks[] = {{"N", false}, {"NE", true},  {"E", true},  {"SE", true},
                          {"S", false}, {"SE", false}, {"E", false}, {"NE", false}};
constexpr const char* stateNames[] = {"stand", "move", "swing", "die", "attack"};

Engine::Routine PlayAtFrameEnd(Engine::Ref<ActorAnimController> controller) {
  auto frameEnd = Engine::EndOfFrame();
  co_await frameEnd;
  // The controller may have gone or been switched off during the wait. The name is read only now,
  // so a state set after DelayPlay in the same frame is the one that plays.
  if (controller && controller->object.IsActive() && controller->Anim())
    controller->Anim()->Play(controller->CurAnimName());
}

}  // namespace

void ActorAnimController::OnCreate() {
  _animator = object.GetBelow<Animator>(true);
  sizeOrign = object.LocalScale();
  sizeFlip = sizeOrign * Engine::Vector3(-1, 1, 1);
  RefreshAnimName();
}

Animator* ActorAnimController::Anim() const { return _animator; }

void ActorAnimController::SetAnimDirection(Direction direction) {
  _direction = direction;
  RefreshAnimName();
}

void ActorAnimController::SetAnimState(State state) {
  _state = state;
  RefreshAnimName();
}

void ActorAnimController::RefreshAnimName() {
  // While the animator is off, name and scale stay as they were although the new direction or
  // state is stored; the next setter called while it is on catches up.
  if (!_animator || !_animator->object.IsActive()) return;
  const Look& look = looks[static_cast<int32_t>(_direction)];
  object.SetLocalScale(look.isMirrored ? sizeFlip : sizeOrign);
  curAnimName = std::string(look.name) + "_" + stateNames[static_cast<int32_t>(_state)];
}

void ActorAnimController::PlayAnim() {
  if (!object.IsActive() || (_animator && _animator->Play(curAnimName))) return;
  const Engine::Object* model = object.Parent() ? object.Parent()->Parent() : nullptr;
  Engine::LogError(model ? "not ===" + model->name + ",curAnimName=" + curAnimName
                         : "not animName===" + curAnimName);
}

void ActorAnimController::DelayPlay() { Engine::StartRoutine(this, PlayAtFrameEnd(this)); }

void ActorAnimController::OnMessage(std::string_view function, std::string_view text) {
  if (function != "AnimEvent" || !_animEventCallBack) return;
  EventCallback held = _animEventCallBack;  // the soldier may be gone after the blow
  held(text);
}

// Two smaller ones

void AnimEventController::OnMessage(std::string_view function, std::string_view text) {
  if (function == "OnAnimFinish" && animCallBack) animCallBack(text);
}

void AnimatorRandomPlayer::Describe(Engine::Fields& fields) {
  fields("anis", anis);
  fields("stateNames", stateNames);
}

void AnimatorRandomPlayer::OnEnable() {
  for (size_t i = 0; i < anis.size(); i++) {
    if (!anis[i]) continue;
    const Engine::AnimationClip* current = anis[i]->Current();
    // A list shorter than anis will do: the rest go by the name of their current clip, and an
    // animator with neither is left alone.
    std::string state = i < stateNames.size() ? stateNames[i] : "";
    if (state.empty() && current) state = current->name;
    if (!state.empty()) anis[i]->Play(state, Engine::Chance().Share());
  }
}
