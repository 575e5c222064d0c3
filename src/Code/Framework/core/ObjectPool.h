// Keeps what is not needed for the moment, and hands it out again. Who gives a thing back twice gets it twice.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Idle.h"

namespace HotFix {

// T is made without arguments and has a Dispose.
template <class T>
class ObjectPool {
 public:
  using Item = std::shared_ptr<T>;

  virtual ~ObjectPool() = default;

  Item Allocate() {
    Item item = recycled.Take();
    return item ? item : std::make_shared<T>();
  }
  void Recycle(Item item) {
    if (!item) return;
    item->Dispose();
    recycled.Put(std::move(item));
  }
  // Takes all, as they are.
  void Recycle(std::vector<Item>& items) {
    for (Item& item : items) recycled.Put(std::move(item));
    items.clear();
  }
  void Clear() { recycled.TakeAll(); }
  virtual void Dispose() { Clear(); }

 private:
  Engine::Idle<Item> recycled;
};

}  // namespace HotFix

namespace HotFix_Project {
using ::HotFix::ObjectPool;
}
