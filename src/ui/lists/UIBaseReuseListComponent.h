// The list for long data: it has rows for what is in view only, and uses those that leave at one end for what
// comes in at the other. What is in view and where a row stands is up to the classes below it.
//
// The rows are children of its own object, inside a clipping panel, which is mostly that of a scroll view.
// Scrolling and new data ask for the view to be filled; the next update, or late update, does it.
#pragma once

#include <deque>

#include "ui/lists/UIAbtractListComponent.h"

namespace Engine {
class DrawPanel;
class Widget;
}  // namespace Engine

namespace HotFix_Project {

class UIBaseReuseListComponent : public UIAbtractListComponent {
 public:
  Engine::Ref<Engine::Widget> draggableArea;  // a background whose touches move the scroll view
  Engine::Event<> OnViewContentChanged;       // other rows are in view now

  void SetDataList(ItemDataList data) override;

  int32_t SelectedIndex() const { return selectedIndex; }
  void SetSelectedIndex(int32_t index) { ProposeSelection(index, false); }
  Datum SelectedData() { return SelectedDatum(); }

  // The rows that show something. Those that stand in a line come in its order.
  const std::deque<ItemDataPtr>& ShowItemList() const { return shown; }
  IItemData* GetShowItemData(int32_t index) const;
  IItemData* GetShowItemDataByData(const Datum& data) const;
  IItemData* GetShowItemDataBySceneObject(const Engine::Object* object) const;
  IItemData* GetItemData(int32_t index) const;  // of all rows ever made, in that order
  bool IsInShowRect(const Datum& data) const;   // a part of its row is in view
  bool IsTotallyInView(const Datum& data) const;

  void RefreshShowItem();
  void RefreshShowItem(const Datum& data);
  void ForceFillOnce();

  void ResetItemPos(bool) override {}
  void Dispose() override;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  virtual void Init();
  // Prepares for new data, which counts as invalid until this returns; the view is filled afterwards.
  virtual void ValidateData() {}
  // Brings the rows in line with the view, when that is asked for.
  virtual void FillViewContent() {}
  // Brings the scroll view to where the list begins, when it shows its first data.
  virtual void BeginView() {}
  bool ShouldFill() const { return shouldFillContent && IsLive(); }

  // Takes a spare row, or makes one, and puts it behind the others.
  IItemData& AddShowItemData();
  // The same for rows that stand in a line: when the two at the other end are out of view, the last one of
  // them is taken, with what it still shows.
  IItemData& AddShowItemDataAfterTail();
  IItemData& AddShowItemDataBeforeHead();
  IItemData* GetHeadShowItemData() const { return shown.empty() ? nullptr : shown.front().get(); }
  IItemData* GetTailShowItemData() const { return shown.empty() ? nullptr : shown.back().get(); }
  void RecyleShowItemData(IItemData& item);
  void RecyleAllShowItemData();
  // Gives the shown rows new indices, up from the head or down from the tail.
  void ReSetItemIndex(int32_t newIndex, int32_t dir);

  bool IsItemDataInView(const IItemData* item) const;
  void SelectRow(int32_t index, bool selected) override;
  bool TouchAreaIsOn() const override;

  Engine::Ref<Engine::DrawPanel> panel;  // what it clips is out of view
  bool shouldFillContent = false;
  bool noShowItemDataInView = true;

 private:
  ItemDataPtr TakeSpare();
  void StopFilling();
  void FitView(bool isFirst);
  // Far from the view's start, content would be drawn on a coarse raster: both are moved back to it.
  void StayNearOrigin();
  template <class Call>
  void ForShownRows(Call call);
  void OnClipMove(Engine::DrawPanel&) { shouldFillContent = true; }
  void BeforeRestrict() { FillViewContent(); }

  Engine::Matrix placeOnPanel{0};
  std::deque<ItemDataPtr> shown;
  std::vector<ItemDataPtr> spare;  // hidden, without a datum, at index -1
  std::vector<ItemDataPtr> created;
};

}  // namespace HotFix_Project
