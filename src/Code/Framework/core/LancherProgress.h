// How far loading is, at the start and at every change of the scene: each task tells its own share from 0 to
// 1, and the loading screen shows all of them as one, by their weights.
#pragma once

#include <memory>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

namespace HotFix {

enum class LoadingTaskID : int32_t {
  LoadLocalConfig,
  LoadServerConfig,
  LoadResConfig,
  UpdateRes,
  LoadStaticConfig,
  PreLoad,
  UnLoadScene,
  LoadScene,
  InitScene
};

struct EnumExtend {
  static float GetRadio(LoadingTaskID id);  // the task's weight; throws for what is no task
};

class LancherProgressHandle : public ::Frame::Utils::Singl<LancherProgressHandle> {
 public:
  // A task counts from its first report on. Reports may go back, and beyond 1.
  void UpdateLoadingTaskProgress(LoadingTaskID id, float progress);
  float QueryLoadingTaskProgress() const;
  void RemoveAllLoadingTask() { tasks.Clear(); }

  Engine::Callback<> CloseWindow;  // the screen that shows all this has done its work

 private:
  struct TaskInfo {
    float progress, maxProgress;
  };
  Engine::OrderedMap<LoadingTaskID, TaskInfo> tasks;
};

// Where a single load tells how far it is.
enum class LancherProgressType : int32_t { LoadResConfig, LoadServerConfig, LoadDLL };
struct LancherProgressHolder {
  float progress = 0;
  LancherProgressType type{};
};
using ProgressHolder = std::shared_ptr<LancherProgressHolder>;

}  // namespace HotFix

namespace HotFix_Project {
using ::HotFix::LancherProgressHandle;
using ::HotFix::LoadingTaskID;
}  // namespace HotFix_Project
