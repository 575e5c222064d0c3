// Lets what is bright shine over its surroundings, in all that the camera on its object shows.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/draw/Material.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class BloomEffect : public Engine::Component {
 public:
  float intensity = 0.6f;
  float threshold = 0.75f;  // how bright it must be, from 0 to 1
  float blurSize = 0.012f;  // how far it shines, as a share of the picture's height

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  Engine::Ref<Engine::Material> material;
};

}  // namespace HotFix_Project
