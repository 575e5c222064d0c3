// For developers who try out pieces of the map: components to be put into a page's scene.
#pragma once

#include "engine/draw/Renderer.h"
#include "engine/scene/Component.h"
#include "map/draw/ActorAnimController.h"

namespace HotFix_Project {

// Draws a cone of sixty degrees in front of its object, and knows what stands in it.
class ColliderTest : public Engine::Component {
 public:
  float distance = 1.2f;

  bool Test(Engine::Vector3 point) const;  // on the ground
  void Describe(Engine::Fields& fields) override;
  void Update() override;

 private:
  Engine::Vector3 Corner(float degrees) const;
};

// Lets a soldier look at its target, wherever that goes.
class SoldierDirTest : public Engine::Component {
 public:
  Engine::Ref<::ActorAnimController> actorAnim;
  Engine::Ref<Engine::Object> target;

  void Describe(Engine::Fields& fields) override;
  void Update() override;
};

// Draws everything below it in one place of the order.
class SortTest : public Engine::Component {
 public:
  int32_t order = 1000, layer = 0;

  void Describe(Engine::Fields& fields) override;
  void Update() override;
};

// Plays what a phone and a bad connection do to the client. It hears "Pause", "Resume", "Disconnect",
// "Reconnect" and "Save".
class TestOp : public Engine::Component {
 public:
  void OnMessage(std::string_view method, std::string_view text) override;
};

}  // namespace HotFix_Project
