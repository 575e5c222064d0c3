// What the map's menus offer at present.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "ui/popupmenu/BasePopupMenu.h"
#include "ui/popupmenu/PopupMenuAsset.h"

namespace HotFix_Project {

class PopupMenuItemFilter : public Singleton<PopupMenuItemFilter>, public IPopupMenuItemShowFilter {
 public:
  // Calling others to conquer a land together is not offered.
  bool CanShowMenuItem(const IPopupMenuData&, const BaseMapPopupMenuItemData& data) const override {
    return data.ItemId != PopupMenuAsset::GatherOccupy;
  }
  bool CanExecute(const IPopupMenuData&, const BaseMapPopupMenuItemData&) const override { return true; }
};

}  // namespace HotFix_Project
