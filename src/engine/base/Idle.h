// Things that wait for their next use: the one that waits longest is the next. Every pool keeps its own by this,
// whatever else it does with what it lends.
//
//   Idle<Ref<Object>> flashes;
//   flashes.Put(flash);            Ref<Object> next = flashes.Take();
#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <utility>

namespace Engine {

// A Thing is a Ref or a pointer.
template <class Thing>
class Idle {
 public:
  void Put(Thing thing) { waiting.push_back(std::move(thing)); }
  // None when nobody waits. What was destroyed meanwhile, with its scene for example, is forgotten; `isThere` tells
  // of what only knows a thing of the scene.
  template <class Test = std::identity>
  Thing Take(Test isThere = {}) {
    while (!waiting.empty()) {
      Thing first = std::move(waiting.front());
      waiting.pop_front();
      if (first && std::invoke(isThere, first)) return first;
    }
    return {};
  }
  std::deque<Thing> TakeAll() { return std::exchange(waiting, {}); }

  size_t Count() const { return waiting.size(); }
  bool Has(const Thing& thing) const { return std::ranges::find(waiting, thing) != waiting.end(); }

 private:
  std::deque<Thing> waiting;
};

}  // namespace Engine
