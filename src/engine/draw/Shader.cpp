#include "engine/draw/Shader.h"

#include <map>

#include "engine/base/Global.h"

namespace Engine {

namespace {

using Blend = Shader::Blend;

struct Shaders {
  std::map<std::string, Shader, std::less<>> byName{
      {"Sprite", {}},
      {"Add", {.blend = Blend::Add}},
      {"Multiply", {.blend = Blend::Multiply}},
      {"Solid", {.blend = Blend::None, .hidesWhatIsBehind = true, .twoSided = false}},
      {"Lit", {.blend = Blend::None, .hidesWhatIsBehind = true, .twoSided = false, .lit = true}},
  };
};
constinit Global<Shaders> shaders;

}  // namespace

void DefineShader(std::string name, Shader shader) { shaders->byName[std::move(name)] = shader; }

const Shader& FindShader(std::string_view name) {
  auto found = shaders->byName.find(name);
  return found == shaders->byName.end() ? shaders->byName.find("Sprite")->second : found->second;
}

}  // namespace Engine
