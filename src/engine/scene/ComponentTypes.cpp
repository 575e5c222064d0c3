/*
 * Keeps one table from component names to their types, filled with the engine's own when it is
 * first used, be that by a registration or a lookup.
 */
#include <unordered_map>
#include <utility>

#include "engine/base/Global.h"
#include "engine/scene/Component.h"

namespace Engine {

void RegisterEngineComponents();  // program/Kinds.cpp, which stands above all folders that have any

namespace {

struct Types {
  std::unordered_map<std::string, const ComponentType*> byName;
  bool hasEngines = false;
};
constinit Global<Types> types;

auto& ByName() {
  // The flag goes up before the call, so a RegisterComponentType made inside it finds the flag set
  // and does not start the round again.
  if (!std::exchange(types->hasEngines, true)) RegisterEngineComponents();
  return types->byName;
}

}  // namespace

void RegisterComponentType(std::string_view name, const ComponentType& type) {
  // A second registration of a name replaces the first.
  ByName()[std::string(name)] = &type;
}

const ComponentType* FindComponentType(std::string_view name) {
  auto found = ByName().find(std::string(name));
  return found == ByName().end() ? nullptr : found->second;
}

}  // namespace Engine
