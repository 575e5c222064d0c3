/*
 * Finds the object that a row of the guide's table stands for, and returns it only if a touch
 * would reach it now. ButtonOf looks the object up by name, narrows it to a list row or checks
 * what it shows, then tests collider, greyness and reach. The answer holds just for the moment, as
 * screens open and close, so callers ask again each time. IsMapFree and WayBack judge in the same
 * way whether a screen covers the map.
 */
#include "features/guide/GuideWay.h"

#include <algorithm>

#include "config/StoryTables.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/input/Picker.h"
#include "features/guide/GuideConst.h"
#include "features/guide/GuideEntity.h"
#include "features/officials/OfficaleRoom.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UITextImageComponent.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using Engine::Object;
using Game::Meta::MetaGuide;

namespace {

// Picks at the middle of the button, as a touch there would. The hit must belong to the button or
// to the guide's own layer; no hit at all means out of reach.
bool IsInReach(const Object& button) {
  const auto* widget = button.Get<Engine::Widget>();
  // A widget's position need not be its middle, so the centre is taken where there is a widget.
  const Engine::Vector3 place = widget ? widget->WorldCenter() : button.Position();
  const Object* touched = Engine::PickAt(Engine::Vector2(UIUtil::UICamera()->WorldToScreen(place))).object;
  return touched &&
         (touched->IsBelow(&button) || touched->IsBelow(&UIManager::GetInst()->guideLayer->object));
}

// One that is switched off is nothing to touch, though it may say why.
bool IsGrey(const Object& button) {
  const auto* face = button.Get<UITextImageComponent>();
  return face && face->ImageDisable();
}

// "Glow" is a part that shows, "Icon=sword" one with that picture.
bool Shows(const Object& thing, const std::string& part) {
  // For "Icon=sword" the sign is at 4, which gives the part "Icon" and the picture "sword".
  // Without a sign the whole text is the part.
  const size_t end = part.find('=');
  const Object* shown = thing.FindChild(part.substr(0, end));
  if (!shown || !shown->IsActive() || end == std::string::npos) return shown && shown->IsActive();
  const auto* picture = shown->Get<Engine::SpriteWidget>();
  return picture && picture->SpriteName() == part.substr(end + 1);
}

// The way names its place, or what it shows; "Cards:Glow" is a card of the list that a row holds. Where it names only the
// list, the first one is meant.
Object* RowIn(const Object* list, const std::string& which) {
  const auto* rows = list ? list->Get<UIBaseListComponent>() : nullptr;
  // Empty text means row 0 and a number means that row. Other text leaves this without a value,
  // and the rows are searched.
  const std::optional<int32_t> place = which.empty() ? 0 : Engine::ParseInt32(which);
  const size_t inner = which.find(':');
  // The loop has no upper bound; it ends when GetItemData gives no row.
  for (int32_t i = place.value_or(0);; i++) {
    const IItemData* row = rows ? rows->GetItemData(i) : nullptr;
    Object* shown = row ? row->Obj() : nullptr;
    // A fixed place is answered at once, even with null when that row has no object at present.
    if (!row || place) return shown;
    if (!shown) continue;
    // "Cards:Glow" splits at 5: the list "Cards" inside this row is searched for "Glow". A row
    // without a match passes the search on to the next.
    if (inner == std::string::npos) {
      if (Shows(*shown, which)) return shown;
    } else if (Object* card = RowIn(shown->FindChild(which.substr(0, inner)), which.substr(inner + 1))) {
      return card;
    }
  }
}

}  // namespace

bool GuideWay::IsSecretary(const MetaGuide& row) {
  return static_cast<GuideClickTypeEnum>(row.type) == GuideClickTypeEnum::CLICK_SECRETARY;
}

Object* GuideWay::ButtonOf(const MetaGuide& row) {
  Object* button = nullptr;
  if (IsSecretary(row)) {
    const BaseUIPanel* hall = PanelManager::Instance().GetShowPanel(PanelID::OfficialListPanel);
    // The secretary is looked for only while the hall is open and visible.
    if (hall && hall->IsOpen() && hall->isVisiable) button = OfficaleRoomUtils::PlaceOf("Secretary");
  } else {
    // "MapMenu" becomes "MapMenu(Clone)/" before the button's name, as instances carry that
    // suffix. A name that already has it gets only the slash.
    const bool isWholeName = row.ui_name.find("(Clone)") != std::string::npos;
    button = Object::FindInScene(row.ui_name + (isWholeName ? "/" : "(Clone)/") + row.button_name);
  }
  // For a list item_button chooses the row; for other buttons it is a condition that must show, or
  // there is no button.
  if (button && static_cast<GuideClickTypeEnum>(row.type) == GuideClickTypeEnum::CLICK_SCROLL_VIEW)
    button = RowIn(button, row.item_button);
  else if (button && !row.item_button.empty() && !Shows(*button, row.item_button))
    return nullptr;
  const auto* area = button ? button->Get<Engine::BoxCollider>() : nullptr;
  if (!area || !area->IsLive() || IsGrey(*button)) return nullptr;
  // The secretary is seen by the hall's camera, so the test with the interface camera is left out
  // for her.
  return IsSecretary(row) || IsInReach(*button) ? button : nullptr;
}

void GuideWay::PointAt(const MetaGuide& row, const Object& button) {
  IsSecretary(row) ? GuideEntity::PointAt(button, *OfficaleRoomUtils::OfficialCamera())
                   : GuideEntity::PointAt(button);
}

bool GuideWay::IsOn(int32_t way) {
  // An unknown group counts as not on.
  const auto* rows = MetaGuide::GetGuideGroupById(way);
  return rows && std::ranges::any_of(*rows, [](const MetaGuide* row) { return ButtonOf(*row) != nullptr; });
}

bool GuideWay::IsMapFree() {
  const PanelManager& panels = PanelManager::Instance();
  const BaseUIPanel* main = panels.GetShowPanel(PanelID::MainUIPanel);
  return main && main->IsOpen() && main->isVisiable && !panels.FindCover();
}

Object* GuideWay::WayBack() {
  const auto* cover = PanelManager::Instance().FindCover();
  // Without a covering screen, or on one without a return button, there is no way back.
  Object* button = cover ? cover->returnBtn.Get() : nullptr;
  return button && IsInReach(*button) ? button : nullptr;
}

}  // namespace HotFix_Project
