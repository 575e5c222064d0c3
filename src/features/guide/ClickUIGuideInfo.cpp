#include "features/guide/ClickUIGuideInfo.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "config/StoryTables.h"
#include "engine/base/Clock.h"
#include "engine/input/Picker.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/GuideWay.h"
#include "features/guide/PanelID.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::Object, Engine::TouchEvents;
using Game::Meta::MetaGuide;

namespace {

constexpr double patience = 5, shortPatience = 1, glance = 0.1;  // seconds

GuideClickTypeEnum KindOf(const MetaGuide& row) { return static_cast<GuideClickTypeEnum>(row.type); }

std::optional<Engine::Vector2Int> TileOf(const MetaGuide& row) {
  const MapSceneGameData& map = *GameData::Instance().MapSceneData;
  if (KindOf(row) == GuideClickTypeEnum::CLICK_LAND) return map.RandomMainCityAroundLandNodesPos();
  if (KindOf(row) == GuideClickTypeEnum::CLICK_CITY)
    return Engine::Vector2Int(map.curPlayerX, map.curPlayerZ);
  return {};
}

}  // namespace

void ClickUIGuideInfo::StartGuide() {
  const auto* rows = MetaGuide::GetGuideGroupById(groupId);
  if (!rows || rows->empty()) {
    Debug::LogError("<color=red>拿不到id为{0}的引导组</color>", groupId);
    return EndGuide();
  }
  currGuideGroupList = *rows;
  currGroupStep = 0;
  hasPointed = false;
  _isNeedMask = currGuideGroupList[0]->mask == 1;
  watch = Engine::CallEvery(this, glance, glance, Engine::forever, {this, &ClickUIGuideInfo::Watch});
  BeginRow();
}

void ClickUIGuideInfo::Reset() {
  watch.Cancel();
  LetGo();
}

void ClickUIGuideInfo::UpdateGuide(const std::any& event) {
  const auto* touched = std::any_cast<Engine::Vector2Int>(&event);
  if (tile && touched && *touched == *tile) EndRow();
}

void ClickUIGuideInfo::BeginRow() {
  lastSeen = Engine::Time().now;
  tile = TileOf(*currGuideGroupList[currGroupStep]);
  if (tile) {
    ME_MoveCamToGrid move;
    move.pos = *tile;
    GameFrame::DispatchEvent(move);
  }
  Point();
}

void ClickUIGuideInfo::EndRow() {
  LetGo();
  if (++currGroupStep >= currGuideGroupList.size()) return EndGuide();
  BeginRow();
}

void ClickUIGuideInfo::Watch() {
  if (Point()) {
    lastSeen = Engine::Time().now;
    hasPointed = true;
    return;
  }
  LetGo();
  const double unseen = Engine::Time().now - lastSeen;
  if (hasPointed && !_isNeedMask && !tile) return unseen < shortPatience ? void() : LeadBack();
  if (unseen < patience) return;
  const MetaGuide& row = *currGuideGroupList[currGroupStep];
  if (_isNeedMask)
    Debug::LogError("<color=red>拿不到originalObj</color> {0}/{1}", row.ui_name, row.button_name);
  EndRow();
}

// The player is free to look at something else first. He is led on from the farthest button he can touch.
void ClickUIGuideInfo::LeadBack() {
  for (size_t row = currGuideGroupList.size(); row-- > 0;) {
    if (!GuideWay::ButtonOf(*currGuideGroupList[row])) continue;
    currGroupStep = row;
    return BeginRow();
  }
}

bool ClickUIGuideInfo::Point() {
  const MetaGuide& row = *currGuideGroupList[currGroupStep];
  if (tile) {
    if (*tile != Engine::Vector2Int(0)) GuideEntity::PointAtTile(*tile);
    return *tile != Engine::Vector2Int(0);
  }
  Object* button = GuideWay::ButtonOf(row);
  if (!button) return false;
  if (originalObj != button) Take(*button);
  GuideWay::PointAt(row, *button);
  if (_clonedObject) _clonedObject->SetPosition(button->Position());
  return true;
}

void ClickUIGuideInfo::Take(Object& button) {
  LetGo();
  originalObj = &button;
  tap = TouchEvents::Of(button).Click.Add([this](Object&) { EndRow(); });
  if (_isNeedMask && !GuideWay::IsSecretary(*currGuideGroupList[currGroupStep])) CopyAboveMask();
}

void ClickUIGuideInfo::LetGo() {
  if (originalObj) TouchEvents::Of(*originalObj).Click.Remove(tap);
  originalObj = nullptr;
  GuideEntity::HideFinger();
  if (!_clonedObject) return;
  PanelUtils::ClosePanel(PanelID::GuidePanel);
  _clonedObject->SetActive(false);
  Engine::Destroy(_clonedObject);
  _clonedObject = nullptr;
}

void ClickUIGuideInfo::CopyAboveMask() {
  _clonedObject = &Object::Clone(*originalObj);
  UIManager::AddGuideChild(*_clonedObject, false);
  if (auto* rect = _clonedObject->Get<Engine::UIRect>()) rect->ClearAnchors();
  _clonedObject->SetLocalScale(1);
  TouchEvents::Of(*_clonedObject).Click.Add([button = originalObj](Object&) {
    if (button) TouchEvents::Of(*button).Click(*button);
  });
  PanelUtils::OpenPanel(PanelID::GuidePanel, _isNeedMask);
}

}  // namespace HotFix_Project
