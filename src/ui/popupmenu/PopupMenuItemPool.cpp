/*
 * Lends popup menu windows and takes them back, so that a new one is built only when its type has
 * none idle. Windows are kept in pools by item type; the first data seen for a type supplies the
 * factory, which from then on makes and destroys the windows of that pool. GetMenuItem hands out
 * an active window with its data set, and RecycleItem has to bring it back before another menu can
 * have it.
 */
#include "ui/popupmenu/PopupMenuItemPool.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/TypeName.h"
#include "engine/scene/Owners.h"

namespace HotFix_Project {

PopupMenuItemWindowPtr PopupMenuItemPools::Take(PopupMenuItemPool& pool) {
  if (PopupMenuItemWindowPtr item = pool._idleItemQueue.Take(&BasePopupMenuItemWindow::ItemObj)) return item;
  PopupMenuItemWindowPtr made = pool._itemFactory->CreateItem();
  if (!made)
    Debug::LogError("PopupMenuItemPoolManager CreateMenuItem CreateItem is null! _itemFactory={0}",
                    Engine::NameOf(typeid(*pool._itemFactory)));
  return made;
}

PopupMenuItemWindowPtr PopupMenuItemPools::GetMenuItem(const PopupMenuItemDataPtr& data) {
  if (!data) return nullptr;
  PopupMenuItemPool& pool = _poolDic[data->ItemType()];
  if (!pool._itemFactory) pool._itemFactory = &data->ItemFactory();
  PopupMenuItemWindowPtr item = Take(pool);
  if (!item) return nullptr;
  item->ItemObj()->SetActive(true);
  item->SetItemData(data);
  item->SetInteractive(data->Interactive);
  return item;
}

void PopupMenuItemPools::RecycleItem(const PopupMenuItemWindowPtr& item) {
  if (!item) return;
  PopupMenuItemPool* pool = _poolDic.Find(item->ItemType());
  if (!pool) return Debug::LogError("Item not registered! {0}", item->ItemType());
  if (Engine::Object* object = item->ItemObj()) {
    Engine::EndTimedWork(*object);
    object->SetActive(false);
    object->SetParent(_tran, false);
  }
  pool->_idleItemQueue.Put(item);
}

// Windows lent out at this time are in no queue and stay untouched.
void PopupMenuItemPools::Clear() {
  for (auto& [type, pool] : _poolDic)
    for (const PopupMenuItemWindowPtr& item : pool._idleItemQueue.TakeAll())
      pool._itemFactory->DestroyItem(*item);
}

}  // namespace HotFix_Project
