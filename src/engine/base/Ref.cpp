#include "engine/base/Ref.h"

#include <deque>
#include <stdexcept>
#include <string>
#include <vector>

namespace Engine {

namespace {

// Slots are never given back to the system: a reference may outlive everything it ever named.
struct SlotStore {
  std::deque<ReferenceSlot> slots;
  std::vector<ReferenceSlot*> free;
};

SlotStore& Store() {
  static SlotStore* store = new SlotStore;
  return *store;
}

int64_t lastInstanceId = 0;

}  // namespace

Referable::Referable() : instanceId(++lastInstanceId) {
  SlotStore& store = Store();
  if (store.free.empty()) {
    slot = &store.slots.emplace_back();
  } else {
    slot = store.free.back();
    store.free.pop_back();
  }
  slot->thing = this;
}

Referable::~Referable() { ForgetReferences(); }

void Referable::ForgetReferences() {
  if (!slot) return;
  slot->thing = nullptr;
  slot->generation++;
  Store().free.push_back(slot);
  slot = nullptr;
}

void ThrowNoneReference(const char* type) {
  throw std::logic_error(std::string("Use of a reference that is none: ") + type);
}

}  // namespace Engine
