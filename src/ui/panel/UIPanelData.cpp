/*
 * Copies a panel's row out of the table when the panel is registered, and answers later look-ups
 * from that copy.
 */
#include "ui/panel/UIPanelData.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/Global.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

namespace {

constinit Engine::Global<std::unordered_map<int32_t, UIPanelData>> _cachePanelDataDic;

}  // namespace

UIPanelData& UIPanelData::Register(int32_t panelID) {
  if (_cachePanelDataDic->contains(panelID))
    throw std::logic_error("多次初始化UIPanelData" + Engine::ToText(panelID));
  auto row = std::ranges::find(All(), panelID, &UIPanelData::panelID);
  if (row == All().end())
    throw std::logic_error("The table of panels has no row for " + Engine::ToText(panelID));
  // Changes to the returned data don't reach the table. The reference stays valid while more
  // panels are registered, because an unordered_map doesn't move its elements when it grows.
  return _cachePanelDataDic->emplace(panelID, *row).first->second;
}

UIPanelData& UIPanelData::GetCacheModelData(int32_t panelID) {
  auto found = _cachePanelDataDic->find(panelID);
  if (found == _cachePanelDataDic->end()) throw std::logic_error("还没有初始化" + Engine::ToText(panelID));
  return found->second;
}

}  // namespace HotFix_Project
