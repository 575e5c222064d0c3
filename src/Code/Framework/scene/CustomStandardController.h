// Drives the effects of the shader "CustomStandard" on every material below its object: the shine that turns
// with the view, and dissolving. Materials are shared, so all who use them show the same.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/draw/Material.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

class CustomStandardController : public Engine::Component {
 public:
  float m_fCapIntensity = 0, m_fMatCapRotation = 0;
  float m_fDissolveLength = 0.2f, m_fDissolveCut = 0;

  // Finds the materials again, when the object has got its renderers.
  void ReGetMats();

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  std::vector<Engine::Ref<Engine::Material>> m_arrMaterial;
};

}  // namespace HotFix_Project
