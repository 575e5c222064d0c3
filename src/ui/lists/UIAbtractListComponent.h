// What all lists have in common: data, a selection, and rows whose touches move the scroll view. A screen
// names its list with the class of its rows (RowsOf.h), listens, and gives it data, which the next update
// takes in:
//
//   OnEvent(window->mails, &UIGridListComponent::OnItemSelectChangeAction, &MailPanel::OnSelect);
//   window->mails.Show(mails);          from the first one on; SetDataList when a person may go on reading
//
// A selection is proposed first and counts from the next update on. It survives new data by its index, as
// long as there is a datum for it, and is then told again.
#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Object.h"
#include "ui/lists/ItemData.h"

namespace Engine {
class Label;
class ScrollView;
}  // namespace Engine

namespace HotFix_Project {

class UIAbtractListComponent : public Engine::Component, public IItemDataListInterface {
 public:
  static constexpr int32_t NONE_COMMIT_ITEM = -2;  // no selection is proposed
  static constexpr int32_t NONE_SELECT_ITEM = -1;  // no row is selected

  Engine::Ref<Engine::ScrollView> scrollView;
  Engine::Ref<Engine::Object> itemTemplate;
  Engine::Ref<Engine::Label> title;      // for the list's owner
  Engine::Ref<Engine::Label> emptyHint;  // shows while there is no data
  std::string emptyText;                 // what it says: a key of the texts; empty: what it says already
  bool requireSelection = false;         // one row is always selected
  bool preventSelectionChange = false;   // for as long as it is set
  bool raiseEventToParentCpt = true;     // a list around this one hears of its rows too
  bool keepsPlace = false;  // a person reads on: what is shown from its start doesn't move the view

  std::shared_ptr<IItemDataFactory> ItemFactory;  // to be set before the first data
  // The row, a code of ItemDataConst, and what belongs to it.
  Engine::Event<IItemData&, int32_t, const std::any&> OnItemEventAction;
  // The index and the datum before, those now. -1 and none stand for no row.
  Engine::Event<int32_t, const Datum&, int32_t, const Datum&> OnItemSelectChangeAction;
  Engine::Event<> OnValidateDataDoneAction;  // new data is shown
  Engine::Event<bool> OnScrollViewPressAction;
  Engine::Event<Engine::Vector2> OnScrollViewDragAction;

  const ItemDataList& DataList() const { return dataList; }
  virtual void SetDataList(ItemDataList data) = 0;
  // Other data than before: the view begins at its first row, and what was selected no longer counts.
  void ShowFromStart(ItemDataList data);
  virtual void InvalidateData() { dataInvalid = true; }  // what the data list holds has changed
  bool DataInvalid() const { return dataInvalid; }

  const std::any& ItemContext() const override { return itemContext; }
  void SetItemContext(std::any context) { itemContext = std::move(context); }
  void OnItemEvent(IItemData& item, int32_t eventType, const std::any& param) override;

  // Destroys the rows. A screen that closes for good calls it.
  virtual void Dispose() = 0;

  void Describe(Engine::Fields& fields) override;
  void OnDestroy() override { StopListening(); }

 protected:
  int32_t Count() const { return dataList ? static_cast<int32_t>(dataList->size()) : 0; }
  Datum GetData(int32_t index) const;             // none outside the data
  int32_t GetDataIndex(const Datum& data) const;  // -1: it is not there

  // The selection

  Datum SelectedDatum();
  // Nothing when it is selected already, or when the selection may not change.
  void ProposeSelection(int32_t index, bool report);
  // What was selected is to be selected again, as far as the new data has it.
  void ProposeForNewData();
  void CommitSelection();
  virtual void SelectRow(int32_t index, bool selected) = 0;  // whichever row shows that datum
  virtual void BeforeSelectionIsTold(int32_t) {}

  // The rows

  // Begins with an empty parent of rows. Touches on the area move the scroll view, like those on rows.
  void Begin(Engine::Object& rowParent, Engine::Object* touchArea);
  virtual bool TouchAreaIsOn() const = 0;
  void StopListening();
  ItemDataPtr CreateRow();
  void BindRow(IItemData& item, int32_t index);  // to a datum, unselected
  void HideRow(IItemData& item);
  void DestroyRow(const ItemDataPtr& item);
  virtual void OnRowClick(IItemData& item) { ProposeSelection(item.Index(), true); }
  // New data is there, and its rows stand in their places.
  void TellNewData();
  // A finger may be on a row that has gone: the scroll view goes on with its touch. Each update ends so.
  void KeepTouch();

  Engine::Ref<Engine::Object> rowParent;
  Engine::Ref<UIAbtractListComponent> parentComponent;
  bool initDone = false;
  bool dataInvalid = false;
  ItemDataList dataList;
  int32_t selectedIndex = NONE_SELECT_ITEM;
  int32_t proposedIndex = NONE_COMMIT_ITEM;
  bool reportProposed = false;

 private:
  void OnAreaPress(Engine::Object&, bool pressed);
  void OnAreaDrag(Engine::Object&, Engine::Vector2 way);
  void TurnWheel(float way);
  // What a touch on the rows moves: the list's own view, else the page that it stands on.
  Engine::ScrollView* MovedView() const;
  // The one that hears of this list's rows too, if any.
  UIAbtractListComponent* ListAround() const {
    return raiseEventToParentCpt ? parentComponent.Get() : nullptr;
  }

  std::any itemContext;
  Engine::Ref<Engine::Object> touchArea;
  Engine::Ref<Engine::Object> heldRow;  // where a finger came down
  bool heldRowIsGone = false;
  bool beginsAnew = false;
};

}  // namespace HotFix_Project
