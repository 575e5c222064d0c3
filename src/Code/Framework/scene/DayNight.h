// What changes with the time of day: a tint over a camera's picture, a value in the materials of many
// sprites, and settings by daytime.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/assets/DataAsset.h"
#include "engine/draw/Renderer.h"

namespace HotFix_Project {

// Tints all that its camera shows.
class DayAndNight : public Engine::Component, public Engine::DrawSource {
 public:
  Engine::Color m_Color;

  void Draw(std::vector<Engine::DrawItem>& items) override;
  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Engine::Ref<Engine::Mesh> pane;
  Engine::Ref<Engine::Material> m_Material;
};

// Writes one value for the shader to many renderers, a few times in a second.
class DayNightRenderer : public Engine::Component {
 public:
  int32_t frameCount = 5;
  std::vector<Engine::Ref<Engine::SpriteRenderer>> renderers;
  std::string key = "_DaytimeFactor";
  float value = 0;

  void Describe(Engine::Fields& fields) override;
  void FixedUpdate() override;

 private:
  float timer = 0;
};

// The first entry is for the day, the last one for the night.
class BloomConfig : public Engine::DataAsset {
 public:
  struct BloomConfigParam {
    float daytimeFactor = 0, intensity = 0, threshold = 0, blurSize = 0;
    int32_t blurIterations = 0;
  };
  std::vector<BloomConfigParam> bloomParamList;

  void Read(const Engine::Json& data) override;
};

}  // namespace HotFix_Project
