// What is loaded and shared: textures, sprites, atlases, materials, meshes, sounds, texts, templates. The
// engine owns assets; hold a Ref.
#pragma once

#include <string>

#include "engine/base/Ref.h"

namespace Engine {

class Asset : public Referable {
 public:
  std::string name;
  std::string path;  // by which it was loaded; empty when it was made in code
};

}  // namespace Engine
