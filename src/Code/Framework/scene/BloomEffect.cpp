/*
 * While enabled, keeps one material of its own among the passes of the camera on the same object.
 * Update copies the fields into it again and again, so changed settings show without enabling
 * anew.
 */
#include "Code/Framework/scene/BloomEffect.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

void BloomEffect::Describe(Engine::Fields& fields) {
  fields("intensity", intensity);
  fields("threshold", threshold);
  fields("blurSize", blurSize);
}

void BloomEffect::OnEnable() {
  auto* camera = object.Get<Engine::Camera>();
  if (!camera) return;
  material = &Engine::Material::Create("Res/Shaders/Bloom");
  camera->passes.emplace_back(material);
  Update();
}

void BloomEffect::OnDisable() {
  // The pass goes before its material is destroyed, so the camera is not left holding it.
  if (auto* camera = object.Get<Engine::Camera>()) std::erase(camera->passes, material);
  Engine::DestroyAsset(material);
}

void BloomEffect::Update() {
  if (!material) return;
  float aspect = object.Get<Engine::Camera>()->Aspect();
  material->values.floats.Set("_Intensity", intensity);
  material->values.floats.Set("_Threshold", threshold);
  // Width and height differ, so the reach across is divided: at an aspect of 2, 0.012 of the
  // height is 0.006 of the width.
  material->values.SetColor("_Reach", {blurSize / aspect, blurSize, 0, 0});
}

}  // namespace HotFix_Project
