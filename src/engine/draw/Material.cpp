/*
 * Makes materials and hands them out again: fresh ones, copies, and one for each shader name that
 * its users share. EffectMaterials builds on the same copies and sets keywords and values on them
 * to grey or highlight a picture. Lookups of values fall back from the material to its shader.
 */
#include "engine/draw/Material.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/Global.h"
#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"

namespace Engine {

namespace {
constinit Global<std::unordered_map<std::string, Ref<Material>>> sharedMaterials;
}

std::optional<Color> PropertyBlock::GetColor(const std::string& name) const {
  const Vector4* value = vectors.Find(name);
  if (!value) return std::nullopt;
  return Color{value->r, value->g, value->b, value->a};
}

void PropertyBlock::Clear() {
  vectors.Clear();
  floats.Clear();
  textures.Clear();
}

Material& Material::Create(std::string shader) {
  Material& material = *new Material();
  material.name = shader;
  material.shader = std::move(shader);
  return material;
}

const Material& Material::Shared(const std::string& shader) {
  Ref<Material>& material = (*sharedMaterials)[shader];
  if (!material) material = &Create(shader);
  return *material;
}

Material& Material::Copy(const Material& original) {
  Material& copy = *new Material();
  copy.name = original.name;
  copy.shader = original.shader;
  copy.values = original.values;
  copy.keywords = original.keywords;
  copy.queue = original.queue;
  return copy;
}

bool Material::HasValue(const std::string& name) const {
  const PropertyBlock& common = Shader::Find(shader).values;
  // Asks only whether the name is set; a value of 0 counts as had.
  for (const PropertyBlock* block : {&values, &common})
    if (block->vectors.Contains(name) || block->floats.Contains(name) || block->textures.Contains(name))
      return true;
  return false;
}

void Material::SetKeyword(const std::string& keyword, bool on) {
  // Taken out first, so that a keyword switched on twice stands in the list once.
  std::erase(keywords, keyword);
  if (on) keywords.push_back(keyword);
}

bool Material::HasKeyword(std::string_view keyword) const {
  return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

void Material::VisitAssets(const std::function<void(Asset*)>& visit) const {
  for (const auto& [name, texture] : values.textures) visit(texture);
}

Material& EffectMaterials::Get(const Material* original, const std::string& shader, int32_t effect) {
  Ref<Material>& held = materials[effect];
  // The effect alone is the key: original and shader matter only on the first call for it. Call
  // Clear before asking with others.
  if (held) return *held;
  Material& made = original ? Material::Copy(*original) : Material::Create("Sprite");
  if (!shader.empty()) made.shader = shader;
  // Exactly one of the two keywords ends up set. Effect 2 gives GRAYEFFECT_OFF with grey 0, and
  // HIGHLIGHTEFFECT_ON with highlight 0.35.
  auto set = [&](const std::string& keyword, const std::string& value, bool on, float strength) {
    made.SetKeyword(keyword + "_ON", on);
    made.SetKeyword(keyword + "_OFF", !on);
    made.values.floats.Set(value, on ? strength : 0);
  };
  set("GRAYEFFECT", "grey", effect & 1, 1);
  set("HIGHLIGHTEFFECT", "highlight", effect & 2, 0.35f);
  held = &made;
  return made;
}

void EffectMaterials::Clear() {
  // The copies belong to this object, so references that Get returned end here.
  for (auto& [effect, material] : materials) DestroyAsset(material);
  materials.Clear();
}

}  // namespace Engine
