#include "ui/panel/UIPanelData.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Global.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"

namespace HotFix_Project {

namespace {

constinit Engine::Global<Engine::OrderedMap<int32_t, UIPanelData>> _cachePanelDataDic;

}  // namespace

UIPanelData& UIPanelData::Register(int32_t panelID) {
  if (_cachePanelDataDic->Contains(panelID))
    throw std::logic_error("多次初始化UIPanelData" + Engine::ToText(panelID));
  auto row = std::ranges::find(All(), panelID, &UIPanelData::panelID);
  if (row == All().end())
    throw std::logic_error("The table of panels has no row for " + Engine::ToText(panelID));
  return _cachePanelDataDic->Set(panelID, *row);
}

UIPanelData& UIPanelData::GetCacheModelData(int32_t panelID) {
  UIPanelData* found = _cachePanelDataDic->Find(panelID);
  if (!found) throw std::logic_error("还没有初始化" + Engine::ToText(panelID));
  return *found;
}

}  // namespace HotFix_Project
