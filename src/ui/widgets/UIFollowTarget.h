// Keeps something of the interface over a thing in the world: a menu over a castle, a bubble over an army.
// It shows its children while the thing is in view.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class FollowHeight;

class UIFollowTarget : public Engine::Component {
 public:
  Engine::Ref<Engine::Object> target;
  // The one that shows the target, and the one that shows this. Found by their layers when they are none.
  Engine::Ref<Engine::Camera> gameCamera, uiCamera;
  bool disableIfInvisible = true;    // hides while the target is off the screen
  int32_t offsetX = 0, offsetY = 0;  // from the target, in units

  bool Visible() const { return isVisible; }
  void SetVisible(bool visible);
  // Goes there now, ahead of its first frame too.
  void ForceUpdate() { Follow(); }

  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void OnUpdate(bool) {}  // after each step, with whether it is visible

 private:
  void Init();
  void Follow();
  void Raise();

  bool isVisible = false, hasInit = false;
  std::vector<Engine::Ref<FollowHeight>> raised;
};

// On a part that has its place over the thing, or beside it, as seen on the map: from afar it comes nearer and grows
// smaller, so that it neither covers what is near nor hangs far above what is small.
class FollowHeight : public Engine::Component {
 public:
  float height = 0, aside = 0;   // from the thing, in the world
  Engine::Vector2 offset{0};     // from there, in pixels: where the template has the part
  float size = 1, smallest = 1;  // shares of its own size: at the usual distance, and from afar
  float shrinking = 0.25f;       // 1 is as much as the map does: much less, or nobody could read it

  void OnCreate() override;
  void Describe(Engine::Fields& fields) override;
};

// Where the interface of the world map lies: its first instance in a scene finds or makes these objects.
class HUDRoot : public Engine::Component {
 public:
  struct Containers {
    Engine::Ref<Engine::Object> go, infoContainer, tipContainer, menuScaleRoot, mainCityUIScaleRoot;
  };
  static const Containers& Get();
  // For a scene that has none: over the map, under the screens.
  static HUDRoot& Create(Engine::Object& layer);

  void OnCreate() override;
};

}  // namespace HotFix_Project
