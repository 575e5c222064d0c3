/*
 * Creates the containers as children of the root, and starts a routine that later takes the
 * listener off the main camera, so that the one on "AudioManager" remains.
 */
#include "Code/Framework/core/FrameContainers.h"

#include "Code/Framework/resources/AssetManager.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"
#include "engine/scene/Routine.h"

namespace Frame {

using Engine::Object;

namespace {

// The scene's camera may bring an ear of its own, and two would hear everything twice.
Engine::Routine SilenceCamera() {
  Engine::Wait second = Engine::Seconds(1);
  co_await second;
  // Looked up after the wait, as the camera may have come or changed meanwhile. It is tried once:
  // without a camera by then, nothing is removed.
  Engine::Camera* camera = Engine::Camera::Main();
  if (camera) Engine::Destroy(camera->object.Get<Engine::AudioListener>());
}

}  // namespace

FrameContainers::FrameContainers(Object& rootObject) : root(&rootObject) {
  poolContainer = &Object::Create("PoolManager", root);
  assetContainer = &Object::Create("AssetsManager", root);
  assetContainer->Add<Res::AssetManager>();
  audioContainer = &Object::Create("AudioManager", root);
  audioContainer->Add<Engine::AudioListener>();
  Engine::StartRoutine(audioContainer, SilenceCamera());
  debugContainer = &Object::Create("DebugManager", root);
}

}  // namespace Frame
