/*
 * Walks through the rows of a guide group, one further with each event. BeginRow shows a row and
 * Reset clears it away, so Reset has to come before the next BeginRow. In a masked group the
 * button is cloned, and a click on the clone is handed to the original.
 */
#include "features/guide/ClickUIGuideInfo.h"

#include "Code/Framework/log/Debug.h"
#include "config/StoryTables.h"
#include "engine/draw/Camera.h"
#include "engine/input/Picker.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Object.h"
#include "features/guide/GuideEntity.h"
#include "features/guide/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object, Engine::TouchEvents;
using Game::Meta::MetaGuide;

void ClickUIGuideInfo::StartGuide() {
  const auto* rows = MetaGuide::GetGuideGroupById(groupId);
  if (!rows || rows->empty()) return Debug::LogError("<color=red>拿不到id为{0}的引导组</color>", groupId);
  currGuideGroupList = *rows;
  currGroupStep = 0;
  // The first row decides for the whole group; the mask of later rows isn't read.
  _isNeedMask = currGuideGroupList[0]->mask == 1;
  BeginRow();
}

void ClickUIGuideInfo::UpdateGuide(const std::any&) {
  // With two rows, the first event leads to row 1; the second makes the step 2 and ends the guide.
  if (++currGroupStep >= currGuideGroupList.size()) return EndGuide();
  Reset();
  BeginRow();
}

void ClickUIGuideInfo::Reset() {
  GuideEntity::HideFinger();
  PanelUtils::ClosePanel(PanelID::GuidePanel);
  if (!_clonedObject) return;
  _clonedObject->SetActive(false);
  Engine::Destroy(_clonedObject);
  // BeginRow takes null as the sign that its row has no button to show.
  _clonedObject = nullptr;
}

void ClickUIGuideInfo::BeginRow() {
  const MetaGuide& row = *currGuideGroupList[currGroupStep];
  if (static_cast<GuideClickTypeEnum>(row.type) == GuideClickTypeEnum::CLICK_SECRETARY)
    return GuideEntity::PointAt(GuideConst::OFFICIAL_SECRETARY_UI_POSITION);
  if (_isNeedMask) CopyAboveMask(row);
  if (!_clonedObject) return;  // in the dark without a button nobody could go on
  PanelUtils::OpenPanel(PanelID::GuidePanel, _isNeedMask);
  GuideEntity::PointAt(*_clonedObject);
}

// A screen that is closed may wait beside the picture.
static bool IsInPicture(const Object& button) {
  // Goes by the button's own position in the camera's view: one that waits at 1.5 across is turned
  // away.
  const Engine::Vector3 place = UIUtil::UICamera()->WorldToViewport(button.Position());
  return Engine::Rect(0, 0, 1, 1).Contains(Engine::Vector2(place));
}

void ClickUIGuideInfo::CopyAboveMask(const MetaGuide& row) {
  // "Bag" with "Close" is sought as "Bag(Clone)/Close"; a name that already has "(Clone)" gets
  // just the slash.
  const bool isWholeName = row.ui_name.find("(Clone)") != std::string::npos;
  Engine::Ref<Object> button =
      Object::FindInScene(row.ui_name + (isWholeName ? "/" : "(Clone)/") + row.button_name);
  if (!button || !IsInPicture(*button)) return Debug::LogError("<color=red>拿不到originalObj</color>");
  _clonedObject = &Object::Clone(*button);
  UIManager::AddGuideChild(*_clonedObject, false);
  if (auto* rect = _clonedObject->Get<Engine::UIRect>()) rect->ClearAnchors();
  _clonedObject->SetLocalScale(1);
  _clonedObject->SetPosition(button->Position());
  // The handler holds its own reference and tests it at the click, for the screen may be gone by
  // then.
  TouchEvents::Of(*_clonedObject).Click.Add([button](Object&) {
    if (button) TouchEvents::Of(*button).Click(*button);
  });
}

}  // namespace HotFix_Project
