/*
 * Draws batches of mesh copies once in each late update. AddBathRender hooks the manager into
 * UpdateManager when its list is empty, and OnLateUpdate then lets each live, active batch show
 * itself. For a BaseBatchRender both ways end in one DrawItem per copy and differ only in where
 * the property values come from.
 */
#include "map/draw/BatchRenderManager.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/UpdateManager.h"
#include "engine/base/Round.h"
#include "engine/draw/DrawList.h"

namespace HotFix_Project {

void BaseBatchRender::Show(int32_t index, const Engine::PropertyBlock* values) const {
  Engine::DrawItem item;
  item.mesh = mesh;
  item.material = mat;
  item.values = values;
  // BatchCount must not exceed the number of matrices, since at() throws beyond the last one.
  item.toWorld = BatchMatrix4x4().at(static_cast<size_t>(index));
  item.layer = Layer();
  if (mat) item.queue = mat->queue;
  Engine::DrawOnce(item);
}

// Neighbours that look alike go out in one call anyway.
void BaseBatchRender::OnGPUInstanceRender() {
  for (int32_t i = 0; i < BatchCount; i++) Show(i, BatchMatBlock());
}
void BaseBatchRender::OnNormalRender() {
  for (int32_t i = 0; i < BatchCount; i++) Show(i, GetObjMatBlock(i));
}

void BatchRenderManager::AddBathRender(IBatchRender* batch) {
  if (!batch) return;
  std::erase(_list, nullptr);  // those that have gone
  // Batches can go without Clear being called, so the old registration is removed first and the
  // handler never stands twice.
  if (_list.empty()) Clear(), UpdateManager::AddLateUpdate({this, &BatchRenderManager::OnLateUpdate});
  _list.push_back(batch);
}

void BatchRenderManager::Clear() {
  _list.clear();
  UpdateManager::RemoveLateUpdate({this, &BatchRenderManager::OnLateUpdate});
}

void BatchRenderManager::OnLateUpdate() {
  Engine::Round round;
  // The loop runs over a copy, so a batch may register another or clear the list while it draws.
  for (const auto& batch : std::vector(_list)) {
    if (!batch || !batch->IsActive()) continue;
    const bool hasOwnWay = TheGameConfig().IS_SUPPORT_GPU_INSTANCE && batch->IsSupportGPUInstance();
    round.Call([&] { hasOwnWay ? batch->OnGPUInstanceRender() : batch->OnNormalRender(); });
  }
  round.End();
}

}  // namespace HotFix_Project
