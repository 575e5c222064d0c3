// Names the shaders that materials will ask for later, so that they come with the object that carries this
// and stay as long as it does.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/draw/Shader.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class ShaderAssetReference : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Shader>> shaders;

  void Describe(Engine::Fields& fields) override;
};

}  // namespace HotFix_Project
