/*
 * Throws copies of a coin from a start point to random places around it, then sends them on to a
 * target. Burst picks the number and Throw handles one coin: it computes start and landing place,
 * clones the template and starts a ParabolaSimulation, whose arrival handler begins the second
 * leg.
 */
#include "demo/DropEffect.h"

#include "Code/Framework/scene/CameraUtil.h"
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/draw/ParabolaSimulation.h"
#include "ui/widgets/Animators.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object;
using Engine::Vector3;

void DropEffect::Describe(Engine::Fields& fields) {
  fields("template", templateObject);
  fields("templateUI", templateUI);
  fields("uitarget", uitarget);
  fields("isUI", isUI);
  fields("isCirt", isCirt);
  fields("gravity", gravity);
  fields("offset", offset);
  fields("speed", speed);
  fields("gravityUI", gravityUI);
  fields("offsetUI", offsetUI);
  fields("speedUI", speedUI);
}

void DropEffect::Update() {
  if (Engine::Input().WasKeyPressed("Space")) Burst();
}

void DropEffect::Burst() {
  int32_t goldCount = isCirt ? Engine::Chance().Between(4, 9) : Engine::Chance().Between(1, 3);
  for (int32_t i = 0; i < goldCount; i++) Throw();
}

void DropEffect::Throw() {
  Object* original = isUI ? templateUI : templateObject;
  // The scene's template is needed for the interface too, since its position is where the coin
  // starts.
  if (!original || !templateObject) return;
  Vector3 start = templateObject->Position(), ground;
  if (isUI) {
    const Engine::Camera *scene = UIUtils::MainCamera(), *interface = UIUtils::UICamera();
    if (!scene || !interface) return;
    start = CameraUtil::GetScreenPos(*scene, *interface, start);
    start.z = 0;
    ground = start + Vector3(Engine::Chance().InCircle() * offsetUI, 0);
  } else {
    ground = start + Engine::Chance().OnSphere() * offset;
    // Flattening the random direction lets coins land at varied distances up to `offset`; a
    // direction straight up lands right below the start.
    ground.y = 0;
  }
  Object& coin = Object::Clone(*original, original->Parent());
  coin.SetPosition(start);
  coin.SetActive(true);
  auto& flight = coin.Add<ParabolaSimulation>();
  flight.gravity = isUI ? gravityUI : gravity;
  flight.enableRotSimulation = false;  // a coin is a flat picture
  flight.target = {ground};
  // Holds its own values and a Ref to the coin, so it doesn't read the effect later. The coin
  // rests for one second first.
  flight.TargetOnArriveHandler = [coin = Engine::Ref<Object>(&coin), goal = uitarget, isUI = isUI,
                                  speed = isUI ? speedUI : speed] {
    Engine::CallAfter(coin, 1, [=] {
      auto& way = coin->GetOrAdd<AnimationCurveMove>();
      way.Move(goal, speed, isUI, true);
    });
  };
  flight.StartMove();
}

}  // namespace HotFix_Project
