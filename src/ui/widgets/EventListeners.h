// Small components that give code a say in an object's life without a class of its own.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"

#include <any>

namespace HotFix_Project {

// Every moment of its object calls what is set for it.
class EngineEventListener : public Engine::Component {
 public:
  using Handler = Engine::Callback<Engine::Object&>;

  std::any parameter;  // for whoever set the handlers
  Handler onCreated, onFirstFrame, onPhysicsStep, onFrame, onLateFrame, onActivated, onDeactivated,
      onDestroyed;
  // A camera begins to see one of the object's renderers, or none does any more.
  Handler onShownToCamera, onHiddenFromCamera;

  static EngineEventListener& Get(Engine::Object& object) { return object.GetOrAdd<EngineEventListener>(); }

  void OnCreate() override { onCreated(object); }
  void OnEnable() override { onActivated(object); }
  void OnStart() override { onFirstFrame(object); }
  void FixedUpdate() override { onPhysicsStep(object); }
  void Update() override { onFrame(object); }
  void LateUpdate() override;
  void OnDisable() override;
  void OnDestroy() override { onDestroyed(object); }

 private:
  void TellWhetherSeen(bool isSeen);
  bool wasSeen = false;
};

// Called in every frame, until its object is gone.
class UIUpdateEventListener : public Engine::Component {
 public:
  Engine::Event<> updateEvent;

  static UIUpdateEventListener& Get(Engine::Object& object) {
    return object.GetOrAdd<UIUpdateEventListener>();
  }
  void Update() override { updateEvent(); }
  void OnDestroy() override { updateEvent.Clear(); }
};

// Lets the buttons of a row appear one after the other, the first time that it plays; later all of them move
// at once.
class UIButtonAnimationComponent : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::Object>> sprites;
  float timeDelay = 0.1f;

  void Play();
  void ResetToBeginning();
  void Recover();  // moves them back
  bool IsPlaying() const { return isPlay; }

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  bool isPlay = false;
  double timeStart = -1e9;
  size_t spCount = 0;  // shown so far
};

// Marks an object whose sprite renderer may be switched off out of view. It does nothing yet.
class AutoVisibleComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::SpriteRenderer> render;

  void EnableObj(bool) {}
  void Describe(Engine::Fields& fields) override;
};

}  // namespace HotFix_Project
