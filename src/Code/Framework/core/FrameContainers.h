// The objects under the framework root on which its parts live: "PoolManager", "AssetsManager",
// "AudioManager" with the one ear of the game, and "DebugManager".
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace Frame {

class FrameContainers {
 public:
  explicit FrameContainers(Engine::Object& root);

  Engine::Ref<Engine::Object> root, poolContainer, assetContainer, audioContainer, debugContainer;
};

}  // namespace Frame
