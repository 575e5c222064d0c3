// Keeps what is not needed for the moment, and hands it out again, the oldest first. Who gives a thing back
// twice gets it twice.
#pragma once

#include <deque>
#include <memory>
#include <utility>
#include <vector>

namespace HotFix {

// T is made without arguments and has a Dispose.
template <class T>
class ObjectPool {
 public:
  using Item = std::shared_ptr<T>;

  virtual ~ObjectPool() = default;

  Item Allocate() {
    if (recycled.empty()) return std::make_shared<T>();
    Item item = std::move(recycled.front());
    recycled.pop_front();
    return item;
  }
  void Recycle(Item item) {
    if (!item) return;
    item->Dispose();
    recycled.push_back(std::move(item));
  }
  // Takes all, as they are.
  void Recycle(std::vector<Item>& items) {
    for (Item& item : items) recycled.push_back(std::move(item));
    items.clear();
  }
  void Clear() { recycled.clear(); }
  virtual void Dispose() { Clear(); }

 private:
  std::deque<Item> recycled;
};

}  // namespace HotFix

namespace HotFix_Project {
using ::HotFix::ObjectPool;
}
