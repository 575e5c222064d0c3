// What the developer's console switches on the map.
#include "map/flow/MapDebugUtils.h"

#include "Code/Framework/scene/BloomEffect.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/draw/MapGroundController.h"
#include "map/flow/MapSwitchUtils.h"
#include "ui/panel/BaseUIPanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

// Type 0 turns the camera's whole object on or off, 4 and 5 one component each; other numbers
// change nothing. Without a controller there is nothing to switch.
void MapDebugUtils::SwitchMapCameraState(int32_t type) {
  MapCameraController* controller = MapManager::Instance().cameraCtrl;
  if (!controller) return;
  Engine::Camera& camera = *controller->CurCamera();
  // Flips a component from its present state, so a second call restores it; null is passed over.
  auto toggle = [](Engine::Component* component) {
    if (component) component->SetEnabled(!component->IsEnabled());
  };
  if (type == 0) camera.object.SetActive(!camera.object.IsActive());
  if (type == 4) toggle(controller->CamBloomEffect);
  if (type == 5) toggle(&controller->CameraVision());
}

void MapDebugUtils::SwitchMapCityState() { MapSwitchUtils::SwitchCityRender(); }
void MapDebugUtils::SwitchMapTerritoryState() { MapSwitchUtils::SwitchTerritoryRender(); }
void MapDebugUtils::SwitchMapGroundState() {
  // Nothing happens while the manager has no ground controller.
  if (auto* ground = MapManager::Instance().groundCtrl) ground->SwitchGroundState();
}

void MapDebugUtils::SwitchMainState() {
  BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel);
  // No panel and a panel that is not shown both count as closed: either way the call opens it, and
  // once it is shown the next call closes it.
  if (!panel || !panel->IsShown()) {
    Debug::Log("====SwitchMainState===OPEN=");
    PanelUtils::OpenPanel(PanelID::MainUIPanel);
  } else {
    Debug::Log("====SwitchMainState==CLOSE==");
    PanelUtils::ClosePanel(PanelID::MainUIPanel);
  }
}

}  // namespace HotFix_Project
