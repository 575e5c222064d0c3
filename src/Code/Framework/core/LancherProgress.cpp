/*
 * Reports the start's progress as an average of its tasks, weighted by `weights`.
 */
#include "Code/Framework/core/LancherProgress.h"

namespace HotFix {

namespace {

// Indexed by the number of the LoadingTaskID, so the order must follow that enum.
constexpr float weights[] = {1, 1, 1, 50, 50, 50, 30, 20, 50};

bool IsTask(LoadingTaskID id) {
  return id >= LoadingTaskID::LoadLocalConfig && id <= LoadingTaskID::InitScene;
}

}  // namespace

float EnumExtend::GetRadio(LoadingTaskID id) {
  if (!IsTask(id)) throw std::logic_error("未知原因没找到类型");
  return weights[static_cast<int32_t>(id)];
}

void LancherProgressHandle::UpdateLoadingTaskProgress(LoadingTaskID id, float progress) {
  if (IsTask(id)) tasks.Set(id, {progress, EnumExtend::GetRadio(id)});
}

float LancherProgressHandle::QueryLoadingTaskProgress() const {
  float sum = 0, done = 0;
  for (const auto& [id, task] : tasks) sum += task.maxProgress;
  // With weights 50 and 30, the first done and the second at 0, this gives 0.625. Only tasks
  // reported so far count, so a new one can lower the result.
  for (const auto& [id, task] : tasks) done += task.progress * (task.maxProgress / sum);
  return done;
}

}  // namespace HotFix
