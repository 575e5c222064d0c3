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

// On a part that is to stand over the thing, not on it: the part rises with the thing's height on the
// picture, so that it neither covers what is near nor hangs far above what is small.
class FollowHeight : public Engine::Component {
 public:
  float height = 0;    // of the thing, in the world
  float smallest = 1;  // share of its own size, while the thing is small

  void Describe(Engine::Fields& fields) override;

 private:
  friend class UIFollowTarget;
  float above = 0;  // where the template has the part: over a thing without height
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
