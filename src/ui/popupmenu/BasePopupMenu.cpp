/*
 * Builds a menu on screen out of the entries a concrete menu offers, and takes it down again.
 * Showing passes each entry through the optional filter, borrows a window for it from the pools,
 * hangs it under the root and then runs the layout and animation hooks in a fixed order. A click
 * comes back through OnClick, which asks the filter whether the entry may run and closes the menu
 * if the concrete menu says so. Hiding undoes the show and returns the windows, so the two have to
 * alternate.
 */
#include "ui/popupmenu/BasePopupMenu.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Text.h"
#include "engine/kit/Widget.h"
#include "ui/popupmenu/ButtonPopupMenuItem.h"
#include "ui/popupmenu/PopupMenuItemPool.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project {

using namespace Engine;

PopupMenuItemPools& BasePopupMenu::Pools() const { return PopupMenuItemPoolManager::Instance(); }
void BasePopupMenu::Close() { PopupMenuManager::Instance().HidePopupMenu(false); }

void BasePopupMenu::ShowPopupMenuItem(const PopupMenuDataPtr& shown, Object& root) {
  _menuData = shown;
  IPopupMenuData& menuData = *shown;
  _showPopupMenuList.clear();
  for (const PopupMenuItemDataPtr& data : GetPopupMenuItemDataList(menuData)) {
    if (_filter && !_filter->CanShowMenuItem(menuData, *data)) continue;
    PopupMenuItemWindowPtr item = Pools().GetMenuItem(data);
    if (!item) continue;
    item->OnShowItem();
    OnCreateItem(menuData, *item);
    Object& object = *item->ItemObj();
    AttachChild(root, object);
    object.SetLocalPosition(data->ItemPos);
    // Counts shown entries, not offered ones: if the filter drops the second of three, the third
    // gets index 1.
    item->ItemIndex = static_cast<int32_t>(_showPopupMenuList.size());
    object.name = ToText(item->ItemIndex);
    item->OnClickItemAction.Add({this, &BasePopupMenu::OnClick});
    _showPopupMenuList.push_back(std::move(item));
  }
  ShowItemSort(_showPopupMenuList);
  // Measured while the items are at their final places; the hooks below may move them to where an
  // animation starts.
  extent = WidgetBounds(root);
  OnItemShowBefore(menuData, _showPopupMenuList);
  OnShowItem(menuData, _showPopupMenuList);
}

void BasePopupMenu::OnClick(BasePopupMenuItemWindow& item) {
  if (!_menuData || !item.ItemData) return;
  // What they do may close the menu.
  PopupMenuItemDataPtr data = item.ItemData;
  PopupMenuDataPtr menuData = _menuData;
  bool canExecute = !_filter || _filter->CanExecute(*menuData, *data);
  if (OnClickItem(*data, *menuData, canExecute)) Close();
}

void BasePopupMenu::Refresh() {
  for (const PopupMenuItemWindowPtr& item : _showPopupMenuList) item->SetItemData(item->ItemData);
}

void BasePopupMenu::HidePopupMenuItem() {
  // The list is emptied first, so whatever the calls below trigger already finds Items() empty.
  const ItemList hidden = std::exchange(_showPopupMenuList, {});
  for (const PopupMenuItemWindowPtr& item : hidden) {
    item->OnClickItemAction.Remove({this, &BasePopupMenu::OnClick});
    item->OnHideItem();
    Pools().RecycleItem(item);
  }
  OnHideItem(hidden);
  // From here on OnClick returns at once.
  _menuData = nullptr;
}

void BaseMapPopupMenu::ShowItemSort(const ItemList& list) {
  // Only buttons count for the row: two buttons and one other item are styled as 0 and 1 of 2.
  std::vector<ButtonPopupMenuItemWindow*> buttons;
  for (const PopupMenuItemWindowPtr& item : list)
    if (auto* button = dynamic_cast<ButtonPopupMenuItemWindow*>(item.get())) buttons.push_back(button);
  int32_t count = static_cast<int32_t>(buttons.size());
  for (int32_t i = 0; i < count; i++) buttons[i]->UpdateShowStyle(StyleOf(i, count));
}

BtnItemPattern BaseMapPopupMenu::StyleOf(int32_t index, int32_t count) const {
  return PopupMenuAsset::GetLayerOneMenuButtonStyle(index, count);
}

void BaseMapPopupMenu::OnItemShowBefore(IPopupMenuData&, const ItemList& list) {
  for (const PopupMenuItemWindowPtr& item : list) {
    // Animations the entry brought along stay. Those made here are stored in the data, so they
    // stay for its next show, too.
    if (!item->ItemData->ItemAnims.empty()) continue;
    Vector3 end = item->ItemObj()->LocalPosition();
    // The start has twice the x and lies 600 further out: an item that ends at (100, -50) comes
    // from (200, -650). A y of 0 counts as below.
    Vector3 way(end.x, end.y > 0 ? 600 : -600, 0);
    item->ItemData->ItemAnims = {PopupMenuPosAnim(end + way, end, POPUP_MENU_ANIM_SPEED)};
  }
}

void BaseMapPopupMenu::OnShowItem(IPopupMenuData&, const ItemList& list) {
  for (const PopupMenuItemWindowPtr& item : list) {
    item->ResetAnimStartInfo(0);
    item->PlayShowAnim(0);
  }
}

}  // namespace HotFix_Project
