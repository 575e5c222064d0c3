// The agreement between a list, its rows and the factory that makes them. A list shows each datum by a row
// window on a copy of its row template; rows tell their list what a person does with them.
#pragma once

#include <any>
#include <cstdint>
#include <memory>

#include "engine/base/Math.h"
#include "ui/lists/Datum.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class IItemData;

// What a row may tell, and with which parameter.
struct ItemDataConst {
  static constexpr int32_t ITEM_EVENT_PRESS = 1;  // bool: held, or let go
  static constexpr int32_t ITEM_EVENT_CLICK = 2;  // nothing, or what the row likes to add
  static constexpr int32_t ITEM_EVENT_DOUBLECLICK = 3;
  static constexpr int32_t ITEM_EVENT_DRAGSTART = 4;
  static constexpr int32_t ITEM_EVENT_DRAG = 5;    // Vector2: the way
  static constexpr int32_t ITEM_EVENT_SCROLL = 6;  // float: the wheel
  static constexpr int32_t ITEM_EVENT_CUSTOM = 7;  // up to the row
};

// The list, as its rows see it.
class IItemDataListInterface {
 public:
  virtual ~IItemDataListInterface() = default;
  // Lays the rows out again, now or at the layout's next update.
  virtual void ResetItemPos(bool asyncMode) = 0;
  virtual void OnItemEvent(IItemData& item, int32_t eventType, const std::any& param) = 0;
  // Whatever the list's owner wants its rows to know.
  virtual const std::any& ItemContext() const = 0;
};

// A row, as its list sees it.
class IItemData {
 public:
  virtual ~IItemData() = default;
  virtual Engine::Object* Obj() const = 0;
  virtual const Datum& Data() const = 0;  // none while the row is free
  virtual void SetData(const Datum& data) = 0;
  virtual int32_t Index() const = 0;  // of the datum; a recycling list gives free rows -1
  virtual void SetIndex(int32_t index) = 0;
  virtual bool Selected() const = 0;
  virtual void SetSelected(bool selected) = 0;
  virtual Engine::Vector3 ItemCenter() = 0;  // in the world
  virtual Engine::Vector2 ItemSize() = 0;    // measured once, until ResetItemSize
  virtual IItemDataListInterface* ItemHost() const = 0;
  virtual void SetItemHost(IItemDataListInterface* host) = 0;
  virtual void ResetItemSize() = 0;
  virtual void ItemRefresh() = 0;  // shows its datum again
  virtual void ItemUpdate() = 0;   // each frame, while it has a datum
  virtual void Dispose() = 0;
};

// Rows are shared because one may be dropped by its own click, which still has to end.
using ItemDataPtr = std::shared_ptr<IItemData>;

class IItemDataFactory {
 public:
  virtual ~IItemDataFactory() = default;
  // On a copy of the template. The list places it.
  virtual ItemDataPtr CreateItem(Engine::Object* itemTemplate) = 0;
  virtual void DestroyItem(const ItemDataPtr& item) = 0;  // with its object
};

}  // namespace HotFix_Project
