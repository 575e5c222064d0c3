// Makes one body of the parts of a hero: body, face, clothes and hair, each of which came with bones of its
// own.
#pragma once

#include <span>

#include "Code/Framework/core/Names.h"
#include "engine/draw/SkinnedMeshRenderer.h"

namespace Frame {

class CombineSkinnedComponent {
 public:
  static constexpr int32_t COMBINE_TEXTURE_MAX = 2048;  // pixels on each side
  static constexpr const char* MaterialPath = "Res/Shared/Materials/Hero/HeroMaterial.mat";

  // Whether the parts share one material, with the textures of all side by side, instead of keeping their
  // own.
  bool combine = false;

  ~CombineSkinnedComponent() { Dispose(); }

  // The skeleton carries the whole body afterwards; the parts may go. Parts that are none are left out.
  Engine::SkinnedMeshRenderer& CombineObject(Engine::Object& skeleton,
                                             std::span<Engine::SkinnedMeshRenderer* const> parts);
  void Dispose();

 private:
  void ShareMaterial(Engine::SkinnedMeshRenderer& body);

  std::vector<Engine::Ref<Engine::Asset>> made;  // the shared material and what it needs
};

}  // namespace Frame
