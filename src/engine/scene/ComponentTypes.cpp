#include <unordered_map>

#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Animator.h"

namespace Engine {

namespace {

struct Types {
  std::unordered_map<std::string, const ComponentType*> byName;
  template <class T>
  void Add(const char* name) {
    byName[name] = &ComponentTypeOf<T>();
  }

  Types() {
    Add<Animation>("Animation");
    Add<Animator>("Animator");
    Add<Camera>("Camera");
    Add<MeshRenderer>("MeshRenderer");
    Add<SpriteRenderer>("SpriteRenderer");
  }
};
constinit Global<Types> types;

}  // namespace

void RegisterComponentType(std::string_view name, const ComponentType& type) {
  types->byName[std::string(name)] = &type;
}

const ComponentType* FindComponentType(std::string_view name) {
  auto found = types->byName.find(std::string(name));
  return found == types->byName.end() ? nullptr : found->second;
}

}  // namespace Engine
