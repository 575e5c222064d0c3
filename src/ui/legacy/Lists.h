// The older lists, as templates and screens of their time know them: each is the newer list of the same kind
// under its older names. Rows tell what a person does by a text instead of a number.
#pragma once

#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/RowLayout.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIChatReuseTableListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"

namespace Legacy {

using HotFix_Project::Datum, HotFix_Project::ItemDataList;
using AbstractListComponent = HotFix_Project::UIAbtractListComponent;
using IItemRenderer = HotFix_Project::IItemData;
using IItemRendererHost = HotFix_Project::IItemDataListInterface;
using IItemRendererFactory = HotFix_Project::IItemDataFactory;
template <class Row>
using GenericItemRendererFactory = HotFix_Project::ItemDataFactory<Row>;

// What a row may tell; others are its own.
struct ItemRendererEventNames {
  static constexpr const char *PRESS = "Press", *CLICK = "Click", *DOUBLECLICK = "DoubleClick",
                              *DRAGSTART = "DragStart", *DRAG = "Drag", *SCROLL = "Scroll";
};
struct ItemEvent {
  std::string name;
  std::any param;
};
ItemEvent ToNamed(int32_t eventType, const std::any& param);

class BaseScriptItemRendererView : public HotFix_Project::BaseItemDataWindow {
 public:
  // An event of its own, by any name.
  void Raise(std::string name, std::any param = {}) {
    Tell(HotFix_Project::ItemDataConst::ITEM_EVENT_CUSTOM, ItemEvent{std::move(name), std::move(param)});
  }
};

// What all of them share.
template <class List>
class OlderList : public List {
 public:
  std::shared_ptr<IItemRendererFactory>& itemFactory = this->ItemFactory;
  Engine::Event<IItemRenderer&, const std::string&, const std::any&> onItemEvent;
  Engine::Event<int32_t, const Datum&, int32_t, const Datum&>& onSelectItemChanged =
      this->OnItemSelectChangeAction;
  Engine::Event<>& onValidateDataComplete = this->OnValidateDataDoneAction;
  Engine::Event<bool>& onScrollViewPress = this->OnScrollViewPressAction;
  Engine::Event<Engine::Vector2>& onScrollViewDrag = this->OnScrollViewDragAction;

  OlderList() {
    this->OnItemEventAction.Add([this](IItemRenderer& row, int32_t eventType, const std::any& param) {
      if (onItemEvent.Empty()) return;
      ItemEvent event = ToNamed(eventType, param);
      onItemEvent(row, event.name, event.param);
    });
  }
  void SelectIndex(int32_t index, bool dispatchChangeEvent) {
    this->ProposeSelection(index, dispatchChangeEvent);
  }
  Datum selectedData() { return this->SelectedDatum(); }
};

class BaseListComponent : public OlderList<HotFix_Project::UIBaseListComponent> {
 public:
  Engine::Event<int32_t, const Datum&>& onFocusedItemChanged = OnFocusItemChangeAction;
  Engine::Event<int32_t, const Datum&>& onItemFocused = OnItemFocusAction;

  int32_t SelectedIndex() const { return selectedIndex; }
  void SetSelectedIndex(int32_t index) { SetSelectIndex(index); }
  IItemRenderer* GetItemRendererAt(int32_t index) const { return GetItemData(index); }
  IItemRenderer* GetItemRendererBySceneObject(const Engine::Object* object) const;
  using UIBaseListComponent::Refresh;
  // All rows, when it has none of its own.
  void Refresh(const Datum& data) {
    if (data) Refresh(GetDataIndex(data));
  }
  void Describe(Engine::Fields& fields) override;
};

// With the rows in a layout on the container.
template <class Layout>
class LayoutListComponent : public BaseListComponent {
 public:
  void ResetItemPos(bool asyncMode) override { HotFix_Project::LayOut<Layout>(container, asyncMode); }
  Engine::Vector2 GetItemDataSize(int32_t index) override {
    return HotFix_Project::RowSize<Layout>(container, GetItemData(index));
  }
};

template <class List>
class OlderReuseList : public OlderList<List> {
 public:
  Engine::Event<>& onViewContentChanged = this->OnViewContentChanged;
  IItemRenderer* GetItemRendererAt(int32_t index) const { return this->GetShowItemData(index); }
  IItemRenderer* GetItemRendererAtEx(int32_t index) const { return this->GetItemData(index); }
  IItemRenderer* GetRendererByData(const Datum& data) const { return this->GetShowItemDataByData(data); }
  IItemRenderer* GetItemRendererBySceneObject(const Engine::Object* object) const {
    return this->GetShowItemDataBySceneObject(object);
  }
  bool IsInView(const Datum& data) const { return this->IsInShowRect(data); }
  void Refresh() { this->RefreshShowItem(); }
  void Refresh(const Datum& data) { this->RefreshShowItem(data); }
};
using ReuseAbtractListComponent = OlderReuseList<HotFix_Project::UIBaseReuseListComponent>;
using ReuseGridListComponent = OlderReuseList<HotFix_Project::UIReuseGridListComponent>;
using TalkReuseTableListComponent = OlderReuseList<HotFix_Project::UIChatReuseTableListComponent>;

}  // namespace Legacy
