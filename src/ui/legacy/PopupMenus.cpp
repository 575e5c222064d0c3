/*
 * Shows and hides a menu's items, and passes a click on an item's data to the view that shows it.
 * A menu asks the shared manager to close it and hides itself only when there is none. The manager
 * is null until one is set.
 */
#include "ui/legacy/PopupMenus.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Global.h"

namespace Legacy {

using HotFix_Project::Debug;

// Makes the animation this item's current one and aims it at the item's object. False for null,
// which lets callers skip the playing.
bool AbstractPopupMenuItem::Take(const AnimationPtr& animation) {
  if (!animation) return false;
  currentAnimation = animation;
  animation->target = go;
  return true;
}

void AbstractPopupMenu::Show(const PopupMenuDataPtr& menuData, Engine::Object& menuRoot) {
  if (!Items().empty()) Hide();
  ShowPopupMenuItem(menuData, menuRoot);
}

int32_t AbstractPopupMenu::GetActiveMenuItemViewCount(const ItemList& itemList) {
  return static_cast<int32_t>(std::ranges::count_if(
      itemList, [](const IPopupMenuItemPtr& item) { return item->go && item->go->IsActiveInScene(); }));
}

bool AbstractPopupMenu::OnClickItem(const IPopupMenuItemData& itemData, IPopupMenuData& menuData,
                                    bool canExecute) {
  // Compares addresses, not contents: only the very data object that an item holds will match, and
  // an equal copy is logged as an error.
  auto clicked = std::ranges::find(Items(), &itemData, [](const auto& item) { return item->ItemData.get(); });
  if (clicked == Items().end()) {
    Debug::LogError("PopupMenu item click index error, index:{0}, list count:{1}", -1, Items().size());
    return false;
  }
  const IPopupMenuItemPtr item = *clicked;  // it may be recycled by what it does
  return OnMenuItemClick(item->ItemIndex, *item, itemData, menuData, canExecute);
}

void AbstractPopupMenu::Close() {
  if (IPopupMenuManager* manager = PopupMenuManager::instance()) return manager->HideMenu(false);
  Hide();
}

namespace {
constinit Engine::Global<std::unique_ptr<IPopupMenuManager>> current;
}

IPopupMenuManager* PopupMenuManager::instance() { return current->get(); }
void PopupMenuManager::SetImpl(std::unique_ptr<IPopupMenuManager> impl) {
  // The old manager must hide its menu while it still exists, as the assignment below destroys it.
  if (*current) (*current)->HideMenu(true);
  *current = std::move(impl);
}

}  // namespace Legacy
