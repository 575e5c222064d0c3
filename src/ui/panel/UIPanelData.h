// What the framework knows of a screen before anyone opens it: its row in the table of panels
// (boot/PanelTable.cpp). It counts from the moment when the panel is made, which its processor does on the first
// use; until then the screen's id leads nowhere.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "ui/panel/PanelConst.h"

namespace HotFix_Project {

struct UIPanelData {
  int32_t panelID = 0;
  int32_t parentPanelID = 0;   // of the panel inside whose template this one lies; 0: it has its own
  const char* panelPath = "";  // its template, below Res/Prefabs/UI/, or its place in the parent's
  PanelRemoveActionTypeEnum removeActionType{};
  PanelLoadTypeEnum loadType{};
  int32_t uiLayerType = 0;      // panels with anything around them go to the popup layer
  int32_t showMode = 0;         // what is around it: bits of PanelPopupShowMode
  bool isPushOpenStack = true;  // opening it is remembered for the way back
  bool isUseMainCamera = true;  // false: the map isn't drawn while it is open

  std::string AssetPath() const { return std::string(PanelConst::PANEL_RES_PATH) + panelPath; }

  static std::span<const UIPanelData> All();  // the table
  // Throws std::logic_error when the table has no such row, or when it counts already.
  static UIPanelData& Register(int32_t panelID);
  // Throws std::logic_error for a panel that nobody has made.
  static UIPanelData& GetCacheModelData(int32_t panelID);
};

}  // namespace HotFix_Project
