// A hand on the map that drags from one place to another, again and again, until it is let go.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace Engine {
class Object;
}

namespace HotFix_Project::VQD {

class DragHand {
 public:
  void Show(Engine::Vector3 from, Engine::Vector3 to);
  void Hide();
  bool IsShown() const;

 private:
  Engine::Ref<Engine::Object> whole;
};

}  // namespace HotFix_Project::VQD
