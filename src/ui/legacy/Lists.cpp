#include "ui/legacy/Lists.h"

#include "engine/scene/Fields.h"

namespace Legacy {

using Names = ItemRendererEventNames;

ItemEvent ToNamed(int32_t eventType, const std::any& param) {
  constexpr const char* names[] = {"",           Names::PRESS, Names::CLICK, Names::DOUBLECLICK,
                                   Names::DRAGSTART, Names::DRAG,  Names::SCROLL};
  if (const auto* named = std::any_cast<ItemEvent>(&param)) return *named;
  bool isKnown = eventType > 0 && static_cast<size_t>(eventType) < std::size(names);
  return {isKnown ? names[eventType] : "", param};
}

IItemRenderer* BaseListComponent::GetItemRendererBySceneObject(const Engine::Object* object) const {
  auto found = std::ranges::find(ItemList(), object, [](const auto& row) { return row->Obj(); });
  return found == ItemList().end() ? nullptr : found->get();
}

void BaseListComponent::Describe(Engine::Fields& fields) {
  UIBaseListComponent::Describe(fields);
  fields("draggableArea", dragArea);
  fields("requireSelection", requireSelection);
  fields("focusWhenDragFinish", focusWhenDragDone);
  fields("preventSelectionChange", preventSelectionChange);
}

}  // namespace Legacy
