/*
 * Translates what rows tell between the newer lists' numbers and the older texts, and fills the
 * icon and property rows. ToNumbered and ToNamed are a pair: what one packs, the other unpacks.
 */
#include "ui/legacy/Lists.h"

#include "engine/scene/Fields.h"

namespace Legacy {

using Names = ItemRendererEventNames;

namespace {
// By their numbers.
constexpr const char* names[] = {
    "", Names::PRESS, Names::CLICK, Names::DOUBLECLICK, Names::DRAGSTART, Names::DRAG, Names::SCROLL};
}  // namespace

// A param that is itself an ItemEvent was packed by ToNumbered and comes back whole. Otherwise 1
// to 6 pick a name, so 2 gives "Click"; 0, negative and larger numbers give an empty name.
ItemEvent ToNamed(int32_t eventType, const std::any& param) {
  if (const auto* named = std::any_cast<ItemEvent>(&param)) return *named;
  bool isKnown = eventType > 0 && static_cast<size_t>(eventType) < std::size(names);
  return {isKnown ? names[eventType] : "", param};
}

// "Drag" becomes 5 with its bare param. A name not in the table travels as a custom event, with
// name and param packed together. The empty name needs its own check, since it would match entry
// 0.
std::pair<int32_t, std::any> ToNumbered(ItemEvent event) {
  auto found = std::ranges::find(names, event.name, [](const char* name) { return std::string_view(name); });
  if (event.name.empty() || found == std::end(names))
    return {HotFix_Project::ItemDataConst::ITEM_EVENT_CUSTOM, std::move(event)};
  return {static_cast<int32_t>(found - names), std::move(event.param)};
}

// The check comes before the base is given the data, so a refused datum leaves the row unchanged.
void IconItemRenderer::SetData(const Datum& data) {
  if (data && !data.As<std::string>()) throw std::invalid_argument("An icon is told by its name");
  BaseScriptItemRendererView::SetData(data);
  Refresh();
}
void IconItemRenderer::Refresh() {
  const auto* sprite = Data().As<std::string>();
  if (icon) icon->SetSpriteName(sprite ? *sprite : "");
  if (go) go->SetActive(sprite && !sprite->empty());
}

// Data of another kind is replaced by an empty datum, which clears both labels instead of throwing
// as the icon row does.
void PropertyItemRenderer::SetData(const Datum& data) {
  BaseScriptItemRendererView::SetData(data.As<HotFix_Project::PropertyData>() ? data : Datum());
  Refresh();
}
void PropertyItemRenderer::Refresh() {
  const auto* property = Data().As<HotFix_Project::PropertyData>();
  if (name) name->SetText(property ? property->name : "");
  if (value) value->SetText(property ? property->value : "");
}

// Compares with each row's own object, so a child of a row isn't found.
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

void WrapContentListComponent::Reposition(bool) {
  Engine::UIWrapContent* wrap = Wrap();
  if (!wrap) return;
  wrap->SortBasedOnScrollMovement();
  wrap->ResetChildPositions();
}

}  // namespace Legacy
