// A menu over something on the map. A concrete menu says what it offers for the thing that was tapped, and
// what a tap on an entry does:
//
//   class MapLandPopupMenu : public BaseMapPopupMenu {
//     int32_t MenuType() const override { return 5; }
//     PopupMenuItemDataList GetPopupMenuItemDataList(IPopupMenuData& land) override;
//     bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData& land, bool canExecute) override;
//   };
//
// The PopupMenuManager shows one menu at a time.
#pragma once

#include "engine/draw/Mesh.h"
#include "ui/popupmenu/PopupMenuAsset.h"
#include "ui/popupmenu/PopupMenuItemWindow.h"

namespace HotFix_Project {

class PopupMenuItemPools;

class IPopupMenuItemShowFilter {
 public:
  virtual ~IPopupMenuItemShowFilter() = default;
  virtual bool CanShowMenuItem(const IPopupMenuData& menuData,
                               const BaseMapPopupMenuItemData& data) const = 0;
  virtual bool CanExecute(const IPopupMenuData& menuData, const BaseMapPopupMenuItemData& data) const = 0;
};

class BasePopupMenu {
 public:
  using ItemList = std::vector<PopupMenuItemWindowPtr>;

  // No filter lets everything pass.
  explicit BasePopupMenu(const IPopupMenuItemShowFilter* filter = nullptr) : _filter(filter) {}
  virtual ~BasePopupMenu() = default;
  BasePopupMenu(const BasePopupMenu&) = delete;

  virtual int32_t MenuType() const = 0;

  // The manager's
  void ShowPopupMenuItem(const PopupMenuDataPtr& menuData, Engine::Object& root);
  void Refresh();  // each item tells its data again
  void HidePopupMenuItem();
  void Dispose() { OnDispose(); }
  // Of its items, from the root, once they stand still.
  const Engine::Bounds& Extent() const { return extent; }

 protected:
  virtual PopupMenuItemDataList GetPopupMenuItemDataList(IPopupMenuData& menuData) = 0;
  // True closes the menu.
  virtual bool OnClickItem(const BaseMapPopupMenuItemData& item, IPopupMenuData& menuData,
                           bool canExecute) = 0;
  // These follow one another on each show.
  virtual void ShowItemSort(const ItemList&) {}
  virtual void OnItemShowBefore(IPopupMenuData&, const ItemList&) {}
  virtual void OnShowItem(IPopupMenuData&, const ItemList&) {}
  virtual void OnHideItem(const ItemList&) {}
  virtual void OnDispose() {}
  // An item is there, but has no place yet.
  virtual void OnCreateItem(IPopupMenuData&, BasePopupMenuItemWindow&) {}

  const ItemList& Items() const { return _showPopupMenuList; }
  // Whose windows it borrows, and how it closes after a click.
  virtual PopupMenuItemPools& Pools() const;
  virtual void Close();

 private:
  void OnClick(BasePopupMenuItemWindow& item);

  const IPopupMenuItemShowFilter* _filter;
  PopupMenuDataPtr _menuData;
  ItemList _showPopupMenuList;
  Engine::Bounds extent;
};

// What the menus of the world map share: buttons stand in a row, and everything slides in together.
class BaseMapPopupMenu : public BasePopupMenu {
 public:
  using BasePopupMenu::BasePopupMenu;
  static constexpr float POPUP_MENU_ANIM_SPEED = 6;

 protected:
  void ShowItemSort(const ItemList& list) override;
  virtual BtnItemPattern StyleOf(int32_t index, int32_t count) const;  // of a button among so many
  void OnItemShowBefore(IPopupMenuData& menuData, const ItemList& list) override;
  void OnShowItem(IPopupMenuData& menuData, const ItemList& list) override;
};

}  // namespace HotFix_Project
