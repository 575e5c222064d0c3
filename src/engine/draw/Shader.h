// What a material's shader name stands for: one of the few ways in which a surface reaches the picture.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace Engine {

struct Shader {
  enum class Blend : int32_t { None, Normal, Add, Multiply };

  Blend blend = Blend::Normal;
  bool hidesWhatIsBehind = false;  // writes depth
  bool showsThrough = false;       // also where something nearer was drawn
  bool twoSided = true;
  bool lit = false;  // by the scene's light, when the mesh has normals
};

// The engine has "Sprite", "Add", "Multiply", "Solid" and "Lit"; others may be defined beside them.
void DefineShader(std::string name, Shader shader);
// An unknown name reads as "Sprite".
const Shader& FindShader(std::string_view name);

}  // namespace Engine
