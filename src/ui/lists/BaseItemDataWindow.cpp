/*
 * Joins the object of a list row to its list: touches on the object become item events for the
 * host first and then calls of the row's own hooks. InitShow sets the listeners and Dispose takes
 * them off, so touches count only between the two. The factory clones a template, shows a row on
 * the clone and later takes both apart.
 */
#include "ui/lists/BaseItemDataWindow.h"

#include "engine/kit/Layout.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Style.h"

namespace HotFix_Project {

using namespace Engine;

void BaseItemDataWindow::InitShow(Object* object) {
  BasePanelWindow::InitShow(object);
  if (!uiObject) return;
  uiObject->UpdateEventListener(
      {this, &BaseItemDataWindow::HearClick}, {this, &BaseItemDataWindow::HearPress},
      {this, &BaseItemDataWindow::HearScroll}, {this, &BaseItemDataWindow::HearDrag});
}

void BaseItemDataWindow::Dispose() {
  if (uiObject) uiObject->UpdateEventListener({}, {}, {}, {});
  widget = nullptr;
  widgetKnown = false;
  BasePanelWindow::Dispose();
}

void BaseItemDataWindow::ShowFrameSelected(bool isSelected) {
  auto* frame = go ? go->Get<SpriteWidget>() : nullptr;
  if (!frame) return;
  const std::string& plain = Style::Current().frames.row;
  // Swaps only between the two row frames, so a row that shows a third sprite keeps it.
  if (frame->SpriteName() == (isSelected ? plain : plain + "Selected"))
    frame->SetSpriteName(isSelected ? plain + "Selected" : plain);
}

void BaseItemDataWindow::Tell(int32_t eventType, const std::any& param) {
  if (host && go && go->IsActiveInScene()) host->OnItemEvent(*this, eventType, param);
}

// The list may drop the row while it hears of it.
void BaseItemDataWindow::HearClick(Object&) {
  // Holding self keeps the row alive until its own hook has run. A disabled row doesn't tell the
  // list, yet OnItemClick still runs.
  auto self = weak_from_this().lock();
  if (uiObject->IsEnabled()) Tell(ItemDataConst::ITEM_EVENT_CLICK);
  OnItemClick();
}
void BaseItemDataWindow::HearPress(Object&, bool pressed) {
  auto self = weak_from_this().lock();
  Tell(ItemDataConst::ITEM_EVENT_PRESS, pressed);
  OnItemPress(pressed);
}
void BaseItemDataWindow::HearScroll(Object&, float delta) {
  auto self = weak_from_this().lock();
  Tell(ItemDataConst::ITEM_EVENT_SCROLL, delta);
  OnItemScroll(delta);
}
void BaseItemDataWindow::HearDrag(Object&, Vector2 delta) {
  auto self = weak_from_this().lock();
  Tell(ItemDataConst::ITEM_EVENT_DRAG, delta);
  OnItemDrag(delta);
}

Vector3 BaseItemDataWindow::ItemCenter() {
  if (!go) return Vector3(0);
  // Looked up once, even when there is no widget; then the object's position serves.
  if (!std::exchange(widgetKnown, true)) widget = go->Get<Widget>();
  return widget ? widget->WorldCenter() : go->Position();
}

Vector2 BaseItemDataWindow::ItemSize() {
  if (!go || std::exchange(sizeKnown, true)) return size;
  TheLayout().FollowBelow(*go);  // it has just got its texts
  // Extents are half sizes: (160, 30) at a scale of 0.5 gives (160, 30).
  return size = Vector2(WidgetBounds(*go).extents) * 2.0f * Vector2(go->LocalScale());
}

ItemDataPtr RowFactory::CreateItem(Object* itemTemplate) {
  if (!itemTemplate) return nullptr;
  Object& copy = Object::Clone(*itemTemplate);
  copy.SetActive(true);
  auto row = MakeRow();
  row->InitShow(&copy);
  return row;
}

void RowFactory::DestroyItem(const ItemDataPtr& item) {
  if (!item) return;
  Ref<Object> object = item->Obj();
  // Dispose comes before Destroy, so that the row takes its listeners off an object that still
  // exists.
  item->Dispose();
  Destroy(object);
}

}  // namespace HotFix_Project
