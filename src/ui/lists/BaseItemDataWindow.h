// What rows of lists have in common: a datum, its index, whether it is selected, and touches that the list
// hears of. Row classes derive from RowOf (RowOf.h).
#pragma once

#include "ui/lists/ItemData.h"
#include "ui/panel/BasePanelWindow.h"

namespace Engine {
class Widget;
}

namespace HotFix_Project {

class BaseItemDataWindow : public BasePanelWindow,
                           public IItemData,
                           public std::enable_shared_from_this<BaseItemDataWindow> {
 public:
  // Begins to hear what a person does with the row. The list hears of it first, as long as the row is to be
  // seen, then the row's own hooks below.
  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  Engine::Object* Obj() const override { return go; }
  const Datum& Data() const override { return data; }
  void SetData(const Datum& newData) override { data = newData; }
  int32_t Index() const override { return index; }
  void SetIndex(int32_t newIndex) override { index = newIndex; }
  bool Selected() const override { return selected; }
  void SetSelected(bool isSelected) override { selected = isSelected; }
  Engine::Vector3 ItemCenter() override;
  Engine::Vector2 ItemSize() override;
  void ResetItemSize() override { sizeKnown = false; }
  IItemDataListInterface* ItemHost() const override { return host; }
  void SetItemHost(IItemDataListInterface* newHost) override { host = newHost; }
  void ItemRefresh() override {}
  void ItemUpdate() override {}

 protected:
  virtual void OnItemClick() {}
  virtual void OnItemPress(bool) {}
  virtual void OnItemScroll(float) {}
  virtual void OnItemDrag(Engine::Vector2) {}
  void ShowFrameSelected(bool selected);
  // For a button of the row, say.
  void Tell(int32_t eventType, const std::any& param = {});

 private:
  void HearClick(Engine::Object&);
  void HearPress(Engine::Object&, bool pressed);
  void HearScroll(Engine::Object&, float delta);
  void HearDrag(Engine::Object&, Engine::Vector2 delta);

  Datum data;
  int32_t index = 0;
  bool selected = false;
  IItemDataListInterface* host = nullptr;
  Engine::Ref<Engine::Widget> widget;
  bool widgetKnown = false, sizeKnown = false;
  Engine::Vector2 size{0};
};

// Makes rows of one class. One factory may serve any number of lists.
class RowFactory : public IItemDataFactory {
 public:
  ItemDataPtr CreateItem(Engine::Object* itemTemplate) override;
  void DestroyItem(const ItemDataPtr& item) override;

 protected:
  virtual std::shared_ptr<BaseItemDataWindow> MakeRow() const = 0;
};

template <class Row>
class ItemDataFactory : public RowFactory {
 protected:
  std::shared_ptr<BaseItemDataWindow> MakeRow() const override { return std::make_shared<Row>(); }
};

}  // namespace HotFix_Project
