/*
 * Puts a cloud over a block of tiles, changes its look, plays its touch animations and lets it
 * fade out. Init takes the cloud object and stores the record, after which WearCloud dresses it by
 * look and block id. Select and UnLock go through Trigger, which wakes the animator; Rest puts it
 * to sleep again after a deselection. OnDispose gives the cloud back, and can be called again when
 * it is already gone.
 */
#include "map/draw/MapSceneFogBlockRender.h"

#include "Code/Framework/core/RoutineManager.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/scene/Object.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr double fadeOutTime = 2, settleTime = 1;
constexpr Vector4 solidCloud{0.134f, 0.164f, 0.894f, 0.849f};  // of its picture
constexpr float mistQueue = 1480, cloudQueue = 1500;           // with the clouds' rims between them

Routine Rest(Ref<Animator> anim) {
  co_await Seconds(settleTime);
  if (anim) anim->SetEnabled(false);
}

}  // namespace

void MapSceneFogBlockRender::Init(const MapFogBlockData& record) {
  if (record.list.empty()) return;
  _tileRenderGo = MapResController::BlockEffectCloud();
  if (!_tileRenderGo) return;
  _tileRenderGo->SetParent(&MapResController::BlockEffectCloudContainer(), false);
  // The first tile is the left upper one; the cloud stands in the middle of all.
  Vector2Int first = record.list[0];
  // With a first tile of (10, 20) this is tile (13, 18), moved by 1 along z.
  centerPos = MapUtils::GridPosToWorldPos(first.x + 3, first.y - 2) + Vector3(0, 0, 1);
  _tileRenderGo->SetPosition(centerPos);
  _tileRenderGo->name = ToText(record.id);  // by which a touch finds the block
  collider = _tileRenderGo->GetBelow<Touchable>(true);
  anim = _tileRenderGo->GetBelow<Animator>(true);
  if (collider) collider->SetEnabled(true);
  if (anim) anim->SetEnabled(false);
  if (auto* piece = _tileRenderGo->GetBelow<MapPiece>(true)) {
    // As it was before it drifted away.
    piece->color = Color();
    piece->stretch = Vector2(1);
    piece->lift = 0;
  }
  look = CloudLook::Heaps;
  data = record;
  shownAt = Time().now;
  WearCloud();
  // Neighbours are not alike.
  Vector3 scale = _tileRenderGo->LocalScale();
  // Ids 10, 11 and 20 give 11, 12 and 22: 10 is mirrored, the next one and the one ten further are
  // not. The abs undoes a mirroring that a reused cloud may still have.
  scale.x = std::abs(scale.x) * ((record.id / 10 + record.id) % 2 ? -1.0f : 1.0f);
  _tileRenderGo->SetLocalScale(scale);
  _tileRenderGo->SetActive(true);
}

void MapSceneFogBlockRender::Trigger(const char* name) {
  // A Rest still waiting from an earlier "No" would switch the animator off in the middle of this
  // animation.
  _routine.Stop();
  if (!anim) return;
  anim->SetEnabled(true);
  anim->SetTrigger(name);
}

void MapSceneFogBlockRender::WearCloud() {
  auto* piece = _tileRenderGo ? _tileRenderGo->GetBelow<MapPiece>(true) : nullptr;
  if (!piece) return;
  // The haze is picked by block id: 5 gives 25 / 7 % 3 = 0, the first one, and 6 gives 36 / 7 % 3
  // = 2, the third.
  constexpr const char* hazes[] = {"haze", "haze2", "haze3"};
  const bool isHeap = look == CloudLook::Heaps;
  const char* picture = isHeap                    ? "cloud"
                        : look == CloudLook::Mist ? "mist"
                                                  : hazes[data.id * data.id / 7 % 3];
  piece->sprite = Resources::Load<Sprite>(std::string("Res/Atlas/Clouds/") + picture);
  piece->shadow = isHeap ? Resources::Load<Sprite>("Res/Atlas/Clouds/cloudRim") : nullptr;
  piece->solid = isHeap ? solidCloud : Vector4(0);
  piece->queue = isHeap ? cloudQueue : mistQueue;
}

void MapSceneFogBlockRender::SetLook(CloudLook newLook) {
  const CloudLook old = std::exchange(look, newLook);
  if (old == newLook) return;
  WearCloud();
  // A drifting copy is made just for heaps that turn to mist after being shown for at least a
  // second; otherwise the look simply switches.
  if (old != CloudLook::Heaps || newLook != CloudLook::Mist || Time().now < shownAt + settleTime) return;
  // This local render ends with the method, so the callback of UnLock finds self empty and returns
  // the cloud through the reference it captured.
  MapSceneFogBlockRender leaving;  // the heaps, which drift away by themselves
  leaving.Init(data);
  leaving.UnLock();
}

void MapSceneFogBlockRender::Select(bool isSelect) {
  Trigger(isSelect ? "Yes" : "No");
  // Has to follow Trigger, which stops the running routine.
  if (!isSelect) _routine = StartRoutine(this, Rest(anim));
}

void MapSceneFogBlockRender::UnLock() {
  if (!_tileRenderGo) return;
  if (collider) collider->SetEnabled(false);
  Trigger("fade_out");
  // The cloud goes back even when nobody keeps its render that long.
  CallAfter(_tileRenderGo.Get(), fadeOutTime, [self = Ref(this), cloud = _tileRenderGo] {
    if (self) return self->OnDispose();
    MapResController::UnLoadBlockCloudEffect(cloud);
  });
}

void MapSceneFogBlockRender::SwitchShowState() {
  if (_tileRenderGo) _tileRenderGo->SetActive(!_tileRenderGo->IsActive());
}

void MapSceneFogBlockRender::OnDispose() {
  _routine.Stop();
  if (!_tileRenderGo) return;
  MapResController::UnLoadBlockCloudEffect(_tileRenderGo);
  _tileRenderGo = nullptr;
}

}  // namespace HotFix_Project
