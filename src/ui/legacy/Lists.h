// The older lists, as templates and screens of their time know them: each is the newer list of the same kind
// under its older names. Rows tell what a person does by a text instead of a number.
#pragma once

#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/UIWrapContent.h"
#include "ui/legacy/ScriptViews.h"
#include "ui/lists/BaseItemDataWindow.h"
#include "ui/lists/Layouts.h"
#include "ui/lists/PropertyLabels.h"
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

// Makes rows, which need a template here.
template <class Row>
class GenericItemRendererFactory : public HotFix_Project::ItemDataFactory<Row> {
 public:
  // Refuses a missing template before the base class starts on a row.
  HotFix_Project::ItemDataPtr CreateItem(Engine::Object* itemTemplate) override {
    if (!itemTemplate) throw std::invalid_argument("A row needs a template");
    return HotFix_Project::ItemDataFactory<Row>::CreateItem(itemTemplate);
  }
};

// What a row may tell; others are its own.
struct ItemRendererEventNames {
  // Their numbers come from the table in Lists.cpp. A name added here but not there is sent as a
  // custom event.
  static constexpr const char *PRESS = "Press", *CLICK = "Click", *DOUBLECLICK = "DoubleClick",
                              *DRAGSTART = "DragStart", *DRAG = "Drag", *SCROLL = "Scroll";
};
// Also serves as the param of a custom event: ToNumbered puts the whole event in there, and
// ToNamed knows it by its type.
struct ItemEvent {
  std::string name;
  std::any param;
};
ItemEvent ToNamed(int32_t eventType, const std::any& param);
// The other way round: what the newer lists know by a number, and the rest as an event of the row's own.
std::pair<int32_t, std::any> ToNumbered(ItemEvent event);

// Puts the older names over the newer row window. The private overrides at the end catch the
// window's calls and pass them to Refresh, OnUpdate and the Do... methods, which do nothing until
// a row overrides them. A click, for example, reaches OnItemClick and from there DoClick.
class BaseScriptItemRendererView : public ScriptView<HotFix_Project::BaseItemDataWindow> {
 public:
  using ScriptView::ScriptView;
  Engine::Object* viewObject() const { return go; }
  Engine::Vector3 center() { return ItemCenter(); }
  Engine::Vector2 size() { return ItemSize(); }
  void MarkSizeDirty() { ResetItemSize(); }
  // Raise("Click") tells number 2 with an empty param. Raise("Open", 5) tells the custom number,
  // with an ItemEvent of "Open" and 5 as its param, so listeners of the newer kind must look
  // inside it.
  void Raise(std::string name, std::any param = {}) {
    auto [eventType, told] = ToNumbered({std::move(name), std::move(param)});
    Tell(eventType, told);
  }

  virtual void Refresh() {}
  virtual void OnUpdate() {}
  // Null unless a row names an object; the same goes for the two below.
  virtual Engine::Object* ItemTweenTr() { return nullptr; }  // what moves when the list is animated
  virtual Engine::Object* ItemTweenFromTr() { return nullptr; }
  virtual Engine::Object* ItemTweenToTr() { return nullptr; }

 protected:
  virtual void DoPress(bool) {}
  virtual void DoDrag(Engine::Vector2) {}
  virtual void DoScroll(float) {}
  virtual void DoClick() {}

 private:
  // These stay private so that the older names are the ones to override and call.
  void ItemRefresh() override { Refresh(); }
  void ItemUpdate() override { OnUpdate(); }
  void OnItemPress(bool pressed) override { DoPress(pressed); }
  void OnItemDrag(Engine::Vector2 delta) override { DoDrag(delta); }
  void OnItemScroll(float delta) override { DoScroll(delta); }
  void OnItemClick() override { DoClick(); }
};

// What a row may let a template of its own do. Whoever shows several kinds of things in one list brings them.
class IItemRendererTemplate {
 public:
  virtual ~IItemRendererTemplate() = default;
  virtual int32_t Type() const = 0;
  virtual Engine::Object* sceneObject() const = 0;
  // Takes a plain pointer to the row.
  virtual void SetContainer(BaseScriptItemRendererView* renderer) = 0;
  virtual void Render(const Datum& data) = 0;
  virtual void Update() = 0;
  virtual void Dispose() = 0;
  virtual void Hide() = 0;
};
class IReusableItemRendererTemplate : public IItemRendererTemplate {
 public:
  virtual float GetSize() const = 0;
};
class ISelectableItemRendererTemplate : public IItemRendererTemplate {
 public:
  virtual bool selected() const = 0;
  virtual void SetSelected(bool selected) = 0;
};

// For rows that are made around their object.
template <class Row>
class ScriptViewItemRendererFactory : public HotFix_Project::ItemDataFactory<BaseScriptItemRendererView> {
 public:
  // The row gets a copy of its own, so the template stays as it is, and the copy is switched on
  // whatever state the template was in. Row needs a constructor that takes the object.
  HotFix_Project::ItemDataPtr CreateItem(Engine::Object* itemTemplate) override {
    if (!itemTemplate) throw std::invalid_argument("A row needs a template");
    Engine::Object& copy = Engine::Object::Clone(*itemTemplate);
    copy.SetActive(true);
    auto row = std::make_shared<Row>(&copy);
    row->InitShow(&copy);  // as the row's own class does it, which its making can't call yet
    return row;
  }
};

// A sprite, by its name; without one the row hides.
struct IconItemParts {
  Engine::Ref<Engine::SpriteWidget> icon;
};
class IconItemRenderer : public ScriptViewOf<IconItemParts, BaseScriptItemRendererView> {
 public:
  // Throws std::invalid_argument for data that is neither empty nor a text. Empty data and an
  // empty name both hide the row.
  void SetData(const Datum& data) override;
  void Refresh() override;
};

// A line of a list of properties: a PropertyData.
struct PropertyItemParts {
  Engine::Ref<Engine::Label> name, value;
};
class PropertyItemRenderer : public ScriptViewOf<PropertyItemParts, BaseScriptItemRendererView> {
 public:
  void SetData(const Datum& data) override;
  void Refresh() override;
};

// What all of them share.
template <class List>
class OlderList : public List {
 public:
  // The base's own values under older names, so either name can be compared with an index from the
  // list.
  static constexpr int32_t NONE_INDEX_COMMIT = List::NONE_COMMIT_ITEM,
                           NONE_INDEX_SELECT = List::NONE_SELECT_ITEM;
  // A reference to the base's member, like the events below that are bound with =: a listener
  // added under one name is heard under the other. Such references keep pointing at the list they
  // were made in, so a list mustn't be copied.
  std::shared_ptr<IItemRendererFactory>& itemFactory = this->ItemFactory;
  // An event of its own rather than a reference, because its listeners take a text where the
  // base's take a number. The constructor feeds it.
  Engine::Event<IItemRenderer&, const std::string&, const std::any&> onItemEvent;
  Engine::Event<int32_t, const Datum&, int32_t, const Datum&>& onSelectItemChanged =
      this->OnItemSelectChangeAction;
  Engine::Event<>& onValidateDataComplete = this->OnValidateDataDoneAction;
  Engine::Event<bool>& onScrollViewPress = this->OnScrollViewPressAction;
  Engine::Event<Engine::Vector2>& onScrollViewDrag = this->OnScrollViewDragAction;

  // Listens to the base's numbered event and passes it on by name. ToNamed also unpacks a row's
  // own events, so a listener gets "Open" and its param instead of a packed ItemEvent. With nobody
  // listening, the translation is skipped.
  OlderList() {
    this->OnItemEventAction.Add([this](IItemRenderer& row, int32_t eventType, const std::any& param) {
      if (onItemEvent.Empty()) return;
      ItemEvent event = ToNamed(eventType, param);
      onItemEvent(row, event.name, event.param);
    });
  }
  // The flag goes along with the proposal; SetSelectedIndex in BaseListComponent offers no such
  // choice.
  void SelectIndex(int32_t index, bool dispatchChangeEvent) {
    this->ProposeSelection(index, dispatchChangeEvent);
  }
  Datum selectedData() { return this->SelectedDatum(); }
  const ItemDataList& data() const { return this->DataList(); }
  int32_t FindDataIndex(const Datum& data) const { return this->GetDataIndex(data); }
  // For events raised from outside a row. They are turned into the numbered form first, as Raise
  // does, so the base handles both alike.
  void OnItemEventRaised(IItemRenderer& render, std::string eventName, std::any param) {
    auto [eventType, told] = ToNumbered({std::move(eventName), std::move(param)});
    this->OnItemEvent(render, eventType, told);
  }
};

// Adds the older names for focus, selection and rows. A list of this kind gets its layout by
// overriding Reposition and GetItemRendererSizeAt.
class BaseListComponent : public OlderList<HotFix_Project::UIBaseListComponent> {
 public:
  Engine::Event<int32_t, const Datum&>& onFocusedItemChanged = OnFocusItemChangeAction;
  Engine::Event<int32_t, const Datum&>& onItemFocused = OnItemFocusAction;

  int32_t SelectedIndex() const { return selectedIndex; }
  void SetSelectedIndex(int32_t index) { SetSelectIndex(index); }
  int32_t focusedIndex() const { return FocusIndex(); }
  Engine::Vector3 CalcFocusedCenter() const { return CalcFocusCenter(); }
  int32_t rendererCount() const { return ItemCount(); }
  const auto& renderers() const { return ItemList(); }
  IItemRenderer* GetItemRendererAt(int32_t index) const { return GetItemData(index); }
  IItemRenderer* GetItemRendererBySceneObject(const Engine::Object* object) const;
  using UIBaseListComponent::Refresh;
  // All rows, when it has none of its own.
  void Refresh(const Datum& data) {
    // An empty datum is passed over. Any other is turned into its index, and the base's Refresh
    // goes on from that.
    if (data) Refresh(GetDataIndex(data));
  }
  void Describe(Engine::Fields& fields) override;

  // How the rows are placed, and how large one is.
  virtual void Reposition(bool) {}
  // Without an override a row counts as having no size, and Reposition moves nothing.
  virtual Engine::Vector2 GetItemRendererSizeAt(int32_t) { return {}; }

 private:
  // The base asks for places and sizes under the newer names; these two hand the questions to the
  // older virtuals.
  void ResetItemPos(bool asyncMode) override { Reposition(asyncMode); }
  Engine::Vector2 GetItemDataSize(int32_t index) override { return GetItemRendererSizeAt(index); }
};

// With the rows in a layout on the container.
template <class Layout>
class LayoutListComponent : public BaseListComponent {
 public:
  // Layout chooses the kind of component to work with on the container: a GridListComponent lays
  // out with Engine::Grid, a TableListComponent with Engine::Table.
  void Reposition(bool asyncMode) override { HotFix_Project::LayOut<Layout>(container, asyncMode); }
  // The size is worked out from the row that GetItemData gives for the index, together with the
  // container's layout.
  Engine::Vector2 GetItemRendererSizeAt(int32_t index) override {
    return HotFix_Project::RowSize<Layout>(container, GetItemData(index));
  }
};
using GridListComponent = LayoutListComponent<Engine::Grid>;
using TableListComponent = LayoutListComponent<Engine::Table>;
using PercentGridListComponent = LayoutListComponent<HotFix_Project::UIPercentGrid>;

class CircleListComponent : public LayoutListComponent<HotFix_Project::UICircle> {
 public:
  void ReRotation() {  // stands the rows upright again
    // The container is held as a more general type, hence the cast. If it is empty or another kind
    // of layout, nothing happens.
    if (auto* circle = dynamic_cast<HotFix_Project::UICircle*>(container.Get())) circle->ReSetRotation();
  }
};

// Its rows' parent has the layout, which is no container.
class WrapContentListComponent : public BaseListComponent {
 public:
  void Reposition(bool) override;
  void WrapContent() {
    if (auto* wrap = Wrap()) wrap->WrapContent();
  }

 private:
  // Looked up anew at each call. Null when there is no parent yet or it has no such component,
  // which callers have to check.
  Engine::UIWrapContent* Wrap() const {
    return rowParent ? rowParent->Get<Engine::UIWrapContent>() : nullptr;
  }
};

using GridLayoutContent = HotFix_Project::UIGridLayoutContentComponent;
class TableLayoutContent : public HotFix_Project::UITableLayoutContentComponent {
 public:
  // Only raises the table's flag and places nothing itself. The table must be set by then.
  void ForceLayout() { table->repositionNow = true; }
};

// The older names for lists that use their rows again for other data. Most lookups here therefore
// go by the rows that are showing.
template <class List>
class OlderReuseList : public OlderList<List> {
 public:
  Engine::Event<>& onViewContentChanged = this->OnViewContentChanged;
  // Asks for a showing row, whereas the method of this name in BaseListComponent asks GetItemData.
  // GetItemRendererAtEx is the one that matches it.
  IItemRenderer* GetItemRendererAt(int32_t index) const { return this->GetShowItemData(index); }
  IItemRenderer* GetItemRendererAtEx(int32_t index) const { return this->GetItemData(index); }
  IItemRenderer* GetRendererByData(const Datum& data) const { return this->GetShowItemDataByData(data); }
  IItemRenderer* GetItemRendererBySceneObject(const Engine::Object* object) const {
    return this->GetShowItemDataBySceneObject(object);
  }
  const auto& ActivedRendersList() const { return this->ShowItemList(); }
  bool IsInView(const Datum& data) const { return this->IsInShowRect(data); }
  // Both forms reach only showing rows; the second narrows it to the row of one datum.
  void Refresh() { this->RefreshShowItem(); }
  void Refresh(const Datum& data) { this->RefreshShowItem(data); }
};
using ReuseAbtractListComponent = OlderReuseList<HotFix_Project::UIBaseReuseListComponent>;

class ReuseGridListComponent : public OlderReuseList<HotFix_Project::UIReuseGridListComponent> {
 public:
  IItemRenderer* ForceGetIItemRendererAt(int32_t index) { return ForceGetItemData(index); }
};

class TalkReuseTableListComponent : public OlderReuseList<HotFix_Project::UIChatReuseTableListComponent> {
 public:
  // Not the same as onValidateDataComplete, which is inherited from OlderList and bound to another
  // event of the base. A screen that needs both must listen to both.
  Engine::Event<>& onOverrideDataValidateComplete = OnOverrideDataValidateComplete;
  void RenderPrevItem() { ShowPrevItem(); }
  void RenderNextItem() { ShowNextItem(); }
  void RenderItemsToDataTail() { ShowItemsToDataTail(); }
  void RenderItemsFromDataFront() { ShowItemsFromDataFront(); }
};

}  // namespace Legacy
