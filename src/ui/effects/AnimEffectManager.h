// The kinds of effects, and the one door to play them. Each kind is what it needs to know and one method that
// says how an object moves.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "ui/effects/AnimEffect.h"

namespace HotFix_Project {

struct AnimEffectConst {
  // The flash where gained resources land.
  static constexpr const char* ANIM_EFFECT_RESOURCE_ADD_EFFECT_PATH =
      "Res/Prefabs/Effects/UI/ui_lighting_small.prefab";
};

// Objects burst out around the start, turning and rocking, then gather at the target.
struct FlyToPosAnimEffect {
  float radius = 3, height = 5, randomHeight = 0.5f;  // of the burst: to the sides, to the back, and upwards
  float spawnSpeed = 10;                              // objects a second
  std::function<Engine::Vector3()> targetPosFunc = nullptr;  // of a target that moves
  Engine::Ref<Engine::Object> rootTran = nullptr;
  bool useLocal = false;  // the places are the root's own, not the world's
  float delay = 0;

  void CreateAnim(BaseAnimEffect& anim) const;
  static Engine::Vector3 UpdateTargetPos(Engine::Vector3 startPos, float radius, float height,
                                         float randomHeight, Engine::Vector3 upDir);
  static Engine::Vector3 RandomPointOnPlane(Engine::Vector3 position, Engine::Vector3 normal, float radius);
};

// Objects stand in a row over the start, then fly off one by one.
struct FlyToUIAnimEffect {
  float cellWidth = 0, height = 0;  // from one to the next, and above the start
  float spawnSpeed = 10;
  float angle = 0;  // in radians, by which the way up is tilted
  float startDelay = 0;

  void CreateAnim(BaseAnimEffect& anim) const;
  static Engine::Vector3 UpdateTargetPos(int32_t index, int32_t totalCount, Engine::Vector3 startPos,
                                         float cellWidth, float height, float angle);
};

// The same for what comes out of something in the world: they grow out of it into the row, one after the
// other.
struct FlyToUIFollowTargetAnimEffect {
  float cellWidth = 0, height = 0, spawnSpeed = 10, angle = 0, startDelay = 0;
  std::function<Engine::Vector3()> targetPosFunc = nullptr;
  Engine::Ref<Engine::Object> targetTran = nullptr, rootTran = nullptr;

  void CreateAnim(BaseAnimEffect& anim) const;
};

// An object jumps away and fades, over something in the world where there is a target.
struct UpAndFadeOutAnimEffect {
  float jumpPower = 0;
  float spawnSpeed = 10;
  float fixedDelay = 0;
  float targetAlpha = 0;
  Engine::Ref<Engine::Object> targetTran = nullptr, rootTran = nullptr;

  void CreateAnim(BaseAnimEffect& anim) const;
};

// An object pops up, stays and shrinks away. It remains its owner's.
struct PunchAndShrinkAnimEffect {
  float startScale = 0, targetScale = 1, punchScale = 0;  // in the end; while it stays; and how far it pops
  float stayTime = 0;
  float spawnSpeed = 10;
  Engine::Ref<Engine::Object> targetTran = nullptr;
  bool isUI = true;

  void CreateAnim(BaseAnimEffect& anim) const;
};

// An object shows for the time of the play.
struct ShowEffectAnimEffect {
  Engine::Ref<Engine::Object> rootTran = nullptr;

  void CreateAnim(BaseAnimEffect& anim) const;
};

struct FloatingText {
  std::string str;
  Engine::Color color;
  int32_t fontSize = 28;
  bool boldFont = false;
  bool isUp = true;
};

class AnimEffectManager : public Singleton<AnimEffectManager> {
 public:
  template <class Kind>
  AnimEffectHandlePtr Play(BaseAnimEffectInfo info, Kind kind) {
    return BaseAnimEffectHandle::PlayAnim(std::move(info),
                                          [&](BaseAnimEffect& anim) { kind.CreateAnim(anim); });
  }

  // With a flash where they start.
  AnimEffectHandlePtr PlayFlyToPosAnimEffect(BaseAnimEffectInfo info, const FlyToPosAnimEffect& kind);
  AnimEffectHandlePtr PlayFlyToUIAnimEffect(BaseAnimEffectInfo info, const FlyToUIAnimEffect& kind) {
    return Play(std::move(info), kind);
  }
  // Makes the text itself: the play needs a start, a time and perhaps a monitor.
  AnimEffectHandlePtr PlayUpAndFadeOutAnimEffect(BaseAnimEffectInfo info, const FloatingText& text,
                                                 const UpAndFadeOutAnimEffect& kind);
  AnimEffectHandlePtr PlayPunchAndShrinkAnimEffect(BaseAnimEffectInfo info,
                                                   const PunchAndShrinkAnimEffect& kind) {
    return Play(std::move(info), kind);
  }
};

}  // namespace HotFix_Project
