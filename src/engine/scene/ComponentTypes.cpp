#include <unordered_map>

#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SceneText.h"
#include "engine/draw/SkinnedMeshRenderer.h"

namespace Engine {

namespace {

struct Types {
  std::unordered_map<std::string, const ComponentType*> byName;
  template <class T>
  void Add(const char* name) {
    byName[name] = &ComponentTypeOf<T>();
  }

  Types() {
    Add<Camera>("Camera");
    Add<LineRenderer>("LineRenderer");
    Add<MeshRenderer>("MeshRenderer");
    Add<ParticleSystem>("ParticleSystem");
    Add<SceneText>("SceneText");
    Add<SkinnedMeshRenderer>("SkinnedMeshRenderer");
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
