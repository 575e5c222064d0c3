// How a surface is drawn: a shader by name and its values. The engine's few shaders read the values they know
// ("color", "mainTexture", "grey", "cutoff", "emission" and so on) and keep the others for those who ask.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"

namespace Engine {

class Texture;

// Values that stand in for those of a material, for one renderer.
class PropertyBlock {
 public:
  OrderedMap<std::string, Vector4> vectors;  // colours too
  OrderedMap<std::string, float> floats;
  OrderedMap<std::string, Ref<Texture>> textures;

  void SetColor(const std::string& name, Color color) {
    vectors.Set(name, {color.r, color.g, color.b, color.a});
  }
  std::optional<Color> GetColor(const std::string& name) const;
  void Clear();
};

// The order in which things are drawn when nothing else tells: lower first.
enum class RenderQueue : int32_t {
  Background = 1000,
  Geometry = 2000,
  AlphaTest = 2450,
  Transparent = 3000,
  Overlay = 4000
};

class Material : public Asset {
 public:
  static Material& Create(std::string shader);
  static Material& Copy(const Material& original);
  // One for all that need nothing but the shader; not to be changed.
  static const Material& Shared(const std::string& shader);

  std::string shader;
  PropertyBlock values;
  std::vector<std::string> keywords;
  int32_t queue = static_cast<int32_t>(RenderQueue::Transparent);

  // Of its own or of its shader.
  bool HasValue(const std::string& name) const;
  void SetKeyword(const std::string& keyword, bool on);
  bool HasKeyword(std::string_view keyword) const;
  void VisitAssets(const std::function<void(Asset*)>& visit) const override;
};

// Copies of one material that draw greyed (1), highlighted (2) or both (3), each made when it is first
// needed.
class EffectMaterials {
 public:
  EffectMaterials() = default;
  EffectMaterials(const EffectMaterials&) = delete;
  ~EffectMaterials() { Clear(); }

  // An original that is none is a plain sprite's. The shader, where there is one, stands in for its own.
  Material& Get(const Material* original, const std::string& shader, int32_t effect);
  void Clear();

 private:
  OrderedMap<int32_t, Ref<Material>> materials;
};

}  // namespace Engine
