/*
 * Moves, turns, fades and fills objects, and hands the events of animations on to callbacks. The
 * classes work apart from one another; those with an Update of their own take the frame's length
 * from the engine's clock and write the result to their object or its renderer. SyncAlphaAnimator
 * alone shares state: syncGroups holds one leader and the members by group, and whoever is enabled
 * copies the leader's phase, value and direction.
 */
#include "ui/widgets/Animators.h"

#include "Code/Framework/scene/CameraUtil.h"
#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/kit/Controls.h"
#include "engine/scene/Fields.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object, Engine::Ref, Engine::Vector3;

namespace {

struct SyncGroups {
  Ref<SyncAlphaAnimator> leader;
  std::unordered_map<int32_t, std::vector<Ref<SyncAlphaAnimator>>> members;
};
constinit Engine::Global<SyncGroups> syncGroups;

}  // namespace

SyncAlphaAnimator* SyncAlphaAnimator::GetLeader(int32_t group) {
  Ref<SyncAlphaAnimator>& leader = syncGroups->leader;
  if (leader && leader->IsEnabled()) return leader;
  for (const Ref<SyncAlphaAnimator>& member : syncGroups->members[group])
    if (member && member->IsEnabled()) leader = member;
  // May still be null or switched off when no member of the group runs, so OnEnable checks again
  // and takes the lead itself.
  return leader;
}

void SyncAlphaAnimator::OnEnable() {
  SyncAlphaAnimator* leader = GetLeader(syncGroup);
  if (!leader || !leader->IsEnabled()) leader = this;
  syncGroups->leader = leader;
  SetTweenFactor(leader->TweenFactor());
  SetValue(leader->GetValue());
  Play(leader->GetDirection() == Direction::Forward);

  auto& members = syncGroups->members[syncGroup];
  // Members do not sign off when they are disabled, which is why GetLeader tests each one; only
  // those that are gone are dropped here.
  std::erase_if(members, [](const auto& member) { return !member; });
  if (std::ranges::find(members, Ref<SyncAlphaAnimator>(this)) == members.end()) members.emplace_back(this);
}

void SyncAlphaAnimator::Describe(Engine::Fields& fields) {
  PropertyTweener::Describe(fields);
  fields("syncGroup", syncGroup);
}

float ProgressBarWay::Read(const Object& object) {
  const auto* bar = object.Get<Engine::ProgressBar>();
  return bar ? bar->Value() : 0;
}

void ProgressBarWay::Write(Object& object, float to) {
  auto* bar = object.Get<Engine::ProgressBar>();
  if (!bar) return;
  bar->SetValue(to);
  if (bar->foregroundWidget) bar->foregroundWidget->UpdateAnchors();
  bar->ForceUpdate();
}

void AnimationCurveMove::Move(Object* newTarget, float newSpeed, bool newIsUI, bool follows) {
  uitarget = newTarget;
  speed = newSpeed;
  isUI = newIsUI;
  move = true;
  // Aims once in any case: a flight that does not follow keeps this target, while one that follows
  // aims anew in every Update. If the target object vanishes on the way, the last place and
  // direction stand.
  CalcTarget();
  calcTarget = follows;
}

void AnimationCurveMove::CalcTarget() {
  if (!uitarget) return;
  target = uitarget->Position();
  const Engine::Camera *uiCamera = UIUtils::UICamera(), *mainCamera = UIUtils::MainCamera();
  if (!isUI && uiCamera && mainCamera) {
    // The target lies where the interface camera sees it, so its place goes over the screen into
    // the main camera's world. If either camera is missing it stays unconverted.
    Vector3 onScreen = uiCamera->WorldToScreen(target);
    target = ::Frame::Utils::GameCameraUtils::GetWorldPos(*mainCamera, Engine::Vector2(onScreen));
  }
  dir = Engine::Normalized(target - object.Position());
}

void AnimationCurveMove::Update() {
  if (!move) return;
  if (calcTarget) CalcTarget();
  float wayLeft = glm::distance(object.Position(), target);
  // The curve gives the step itself, not a share of the way: at speed 2 and a frame of 0.02 it is
  // read at 0.04. Cut to the way left, or the object could shoot past the target.
  float step = std::min(curve.At(Engine::Time().delta * speed), wayLeft);
  object.SetPosition(object.Position() + dir * step);
  if (glm::distance(object.Position(), target) > (isUI ? 0.05f : 0.5f)) return;
  move = false;
  Engine::Destroy(&object);
}

void AnimationCurveMove::Describe(Engine::Fields& fields) { fields("curve", curve); }

AnimationEventListener* AnimationEventListener::Get(Object& object, bool addNew) {
  auto* found = object.GetBelow<AnimationEventListener>();
  if (found || !addNew) return found;
  auto* animator = object.GetBelow<Engine::Animator>();
  if (animator) return &animator->object.Add<AnimationEventListener>();
  Engine::LogError("Can't find a child with Aniamtor.");
  return nullptr;
}

void AnimationEventListener::OnMessage(std::string_view method, std::string_view text) {
  if (method == "VoidFrameEvent") onVoidFrame();
  // Text that is no number still calls the handler, with 0.
  if (method == "FloatFrameEvent") onFloatFrame(Engine::ParseNumber<float>(text).value_or(0));
  if (method == "IntFrameEvent") onIntFrame(Engine::ParseInt32(text).value_or(0));
  if (method == "StringFrameEvent") onStringFrame(std::string(text));
  if (method == "ObjectFrameEvent") onObjectFrame(std::string(text));
}

void UVAnimComponent::OnStart() {
  area = {tilingX, tilingY, 0, 0};
  renderer = object.Get<Engine::Renderer>();
}

void UVAnimComponent::Update() {
  if (!renderer) return;
  // A long frame counts as 0.0333 at most, so the picture does not jump after a stall.
  float step = std::clamp(Engine::Time().smoothDelta, 0.0f, 0.0333f);
  // Keeps the offset small however long it runs: 0.995 + 0.01 becomes 0.005. With a negative speed
  // it stays between -1 and 0.
  area.z = std::fmod(area.z + step * xSpeed, 1.0f);
  area.w = std::fmod(area.w + step * ySpeed, 1.0f);
  // Starts from the present properties, so that the others set on the renderer survive.
  Engine::PropertyBlock block = renderer->Properties();
  block.vectors.Set("textureArea", area);
  renderer->SetProperties(std::move(block));
}

void UVAnimComponent::Describe(Engine::Fields& fields) {
  fields("xSpeed", xSpeed);
  fields("ySpeed", ySpeed);
  fields("tilingX", tilingX);
  fields("tilingY", tilingY);
}

void Rotate::Update() {
  waited += Engine::Time().delta < 0 ? 0.033f : Engine::Time().delta;
  if (waited < interval) return;
  // Turns by all the time waited, so the interval does not change the speed: at rate 90 and
  // interval 0.1, frames of 0.04 turn at the third, by 0.12 * 90 = 10.8 degrees for an axis of
  // length 1.
  const float step = std::exchange(waited, 0.0f);
  Engine::Quaternion turn = Engine::FromEuler(axis * step * rate);
  // The order decides the axes: turn on the left goes about the world's, on the right about the
  // object's own.
  if (useWorldSpace) {
    object.SetRotation(turn * object.Rotation());
  } else {
    object.SetLocalRotation(object.LocalRotation() * turn);
  }
}

void Rotate::Describe(Engine::Fields& fields) {
  fields("axis", axis);
  fields("rate", rate);
  fields("useWorldSpace", useWorldSpace);
  fields("interval", interval);
}

void SequencePlayAnimationComponent::SwitchAnimationTo(int32_t index) {
  // Past the end it starts over: 5 in a queue of 3 gives 2. The check keeps an empty queue from a
  // division by zero.
  if (!animationQueue.empty()) currentPlayerIndex = index % static_cast<int32_t>(animationQueue.size());
}

void SequencePlayAnimationComponent::Describe(Engine::Fields& fields) {
  fields("animationQueue", animationQueue);
  fields("cyclePerAction", cyclePerAction);
}

}  // namespace HotFix_Project
