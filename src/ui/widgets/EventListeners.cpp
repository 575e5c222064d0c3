/*
 * Passes moments of an object's life to handlers, and plays the motions of a row of buttons.
 * EngineEventListener works out for itself whether a camera sees the object: LateUpdate tests its
 * live renderers against all cameras, and TellWhetherSeen reports only changes.
 * UIButtonAnimationComponent starts and reverses the position tweeners of its sprites, while its
 * Update brings them to light one by one.
 */
#include "ui/widgets/EventListeners.h"

#include "engine/base/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using Engine::Camera, Engine::Object, Engine::Vector3;

namespace {

// By the corners of its bounds. What reaches behind the camera counts as seen.
bool Sees(const Camera& camera, const Engine::Renderer& renderer) {
  if (!camera.Sees(renderer.object.layer)) return false;
  Engine::Bounds bounds = renderer.WorldBounds();
  Vector3 low(1e9f), high(-1e9f);
  for (int corner = 0; corner < 8; corner++) {
    // The three bits of corner choose the sides: 5 is binary 101, so x and z are high and y is
    // low.
    Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    Vector3 point = camera.WorldToViewport(bounds.center + bounds.extents * side);
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  if (high.z < 0) return false;
  // In perspective, corners behind the camera have no usable place in the picture, so the test of
  // the edges below cannot decide.
  if (low.z < 0 && !camera.orthographic) return true;
  return low.x <= 1 && high.x >= 0 && low.y <= 1 && high.y >= 0;
}

bool IsSeen(const Object& object) {
  std::vector<Camera*> cameras = Camera::All();
  for (Engine::Component* component : object.Components()) {
    auto* renderer = dynamic_cast<Engine::Renderer*>(component);
    if (!renderer || !renderer->IsLive()) continue;
    for (const Camera* camera : cameras)
      if (Sees(*camera, *renderer)) return true;
  }
  return false;
}

}  // namespace

void EngineEventListener::LateUpdate() {
  onLateFrame(object);
  // The test projects eight corners for each renderer and camera, so it is left out when nobody
  // listens.
  if (onShownToCamera || onHiddenFromCamera) TellWhetherSeen(IsSeen(object));
}

void EngineEventListener::OnDisable() {
  // Hidden is told before deactivated, and only if the object was seen.
  TellWhetherSeen(false);
  onDeactivated(object);
}

void EngineEventListener::TellWhetherSeen(bool isSeen) {
  if (isSeen == wasSeen) return;
  // Set before the handler runs, so that a call from within it does not tell the same change
  // twice.
  wasSeen = isSeen;
  (isSeen ? onShownToCamera : onHiddenFromCamera)(object);
}

namespace {

template <class Call>
void ForMotions(const std::vector<Engine::Ref<Object>>& objects, Call call) {
  for (Object* object : objects)
    if (auto* motion = object ? object->Get<Engine::PositionTweener>() : nullptr) call(*motion);
}

}  // namespace

void UIButtonAnimationComponent::Play() {
  isPlay = true;
  ForMotions(sprites, [](auto& motion) { motion.PlayForward(); });
}

void UIButtonAnimationComponent::ResetToBeginning() {
  ForMotions(sprites, [](auto& motion) { motion.ResetToBeginning(); });
}

void UIButtonAnimationComponent::Recover() {
  ForMotions(sprites, [](auto& motion) { motion.PlayReverse(); });
}

void UIButtonAnimationComponent::Update() {
  double now = Engine::Time().RealTime();
  if (!isPlay || sprites.empty() || now - timeStart <= timeDelay) return;
  timeStart = now;
  // spCount is never set back, so a later Play finds the row complete and only the tweeners it
  // started run. The first time, three sprites with a delay of 0.1 appear at about 0, 0.1 and 0.2
  // seconds, and playing ends one delay later.
  if (spCount == sprites.size()) {
    isPlay = false;
    return;
  }
  Engine::Ref<Object> next = sprites[spCount++];
  // An empty entry still uses up its turn and its delay.
  if (!next) return;
  next->SetActive(true);
  ForMotions({next}, [](auto& motion) { motion.PlayForward(); });
}

void UIButtonAnimationComponent::Describe(Engine::Fields& fields) {
  fields("sprites", sprites);
  fields("isPlay", isPlay);
  fields("timeDelay", timeDelay);
}

void AutoVisibleComponent::Describe(Engine::Fields& fields) { fields("render", render); }

}  // namespace HotFix_Project
