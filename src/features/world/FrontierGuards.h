// Who guards the lands that the player could take next stands on them. Lands farther away look empty.
#pragma once

#include <map>
#include <string>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class FrontierGuards : public IMapController {
 public:
  void UpdateController() override;
  void Dispose() override;

 private:
  struct Figures {
    std::string path;  // of their template
    Engine::Ref<Engine::Object> object;
  };
  using Kinds = std::map<int32_t, std::string>;  // by the tile's index
  static Kinds FindGuards();
  static void Turn(Engine::Object& figures, Engine::Vector2Int tile);
  static void Remove(const Figures& figures);

  std::map<int32_t, Figures> shown;
  double nextLook = 0;
};

}  // namespace HotFix_Project
