/*
 * Keeps the launcher's single routine component reachable from its creation until Dispose, which
 * clears the pointer first, then stops its routines and destroys it.
 */
#include "boot/LancherRoutine.h"

#include <stdexcept>

#include "engine/scene/Object.h"

namespace HotFix {

namespace {
constinit Engine::Ref<LancherRoutine> instance;
}

LancherRoutine& LancherRoutine::Instance() {
  if (!instance) throw std::logic_error("没有初始化LancherRoutine");
  return *instance;
}

void LancherRoutine::OnCreate() { instance = this; }

void LancherRoutine::Dispose() {
  instance = nullptr;
  Engine::StopRoutines(this);  // those of this frame, too
  Engine::Destroy(this);
}

}  // namespace HotFix
