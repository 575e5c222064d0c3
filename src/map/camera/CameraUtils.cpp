/*
 * Passes requests on: the main camera is switched through UIManager, and a jump goes out as a
 * ME_MoveCamToGrid event. The text overload only parses, then calls the other one.
 */
#include "map/camera/CameraUtils.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "engine/base/Text.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

void CameraUtils::ShowMainCameraActive(bool active) { UIManager::ShowMainCameraActive(active); }

void CameraUtils::JumpToPos(Engine::Vector2Int pos, bool hideAllPanel) {
  if (hideAllPanel) PanelUtils::RemoveAllPopupPanel(true);
  GameFrame::DispatchEvent(ME_MoveCamToGrid{.pos = pos});
}

void CameraUtils::JumpToPos(std::string_view pos) {
  std::vector<std::string> parts = Engine::Split(Engine::Replace(pos, "，", ","), ",");
  if (parts.size() < 2) return;
  auto x = Engine::ParseInt32(parts[0]), y = Engine::ParseInt32(parts[1]);
  // Both parts must be numbers. It is their presence that is tested, so "0,12" is a valid tile.
  if (x && y) JumpToPos({*x, *y}, true);
}

}  // namespace HotFix_Project
