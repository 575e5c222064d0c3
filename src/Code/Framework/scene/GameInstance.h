// Scene objects, pictures and a shader that several features share. Each is made when it is first asked for,
// and again when a scene switch has ended it.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Ref.h"

namespace Engine {
class Animator;
class Camera;
class Object;
class RenderTexture;
}  // namespace Engine

namespace HotFix_Project {

class GameInstance {
 public:
  static Engine::Object& HideRoot();    // switched off: what is hidden waits below it
  static Engine::Object& UIPoolTran();  // pooled effects of the interface
  static Engine::Object& PoolTran();
  static Engine::Object& ArmyRootTran();              // of this scene
  static Engine::Object& ReconEffectContainerTran();  // of this scene
  // The interface's layer for effects, under which UIPoolTran lies. The interface's root sets it.
  static void SetUIEffectLayer(Engine::Object* layer);

  // A camera for models that the interface shows. It sees layer 12 alone, what is placed under it moves with
  // it, and it is off until a screen switches its object on.
  static Engine::Object& RenderCameraObj();
  static Engine::Object& RenderCameraTran() { return RenderCameraObj(); }
  static Engine::Camera& RenderHeroCamera();
  // Pictures for that camera to draw; none when they can't be loaded.
  static Engine::RenderTexture* HeroTexture();
  static Engine::RenderTexture* HandTexture();

  // The animated hand of the officials' screen.
  static Engine::Object* HandAnimLayer();
  static void SetHandAnimLayer(Engine::Object* layer);
  static Engine::Animator* HandAnim();

  // For models that are lit: what Material::shader takes.
  static constexpr const char* CustomeStandardShader = "Res/Shaders/CustomStandard";
};

}  // namespace HotFix_Project
