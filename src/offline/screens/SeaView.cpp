/*
 * Flies the map's camera up over the main city and back again. Rise remembers where the camera
 * was, blocks the map's input, hides the main screen and changes the look of lands and clouds.
 * Land takes these back and starts the return flight, at whose end the input is given back. `isUp`
 * keeps a repeated call of either from doing the work twice, and `flying` holds the one routine
 * that moves the camera.
 */
#include "offline/screens/SeaView.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/kit/UIRect.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneFogBlockRender.h"
#include "map/menus/MapPopupMenuController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project::VQD {

using Engine::Camera, Engine::Ref, Engine::Vector3;

namespace {

constexpr float seaHeight = 125, seaFieldOfView = 30;  // units that the screen is high, where the city is
constexpr float flight = 0.8f;                         // seconds

void ShowMainScreen(bool isShown) {
  for (int32_t id : {PanelID::MainUIPanel, PanelID::MainUI_BackCityPanel, PanelID::ResourceBarPanel}) {
    const BaseUIPanel* panel = PanelManager::Exists() ? PanelManager::Instance().GetShowPanel(id) : nullptr;
    auto* whole = panel && panel->PanelObject() ? panel->PanelObject()->Get<Engine::UIRect>() : nullptr;
    // Only the alpha changes, so the panels stay open and Land can bring them back by the same
    // way.
    if (whole) whole->SetAlpha(isShown ? 1 : 0);
  }
}

}  // namespace

bool SeaView::Rise() {
  const auto& control = MapManager::Instance().cameraCtrl;
  if (isUp) return true;
  if (!control || !control->CurCamera() || !SMapManager::Instance().isInited) return false;
  isUp = true;
  if (auto* menus = MapManager::Instance().popupMenuCtrl) menus->TryHidePopupMenu();
  camera = control->CurCamera();
  // Half the height over the tangent of half the angle: 62.5 / tan(15°) is about 233 units,
  // measured back from the city along the camera's line of sight.
  const float distance = seaHeight / 2 / std::tan(glm::radians(seaFieldOfView / 2));
  const Vector3 city = SMapManager::Instance().mapCtrl->mainCityWorldPos;
  // Else it is still landing, and goes up again.
  if (!flying.IsRunning()) before = {camera->object.Position(), camera->fieldOfView};
  // Two flights at once would both set the camera. A landing that is cut off here also doesn't get
  // to its last line, which would allow input while the view is up.
  flying.Stop();
  MapManager::Instance().SetIsCanInputInteractive(false, *this);
  ShowMainScreen(false);
  LetLandsShine();
  SMapManager::Instance().fogBlockCtrl->ShowAllAs(CloudLook::Haze);
  flying = Engine::StartRoutine(
      camera.Get(), Fly(camera, {city - camera->object.Forward() * distance, seaFieldOfView}, nullptr));
  return true;
}

void SeaView::Land() {
  // The flag is cleared as it is read, so Land without a Rise before it does nothing.
  if (!std::exchange(isUp, false)) return;
  ShowMainScreen(true);
  for (const Ref<LandBlock>& block : shining)
    if (block) block->SetRelation(MapNodeRelation::SELF);
  shining.clear();
  if (const auto& clouds = SMapManager::Instance().fogBlockCtrl) clouds->ShowAllAs({});
  flying.Stop();
  if (camera) flying = Engine::StartRoutine(camera.Get(), Fly(camera, before, this));
}

void SeaView::LetLandsShine() {
  constexpr float glow = 0.5f;
  for (LandBlock* block : MapResController::CityContainer().GetAllBelow<LandBlock>()) {
    // Land resets just the blocks listed in `shining`, so a block whose fill is changed must be
    // entered there too.
    block->fill = block->color.WithAlpha(glow);
    shining.push_back(block);
  }
}

// The parameters are values and not references, since the routine runs on after its caller has
// returned.
Engine::Routine SeaView::Fly(Ref<Camera> camera, Sight to, Ref<SeaView> landing) {
  const Sight from{camera->object.Position(), camera->fieldOfView};
  for (float time = 0; time < flight;) {
    auto frame = Engine::NextFrame();
    co_await frame;
    // Unscaled time keeps the flight going at its own speed when the game's time is slowed or
    // halted.
    time += Engine::Time().unscaledDelta;
    // Slow at both ends: after 0.2 of the 0.8 seconds share is 0.25 and eased about 0.16, and
    // halfway both are 0.5. The min keeps a long last frame from carrying the camera past its
    // goal.
    const float share = std::min(time / flight, 1.0f), eased = share * share * (3 - 2 * share);
    camera->object.SetPosition(Engine::Mix(from.place, to.place, eased));
    camera->fieldOfView = Engine::Mix(from.fieldOfView, to.fieldOfView, eased);
  }
  // Rise passes nullptr, so the input stays blocked after the way up.
  if (landing) MapManager::Instance().SetIsCanInputInteractive(true, *landing);
}

}  // namespace HotFix_Project::VQD
