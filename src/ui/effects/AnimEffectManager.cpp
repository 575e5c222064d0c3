/*
 * Turns the settings of each kind into motions for one object, and starts the plays. The kinds
 * that move things work out a start from the object's index and spawnSpeed, then put it below a
 * root, a carrier or a follower. All tweens are made at once, so phases follow each other only
 * through their delays. The motion or time given as the last one decides when the effect is over.
 * The manager's own methods prepare the flash or the text and pass everything on to Play.
 */
#include "ui/effects/AnimEffectManager.h"

#include "Code/Framework/scene/GameInstance.h"
#include "engine/base/Random.h"

namespace HotFix_Project {

using namespace Engine;

// Fly to a place

void FlyToPosAnimEffect::CreateAnim(BaseAnimEffect& anim) const {
  float time = anim.AnimInfo.time, burstTime = time / 2, flightTime = time - burstTime;
  float start = delay + anim.index / spawnSpeed;
  // With a time of 1, a speed of 10 and no delay, the object of index 5 starts at 0.5, its burst
  // ends at 1.0 and its flight begins at 0.9. The factor takes in the start as well, so later
  // objects overlap more; for index 0 it is 0.45 against 0.5.
  float flight = (start + burstTime) * 0.9f;  // the end of the burst goes over into it

  // The carrier spins, grows and flies while the object inside only rocks, so the two rotations
  // don't overwrite each other.
  Object& carrier = anim.TakeCarrier(rootTran);
  carrier.SetLocalAngles({0, Chance().Between(0.0f, 360.0f), 0});
  anim.Run(RotateLocal(carrier, Vector3(0), time), start).SetEase(Ease::Linear);

  anim.Obj->SetLocalAngles({0, 0, -10});
  // This rocks without end until OnAnimDone kills it, so it can't be the motion that ends the
  // effect.
  anim.Run(Rotate(*anim.Obj, {0, 0, 20}, 1, Turn::AddWorld), start + Chance().Between(0.0f, 0.5f))
      .SetEase(Ease::InOutSine)
      .SetLoops(-1, Loops::BackAndForth);

  carrier.SetLocalScale(0.01f);
  anim.Run(ScaleTo(carrier, 1, burstTime), start).SetEase(Ease::OutBack);

  Vector3 place = UpdateTargetPos(anim.AnimInfo.startPos, radius, height, randomHeight, {0, 0, 1});
  useLocal ? carrier.SetLocalPosition(place) : carrier.SetPosition(place);

  anim.Run(ScaleTo(carrier, 0.5f, flightTime), flight).SetEase(Ease::Linear);
  // The effect keeps a copy of the function and calls it until the end, so whatever it captures
  // has to live as long. Its places must be in the space that useLocal picks.
  if (targetPosFunc) return anim.MoveLast(carrier, targetPosFunc, useLocal, flightTime, flight);
  Vector3 target = anim.AnimInfo.targetPos;
  anim.RunLast(useLocal ? MoveLocal(carrier, target, flightTime) : Move(carrier, target, flightTime), flight)
      .SetEase(Ease::Linear);
}

Vector3 FlyToPosAnimEffect::UpdateTargetPos(Vector3 startPos, float radius, float height, float randomHeight,
                                            Vector3 upDir) {
  Vector3 place = RandomPointOnPlane(startPos + height * upDir, upDir, radius);
  // On top of the scatter each object is raised by one to two times randomHeight: 0.5 gives 0.5 to
  // 1.
  place.y += Chance().Between(randomHeight, 2 * randomHeight);
  return place;
}

Vector3 FlyToPosAnimEffect::RandomPointOnPlane(Vector3 position, Vector3 normal, float radius) {
  // The cross product lies in the plane, but is zero when the random vector is zero or parallel to
  // the normal, and zero can't be normalized; hence the repeat. The normal itself must not be
  // zero, or this never ends.
  Vector3 way(0);
  while (way == Vector3(0)) way = glm::cross(Chance().InSphere(), normal);
  way = Normalized(way);
  // Keeps the scatter on the upper side of the centre.
  way.y = std::abs(way.y);
  way.x *= Chance().Share() * radius * 2;
  way.y *= Chance().Share() * radius;
  way.z *= Chance().Share() * radius;
  return position + way;
}

// Fly out of a row

Vector3 FlyToUIAnimEffect::UpdateTargetPos(int32_t index, int32_t totalCount, Vector3 startPos,
                                           float cellWidth, float height, float angle) {
  // Centres the row on the start: three objects 100 apart stand at -100, 0 and 100. A positive
  // angle leans them to the left.
  float first = -(totalCount - 1) * cellWidth / 2;
  return startPos +
         Vector3(first + index * cellWidth - std::sin(angle) * height, std::cos(angle) * height, 0);
}

void FlyToUIAnimEffect::CreateAnim(BaseAnimEffect& anim) const {
  const BaseAnimEffectInfo& info = anim.AnimInfo;
  float stayTime = info.time * 0.7f, flightTime = info.time - stayTime;
  // The delay counts twice, before and after the stay. With a time of 1, a delay of 0.1 and a
  // speed of 10, index 2 flies at 0.2 + 0.1 + 0.7 + 0.1 = 1.1 and lands at 1.4.
  float flight = anim.index / spawnSpeed + startDelay + stayTime + startDelay;

  anim.PlaceBelow(&GameInstance::UIPoolTran());
  anim.Obj->SetLocalPosition(
      UpdateTargetPos(anim.index, info.animCount, info.startPos, cellWidth, height, angle));
  anim.Obj->SetLocalScale(0.01f);
  // Growing is cut to the stay, so that it is done before the flight begins to scale the same
  // object.
  anim.Run(ScaleTo(*anim.Obj, 1, std::min(0.25f, stayTime)), anim.index / spawnSpeed).SetEase(Ease::OutBack);
  anim.Run(ScaleTo(*anim.Obj, 0.7f, flightTime), flight).SetEase(Ease::Linear);
  anim.RunLast(MoveLocal(*anim.Obj, info.targetPos, flightTime), flight).SetEase(Ease::Linear);
}

void FlyToUIFollowTargetAnimEffect::CreateAnim(BaseAnimEffect& anim) const {
  const BaseAnimEffectInfo& info = anim.AnimInfo;
  float growTime = info.time * 0.7f, flightTime = info.time - growTime;
  float start = anim.index / spawnSpeed + startDelay;
  float flight = start + growTime + startDelay;
  // The middle key carries the object a quarter past its place before it settles there.
  static const Curve overshoot({{0, 0, 2, 6.31f}, {0.4f, 1.25f, 0.54f, 0.54f}, {1, 1, 0, 0}});

  if (targetTran) {
    anim.TakeFollower(*targetTran, rootTran);
  } else {
    anim.PlaceBelow(&GameInstance::UIPoolTran());
  }
  Object& object = *anim.Obj;
  object.SetLocalScale(0.01f);
  object.SetLocalPosition(info.startPos);
  anim.Run(ScaleTo(object, 1.7f, growTime), start).SetEase(Ease::OutBack);
  // The row is centred on the parent's origin, not on startPos; with a follower that is the
  // followed thing.
  Vector3 place =
      FlyToUIAnimEffect::UpdateTargetPos(anim.index, info.animCount, Vector3(0), cellWidth, height, angle);
  anim.Run(MoveLocal(object, place, growTime), start).SetEase(overshoot);
  anim.Run(ScaleTo(object, 0.5f, flightTime), flight).SetEase(Ease::Linear);
  // The function has to give places local to the object's parent.
  if (targetPosFunc) return anim.MoveLast(object, targetPosFunc, true, flightTime, flight);
  anim.RunLast(MoveLocal(object, info.targetPos, flightTime), flight).SetEase(Ease::Linear);
}

// Texts, pops and flashes

void UpAndFadeOutAnimEffect::CreateAnim(BaseAnimEffect& anim) const {
  const BaseAnimEffectInfo& info = anim.AnimInfo;
  float start = anim.index / spawnSpeed + fixedDelay;
  if (targetTran) {
    anim.TakeFollower(*targetTran, rootTran);
  } else {
    anim.PlaceBelow(&GameInstance::UIPoolTran());
  }
  anim.Obj->SetLocalPosition(info.startPos);
  // The same delay as the fade, so the start is told when the text appears.
  anim.TellStart(start);
  anim.FadeTo(targetAlpha, info.time, start);
  anim.RunLast(JumpLocal(*anim.Obj, info.targetPos, jumpPower, 1, info.time), start);
}

void PunchAndShrinkAnimEffect::CreateAnim(BaseAnimEffect& anim) const {
  const BaseAnimEffectInfo& info = anim.AnimInfo;
  // The stay counts from the start of the punch. With a time of 1, a stay of 0.4 and a speed of
  // 10, the first object punches from 0.1 to 0.4 and shrinks from 0.5 to 0.8.
  float punchTime = (info.time - stayTime) / 2;
  float start = (anim.index + 1) / spawnSpeed;
  anim.home = isUI ? &GameInstance::UIPoolTran() : &GameInstance::HideRoot();
  if (targetTran) {
    anim.TakeFollower(*targetTran, nullptr);
  } else {
    anim.Obj->SetPosition(info.startPos);
    anim.Obj->SetActive(true);
  }
  anim.Obj->SetLocalScale(targetScale);
  anim.Run(PunchScale(*anim.Obj, Vector3(punchScale), punchTime), start);
  anim.RunLast(ScaleTo(*anim.Obj, startScale, punchTime), start + stayTime);
}

void ShowEffectAnimEffect::CreateAnim(BaseAnimEffect& anim) const {
  Object& carrier = anim.TakeCarrier(rootTran);
  carrier.SetLocalScale(1);
  carrier.SetLocalPosition(anim.AnimInfo.startPos);
  // No tween runs here, so the clock alone ends the effect.
  anim.WaitLast(anim.AnimInfo.time);
}

// The manager

AnimEffectHandlePtr AnimEffectManager::PlayFlyToPosAnimEffect(BaseAnimEffectInfo info,
                                                              const FlyToPosAnimEffect& kind) {
  // The flash is a play of its own. The caller gets only the handle of the flying objects, so
  // stopping that one leaves the flash to run out.
  auto flash = std::make_shared<ResourceTemplateConfig>();
  flash->Init(ResourceTemplateConfig::CURRENCY_DOLLAR, true, true);
  Play({.objList = flash->ObjList(),
        .startPos = info.startPos,
        .targetPos = info.targetPos,
        .time = info.time,
        .monitor = std::make_shared<BaseAnimEffectMonitor>(flash)},
       ShowEffectAnimEffect{.rootTran = kind.rootTran});
  return Play(std::move(info), kind);
}

AnimEffectHandlePtr AnimEffectManager::PlayUpAndFadeOutAnimEffect(BaseAnimEffectInfo info,
                                                                  const FloatingText& text,
                                                                  const UpAndFadeOutAnimEffect& kind) {
  auto label = std::make_shared<TextTemplateConfig>();
  label->Init(text.str, text.boldFont, text.fontSize, text.color, Label::TextEffect::Outline, {0, 0, 0, 1},
              {1.5f, 1.5f});
  if (!info.monitor) info.monitor = std::make_shared<BaseAnimEffectMonitor>();
  // The label joins what the monitor already holds, to be disposed with it when the play is done.
  info.monitor->templateConfigList.push_back(label);
  info.objList = label->ObjList();
  // Replaces any target the caller gave: from a height of 100 the text goes to 350 or to -150.
  info.targetPos = info.startPos + Vector3(0, text.isUp ? 250 : -250, 0);
  return Play(std::move(info), kind);
}

}  // namespace HotFix_Project
