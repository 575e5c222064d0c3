// Coins that burst out of a place on the map, or of one on the interface, fall around it, and fly to a
// counter: on the space key, or when asked.
#pragma once

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class DropEffect : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> templateObject, templateUI;  // of a coin
  Engine::Ref<Engine::Object> uitarget;                    // the counter
  bool isUI = false;                                       // the burst is on the interface
  bool isCirt = false;                                     // a critical one has more coins
  float gravity = 20, offset = 1, speed = 60;          // in the scene: of the throw, its width, the last way
  float gravityUI = 10, offsetUI = 0.2f, speedUI = 1;  // on the interface

  void Burst();

  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  void Throw();
};

}  // namespace HotFix_Project
