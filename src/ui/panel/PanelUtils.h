// Opens and closes screens, from anywhere in the client.
#pragma once

#include <any>
#include <cstdint>

namespace HotFix_Project {

class BasePanelShowWindow;

struct PanelUtils {
  // By ME_OpenCloseUI, with what the panel is to show. A notice tells when there is no such screen yet.
  static void OpenPanel(int32_t panelId, std::any data = {});
  static void ClosePanel(int32_t panelId);
  // When the map jumps to a place: only the main screen stays. May drop the touches that are under way.
  static void RemoveAllPopupPanel(bool resetInput);
  static void PanelPosOutScreen(BasePanelShowWindow* panel);
  static void PanelPosEnterScreen(BasePanelShowWindow* panel);
};

}  // namespace HotFix_Project
