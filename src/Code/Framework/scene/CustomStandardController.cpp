/*
 * Collects the materials that use one particular shader, then writes the four fields into each of
 * them on every update. The list starts empty, so the fields have no effect until ReGetMats has
 * been called, and renderers added later need another call.
 */
#include "Code/Framework/scene/CustomStandardController.h"

#include "Code/Framework/scene/GameInstance.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

// Starts from an empty list, so it can be repeated. A material shared by two renderers is listed
// twice and merely gets the same values twice.
void CustomStandardController::ReGetMats() {
  m_arrMaterial.clear();
  for (const Engine::Renderer* renderer : object.GetAllBelow<Engine::Renderer>(true))
    for (const Engine::Ref<Engine::Material>& material : renderer->sharedMaterials)
      if (material && material->shader == GameInstance::CustomeStandardShader)
        m_arrMaterial.push_back(material);
}

void CustomStandardController::Describe(Engine::Fields& fields) {
  fields("capIntensity", m_fCapIntensity);
  fields("matCapRotation", m_fMatCapRotation);
  fields("dissolveLength", m_fDissolveLength);
  fields("dissolveCut", m_fDissolveCut);
}

void CustomStandardController::Update() {
  for (const Engine::Ref<Engine::Material>& material : m_arrMaterial) {
    // Only filled references were collected, so this catches those that have become empty since.
    if (!material) continue;
    material->values.floats.Set("_CapIntensity", m_fCapIntensity);
    material->values.floats.Set("_CapRotate", m_fMatCapRotation);
    material->values.floats.Set("_EdgeSize", m_fDissolveLength);
    material->values.floats.Set("_DissolveCut", m_fDissolveCut);
  }
}

}  // namespace HotFix_Project
