/*
 * Adds the one routine manager as a component to the object given to Init, which must not be null,
 * and keeps the reference that Instance hands out.
 */
#include "Code/Framework/core/RoutineManager.h"

#include <stdexcept>

#include "engine/scene/Object.h"

namespace Frame {

namespace {
constinit Engine::Ref<RoutineManager> instance;
}

void RoutineManager::Init(Engine::Object* object) {
  if (!object) throw std::invalid_argument("初始化携程管理器需要SceneObject参数不为空!");
  instance = &object->Add<RoutineManager>();
}

RoutineManager& RoutineManager::Instance() {
  if (!instance) throw std::logic_error("需要初始化或者卸载早了!");
  return *instance;
}

}  // namespace Frame
