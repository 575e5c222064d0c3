/*
 * Registers component classes of the panel effects with the engine, each under its class name as
 * text.
 */
#include "ui/effects/ComponentTypes.h"

#include "ui/effects/PanelEffects.h"

namespace HotFix_Project {

void RegisterEffectTypes() {
// The # makes the name text, so renaming a class also renames it for templates.
#define REGISTER(name) Engine::RegisterComponent<name>(#name)
  REGISTER(BatchRendererScriptableAdjustColor);
  REGISTER(ModelMaterialReplaceComponent);
  REGISTER(PoolParticleLifeController);
  REGISTER(ScaleParticles);
  REGISTER(ShaderColorAdjustComponent);
  REGISTER(UIEffectControllerComponent);
  REGISTER(UIEffectRenderQueueAdjustComponent);
  REGISTER(UIEffectRendererAdjustColorComponent);
  REGISTER(UIParticleRenderQueueAdjustor);
  REGISTER(UIParticleRenderQueueTopOnPanelAdjustor);
#undef REGISTER
}

}  // namespace HotFix_Project
