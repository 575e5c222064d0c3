/*
 * Hands out objects and render textures that the whole game shares, each made or loaded when first
 * asked for and then kept in one shared record. The layers for interface effects and for the hand
 * are the exception: they are set from outside. MakeOnce and LoadOnce do the work, and an empty
 * slot is what makes them create or load.
 */
#include "Code/Framework/scene/GameInstance.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using Engine::Object;
using Engine::Ref;
using Engine::RenderTexture;

namespace {

constexpr int32_t modelLayer = 12;

struct Shared {
  Ref<Object> hideRoot, uiPool, pool, armyRoot, reconEffects, uiEffectLayer, renderCamera, handAnimLayer;
  Ref<RenderTexture> heroTexture, handTexture;
};
constinit Engine::Global<Shared> shared;

Object& MakeOnce(Ref<Object>& slot, const char* name, void (*prepare)(Object&) = nullptr) {
  if (slot) return *slot;
  Object& made = Object::Create(name);
  // The slot is filled before prepare runs, so asking for the same object from inside it would not
  // make a second one.
  slot = &made;
  if (prepare) prepare(made);
  return made;
}

RenderTexture* LoadOnce(Ref<RenderTexture>& slot, const char* path) {
  // If nothing could be loaded the slot stays empty, and the next call tries again.
  if (!slot) slot = ::Frame::Res::ResourcesManager::LoadResource<RenderTexture>(path);
  return slot;
}

}  // namespace

Object& GameInstance::HideRoot() {
  return MakeOnce(shared->hideRoot, "UIHideRoot", [](Object& root) {
    root.SetActive(false);
    root.SetPosition({2000, 0, 0});
    Engine::KeepAcrossScenes(root);
  });
}

Object& GameInstance::UIPoolTran() {
  return MakeOnce(shared->uiPool, "UIPoolRoot", [](Object& root) {
    root.SetLayerBelow(Engine::interfaceLayer);
    // The layer is read only while the pool is being made, so SetUIEffectLayer has to come before
    // the first call; a layer set later does not move the pool.
    root.SetParent(shared->uiEffectLayer, false);
    Engine::KeepAcrossScenes(root);
  });
}
void GameInstance::SetUIEffectLayer(Object* layer) { shared->uiEffectLayer = layer; }

Object& GameInstance::PoolTran() { return MakeOnce(shared->pool, "PoolRoot", Engine::KeepAcrossScenes); }
// Unlike PoolRoot, this root and the next are not marked to outlive a change of scene.
Object& GameInstance::ArmyRootTran() { return MakeOnce(shared->armyRoot, "ArmyRoot"); }
Object& GameInstance::ReconEffectContainerTran() {
  return MakeOnce(shared->reconEffects, "ReconEffectContainer");
}

Object& GameInstance::RenderCameraObj() {
  return MakeOnce(shared->renderCamera, "RenderTextureCamera", [](Object& object) {
    // Starts switched off; whoever wants a picture must switch it on.
    object.SetActive(false);
    Engine::KeepAcrossScenes(object);
    auto& camera = object.Add<Engine::Camera>();
    // Shows layer 12 alone, so a model must be put in that layer to appear.
    camera.cullingMask = 1 << modelLayer;
    camera.background = {0, 0, 0, 0};
    camera.fieldOfView = 14;  // from afar, so that faces keep their shape
  });
}
// Can rely on the camera being there, since it is added when the object is made.
Engine::Camera& GameInstance::RenderHeroCamera() { return *RenderCameraObj().Get<Engine::Camera>(); }

RenderTexture* GameInstance::HeroTexture() {
  return LoadOnce(shared->heroTexture, "Res/Atlas/UI/Hero/HeroDetailRenderTexture.renderTexture");
}
RenderTexture* GameInstance::HandTexture() {
  return LoadOnce(shared->handTexture,
                  "Res/UI/UITexture/RenderTexure/Official_hand_render_texture.renderTexture");
}

Object* GameInstance::HandAnimLayer() { return shared->handAnimLayer; }
void GameInstance::SetHandAnimLayer(Object* layer) {
  shared->handAnimLayer = layer;
  // A layer without an animator is only logged and still kept; HandAnim then gives null.
  if (layer && !HandAnim()) Engine::LogError("get _handAnim faield!!");
}
Engine::Animator* GameInstance::HandAnim() {
  // Searched anew on each call, so it follows changes below the layer.
  return shared->handAnimLayer ? shared->handAnimLayer->GetBelow<Engine::Animator>(true) : nullptr;
}

}  // namespace HotFix_Project
