// Keeps the windows of popup menus from one show to the next: those of one kind serve all menus.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Idle.h"
#include "engine/base/OrderedMap.h"
#include "ui/popupmenu/PopupMenuItemWindow.h"

namespace HotFix_Project {

class PopupMenuItemPools {
 public:
  // With the data shown. None when the window's template is missing.
  PopupMenuItemWindowPtr GetMenuItem(const PopupMenuItemDataPtr& data);
  void RecycleItem(const PopupMenuItemWindowPtr& item);
  // Below which idle windows wait.
  void UpdatePoolTran(Engine::Object* tran) { _tran = tran; }
  void Clear();  // destroys those that wait

 private:
  struct PopupMenuItemPool {
    const BasePopupMenuItemFactory* _itemFactory = nullptr;
    Engine::Idle<PopupMenuItemWindowPtr> _idleItemQueue;
  };
  PopupMenuItemWindowPtr Take(PopupMenuItemPool& pool);

  Engine::Ref<Engine::Object> _tran;
  Engine::OrderedMap<int32_t, PopupMenuItemPool> _poolDic;
};

// Those of the map's menus.
class PopupMenuItemPoolManager : public Singleton<PopupMenuItemPoolManager>, public PopupMenuItemPools {
 public:
  void Dispose() override {
    Clear();
    Singleton<PopupMenuItemPoolManager>::Dispose();
  }
};

}  // namespace HotFix_Project
