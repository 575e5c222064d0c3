/*
 * Fits particles and models into interface panels. The render queue component replaces its
 * renderers' materials with copies that it owns and destroys, then writes the panel's queue and
 * soft clip into them, checking in each LateUpdate and also when the panel reports a new queue.
 * The colour components write to the renderers' property blocks instead and leave materials alone.
 * The rest plays and scales particles, times their return and swaps materials, for which a field
 * kind reads and copies the renderer groups.
 */
#include "ui/effects/PanelEffects.h"

#include "engine/base/Text.h"

namespace HotFix_Project {

using namespace Engine;

// Render queue and clip

void UIEffectRenderQueueAdjustComponent::LateUpdate() {
  // A pooled effect may have come to another panel.
  if (std::exchange(needsCheck, false) || !shownOn) CheckShowInfo();
  if (!shownOn) return;
  ChangeMaterialRenderQueue(*shownOn);
  UpdateClipRegion();
}

void UIEffectRenderQueueAdjustComponent::CheckShowInfo() {
  DrawPanel* found = panel ? panel.Get() : DrawPanel::Find(object);
  if (!found) return;
  TakeMaterials();
  // Without materials shownOn stays as it was; while it is none, LateUpdate looks again each
  // frame, which picks up renderers that arrive later.
  if (materials.empty() || shownOn == found) return;
  Callback<DrawPanel&> onQueue(this, &UIEffectRenderQueueAdjustComponent::ChangeMaterialRenderQueue);
  if (shownOn) shownOn->QueueChanged.Remove(onQueue);
  shownOn = found;
  shownOn->QueueChanged.Add(onQueue);
  // Forgetting the last values lets the next update write queue and clip for the new panel even if
  // they look unchanged.
  lastQueue = -1;
  lastClipRegion = Vector4(0);
}

void UIEffectRenderQueueAdjustComponent::TakeMaterials() {
  OrderedMap<Material*, Material*> copies;
  for (Renderer* renderer : object.GetAllBelow<Renderer>(true)) {
    for (Ref<Material>& slot : renderer->sharedMaterials) {
      // Slots that already hold one of the copies are passed over, so this may run again after new
      // renderers came.
      if (!slot || std::ranges::find(materials, slot) != materials.end()) continue;
      Material* original = slot;
      if (!copies.Contains(original)) {
        Material& copy = Material::Copy(*original);
        copies.Set(original, &copy);
        materials.push_back(&copy);
        if (original->shader.find("Clip") != std::string::npos) clipMaterials.push_back(&copy);
        // A new copy needs the queue even when the panel's hasn't changed.
        lastQueue = -1;
      }
      slot = copies.Get(original);
    }
  }
}

void UIEffectRenderQueueAdjustComponent::ChangeMaterialRenderQueue(DrawPanel& shown) {
  // With a panel queue of 3000 and renderQueue 1 this is 3001; the topmost variant with 5 draw
  // calls gets 3005.
  int32_t queue = QueueOn(shown);
  if (std::exchange(lastQueue, queue) == queue) return;
  for (const Ref<Material>& material : materials)
    if (material) material->queue = queue;
}

void UIEffectRenderQueueAdjustComponent::UpdateClipRegion() {
  if (clipMaterials.empty() || shownOn->GetClipping() != DrawPanel::Clipping::Soft) return;
  Corners corners = shownOn->WorldCorners();
  Vector2 low = corners[0], size = Vector2(corners[2]) - low;
  Vector4 region(low, size);
  constexpr float noticeable = 0.00001f;
  if (size.x <= 0 || size.y <= 0 ||
      glm::all(glm::lessThan(glm::abs(region - lastClipRegion), Vector4(noticeable))))
    return;
  lastClipRegion = region;
  // Position times zw plus xy runs from 0 to 1 across the region: low (-2, -1) and size (4, 2)
  // give (0.5, 0.5, 0.25, 0.5), so x = -2 yields 0 and x = 2 yields 1.
  for (const Ref<Material>& material : clipMaterials)
    if (material) material->values.vectors.Set("_ClipRange0", Vector4(-low / size, 1.0f / size));
}

void UIEffectRenderQueueAdjustComponent::OnDestroy() {
  // The panel can outlive this component and would call into it after its end.
  if (shownOn)
    shownOn->QueueChanged.Remove({this, &UIEffectRenderQueueAdjustComponent::ChangeMaterialRenderQueue});
  for (const Ref<Material>& material : materials) DestroyAsset(material);
}

void UIEffectRenderQueueAdjustComponent::Describe(Fields& fields) {
  fields("panel", panel);
  fields("renderQueue", renderQueue);
}

void UIParticleRenderQueueAdjustor::Describe(Fields& fields) {
  fields("overlapPanel", panel);
  fields("overlapVal", renderQueue);
}

void UIParticleRenderQueueAdjustor::PlayPointAddEffect() {
  for (ParticleSystem* particles : object.GetAllBelow<ParticleSystem>()) particles->Play();
}

void UIPanelEffectLoadComponent::UpdateShowInfo() {
  LoadTemplateComponent::UpdateShowInfo();
  if (!Obj()) return;
  auto& adjuster = Obj()->GetOrAdd<UIEffectRenderQueueAdjustComponent>();
  adjuster.panel = _panel;
  adjuster.renderQueue = _addRenderQueue;
}

// Colours

namespace {

void Tint(const Renderers& renderers, Color color) {
  for (const Ref<Renderer>& renderer : renderers) {
    if (!renderer) continue;
    // Starting from the present block keeps whatever else was set on the renderer.
    PropertyBlock block = renderer->Properties();
    block.SetColor("_TintColor", color);
    renderer->SetProperties(std::move(block));
  }
}

}  // namespace

void UIEffectRendererAdjustColorComponent::UpdateColor(Color color) { Tint(arr, color); }
void BatchRendererScriptableAdjustColor::ChangeColor(Color color) { Tint(renderers, color); }

void ShaderColorAdjustComponent::LateUpdate() {
  if (!renderer) renderer = object.Get<Renderer>();
  if (!renderer) return;
  PropertyBlock block = renderer->Properties();
  block.SetColor("_TintColor", color);
  block.floats.Set("_ColorStrength", colorStrength);
  // Strength multiplies red, green and blue but not alpha: (0.5, 0.2, 1, 0.8) at strength 2
  // becomes (1, 0.4, 2, 0.8).
  block.SetColor("color",
                 {color.r * colorStrength, color.g * colorStrength, color.b * colorStrength, color.a});
  renderer->SetProperties(std::move(block));
  // Reached only once a renderer was found and coloured, so the single update isn't lost while
  // there is none.
  if (updateColorOnce) SetEnabled(false);
}

void ShaderColorAdjustComponent::Describe(Fields& fields) {
  fields("color", color);
  fields("colorStrength", colorStrength);
  fields("updateColorOnce", updateColorOnce);
  fields("renderer", renderer);
}

// Playing

void UIEffectControllerComponent::Play(bool withChildren) {
  if (effect) effect->Play(withChildren);
}
void UIEffectControllerComponent::Stop(bool withChildren) {
  if (effect) effect->Stop(withChildren);
}

// Remembers the sizes before OnStart scales them, so that it multiplies the originals and not its
// own results.
void ScaleParticles::OnCreate() {
  for (ParticleSystem* particles : object.GetAllBelow<ParticleSystem>(true))
    initialSizes.push_back(
        {particles, particles->startSize, particles->lengthScale, particles->velocityScale});
}

void ScaleParticles::OnStart() {
  object.SetLocalScale(ScaleSize);
  // ScaleSize 2 gives the vector (2, 2, 2) with length 3.46, so a start size of 0.5 becomes 1.73.
  float growth = glm::length(Vector3(ScaleSize));
  for (const Sizes& sizes : initialSizes) {
    if (!sizes.particles) continue;
    sizes.particles->startSize = sizes.startSize * growth;
    sizes.particles->lengthScale = sizes.lengthScale * growth;
    sizes.particles->velocityScale = sizes.velocityScale * growth;
  }
}

void PoolParticleLifeController::StartToRecycle(float delay, Callback<> callback) {
  waiting.Cancel();
  _callback = std::move(callback);
  waiting = CallAfter(this, delay, {this, &PoolParticleLifeController::OnTime});
}

void PoolParticleLifeController::OnTime() {
  // Recycle clears the member, so the callback is copied first. Calling it last lets it start a
  // new wait that isn't cancelled here.
  Callback<> callback = _callback;
  Recycle();
  callback();
}

void PoolParticleLifeController::Recycle() {
  waiting.Cancel();
  _callback = nullptr;
}

void PoolParticleLifeController::Describe(Fields& fields) {
  fields("particle", particle);
  fields("poolId", poolId);
}

void ModelMaterialReplaceComponent::ExchangeMaterial(bool useReplacement) {
  // Swapping twice would undo the change, so a call for the present state does nothing.
  if (std::exchange(_inReplacement, useReplacement) == useReplacement) return;
  // While the replacements show, replaceMaterials holds the renderer's own materials for the way
  // back.
  for (ModelRendererGroup& group : renderers)
    if (group.renderer) std::swap(group.renderer->sharedMaterials, group.replaceMaterials);
}

}  // namespace HotFix_Project

namespace Engine {

using HotFix_Project::ModelRendererGroup;

template <>
const FieldKind& FieldKindOf<ModelRendererGroup>() {
  static constexpr FieldKind kind{
      [](const Field& field, std::string_view text, const FieldSource& source) {
        auto& group = *static_cast<ModelRendererGroup*>(field.value);
        size_t equals = text.find('=');
        if (equals == text.npos)
          throw std::runtime_error("\"" + std::string(text) + "\" is not object=materials");
        group = {FieldDetails::Resolve<Renderer>(Trim(text.substr(0, equals)), source), {}};
        for (const std::string& path : Split(text.substr(equals + 1), ",", true))
          group.replaceMaterials.push_back(FieldDetails::Resolve<Material>(Trim(path), source));
      },
      [](const Field& to, const Field& from, const FieldMapping& mapping) {
        const auto& original = *static_cast<const ModelRendererGroup*>(from.value);
        // A copied group must point to the copy's own renderer, while the materials stay shared
        // with the original.
        Renderer* renderer = original.renderer;
        *static_cast<ModelRendererGroup*>(to.value) = {
            renderer ? static_cast<Renderer*>(mapping.Copied(renderer)) : nullptr, original.replaceMaterials};
      },
      [](const Field& field, void (*visit)(Asset*, void*), void* context) {
        for (const Ref<Material>& material :
             static_cast<const ModelRendererGroup*>(field.value)->replaceMaterials)
          if (material) visit(material, context);
      }};
  return kind;
}

}  // namespace Engine
