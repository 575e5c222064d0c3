// Particles and models between the widgets of a panel. They are drawn by the scene's renderers, so on their
// own they would lie before or behind the whole panel, and reach out of its clip. These components stand on
// the templates of such effects and put that right; the others here play, tint and scale them.
#pragma once

#include "Code/Framework/resources/LoadTemplateComponent.h"
#include "engine/draw/Particles.h"
#include "engine/kit/DrawPanel.h"
#include "engine/scene/Timer.h"

namespace HotFix_Project {

// Draws everything below it just above the first draw call of its panel, and passes the panel's soft clip on
// to those shaders that clip. The materials become copies of its own, one for each that its renderers share.
class UIEffectRenderQueueAdjustComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::DrawPanel> panel;  // none: the nearest one above
  int32_t renderQueue = 1;               // from the panel's first draw call

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override { needsCheck = true; }
  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  virtual int32_t QueueOn(const Engine::DrawPanel& panel) const { return panel.RenderQueue() + renderQueue; }

 private:
  void CheckShowInfo();
  void TakeMaterials();
  void ChangeMaterialRenderQueue(Engine::DrawPanel& panel);
  void UpdateClipRegion();

  bool needsCheck = true;
  Engine::Ref<Engine::DrawPanel> shownOn;
  int32_t lastQueue = -1;
  std::vector<Engine::Ref<Engine::Material>> materials, clipMaterials;
  Engine::Vector4 lastClipRegion{0};
};

class UIParticleRenderQueueAdjustor : public UIEffectRenderQueueAdjustComponent {
 public:
  void PlayPointAddEffect();  // all particles below it
  void Describe(Engine::Fields& fields) override;
};

// Above all that its panel draws.
class UIParticleRenderQueueTopOnPanelAdjustor : public UIParticleRenderQueueAdjustor {
 protected:
  int32_t QueueOn(const Engine::DrawPanel& panel) const override {
    return panel.RenderQueue() + panel.DrawCallCount();
  }
};

// Loads the template of an effect into a panel.
class UIPanelEffectLoadComponent : public LoadTemplateComponent {
 public:
  UIPanelEffectLoadComponent(Engine::DrawPanel* panel, int32_t addRenderQueue,
                             std::function<void()> onLoadResDone = nullptr)
      : LoadTemplateComponent(std::move(onLoadResDone)), _panel(panel), _addRenderQueue(addRenderQueue) {}

 protected:
  void UpdateShowInfo() override;

 private:
  Engine::Ref<Engine::DrawPanel> _panel;
  int32_t _addRenderQueue;
};

// Colours

using Renderers = std::vector<Engine::Ref<Engine::Renderer>>;

class UIEffectRendererAdjustColorComponent : public Engine::Component {
 public:
  Renderers arr;
  void UpdateColor(Engine::Color color);
  void Describe(Engine::Fields& fields) override { fields("arr", arr); }
};

class BatchRendererScriptableAdjustColor : public Engine::Component {
 public:
  Renderers renderers;
  void ChangeColor(Engine::Color color);
  void Describe(Engine::Fields& fields) override { fields("renderers", renderers); }
};

// Keeps the colour up to date, for animations that change it.
class ShaderColorAdjustComponent : public Engine::Component {
 public:
  Engine::Color color;
  float colorStrength = 1;
  bool updateColorOnce = false;
  Engine::Ref<Engine::Renderer> renderer;  // none: the one on this object

  void Describe(Engine::Fields& fields) override;
  void LateUpdate() override;
};

// Playing

class UIEffectControllerComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::ParticleSystem> effect;

  bool IsPlaying() const { return effect && effect->IsPlaying(); }
  void Play(bool withChildren = true);
  void Stop(bool withChildren = true);
  void Describe(Engine::Fields& fields) override { fields("effect", effect); }
};

// Makes an effect larger, its particles too. They grow by the length of the scale's vector, which is 1.73
// times the size: effects were tuned to that.
class ScaleParticles : public Engine::Component {
 public:
  float ScaleSize = 1;

  void Describe(Engine::Fields& fields) override { fields("ScaleSize", ScaleSize); }
  void OnCreate() override;
  void OnStart() override;

 private:
  struct Sizes {
    Engine::Ref<Engine::ParticleSystem> particles;
    Engine::Vector2 startSize;
    float lengthScale, velocityScale;
  };
  std::vector<Sizes> initialSizes;
};

// Tells whoever lent a pooled effect that it has played long enough.
class PoolParticleLifeController : public Engine::Component {
 public:
  Engine::Ref<Engine::ParticleSystem> particle;
  int32_t poolId = 0;

  void StartToRecycle(float delay, Engine::Callback<> callback);  // the last call counts
  void Recycle();                                                 // and tells nobody

  void Describe(Engine::Fields& fields) override;
  void OnDestroy() override { Recycle(); }

 private:
  void OnTime();
  Engine::Callback<> _callback;
  Engine::TimerHandle waiting;
};

// A renderer and what it shows for a while instead of its own materials. Templates write
// "Body=Res/Materials/Stone,Res/Materials/Gold; Head=Res/Materials/Stone".
struct ModelRendererGroup {
  Engine::Ref<Engine::Renderer> renderer;
  std::vector<Engine::Ref<Engine::Material>> replaceMaterials;
};

class ModelMaterialReplaceComponent : public Engine::Component {
 public:
  std::vector<ModelRendererGroup> renderers;

  void ExchangeMaterial(bool useReplacement);
  void Describe(Engine::Fields& fields) override { fields("renderers", renderers); }

 private:
  bool _inReplacement = false;
};

}  // namespace HotFix_Project

template <>
const Engine::FieldKind& Engine::FieldKindOf<HotFix_Project::ModelRendererGroup>();
