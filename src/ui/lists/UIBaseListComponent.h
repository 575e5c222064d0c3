// The list with a row for every datum, for short data: rows keep their places and may differ in size. Many
// new rows are made over several frames, so that none takes long.
//
// It may keep one row in focus, the one at a point of the scroll view, and glide there after a drag.
#pragma once

#include "ui/lists/UIAbtractListComponent.h"

namespace Engine {
class CenterOnChild;
class DrawPanel;
class Grid;
class Table;
class UIRect;
class WidgetContainer;
}  // namespace Engine

namespace HotFix_Project {

class UIBaseListComponent : public UIAbtractListComponent {
 public:
  Engine::Ref<Engine::WidgetContainer> container;  // the rows' parent; none: the one on this object
  Engine::Ref<Engine::Object> dragArea;            // a background whose touches move the scroll view
  bool focusWhenDragDone = false;                  // glides to the focused row and selects it
  Engine::Ref<Engine::CenterOnChild> center;       // clicks centre a row, and what it centres is selected
  Engine::Ref<Engine::Object> customCenter;        // the point of focus; none: the middle of the view

  Engine::Event<int32_t, const Datum&> OnFocusItemChangeAction;  // while the view moves
  Engine::Event<int32_t, const Datum&> OnItemFocusAction;        // when it comes to rest

  // None frees the rows at once; anything else waits for the next update, or for ValidateData.
  void SetDataList(ItemDataList data) override;
  void InvalidateData() override;
  void ValidateData();

  const std::vector<ItemDataPtr>& ItemList() const { return itemList; }  // may have free rows at its end
  int32_t ItemCount() const { return static_cast<int32_t>(itemList.size()); }
  IItemData* GetItemData(int32_t index) const;
  virtual Engine::Vector2 GetItemDataSize(int32_t) { return {}; }
  void Refresh(int32_t index);  // -1: all
  void Refresh(const Datum& data);

  int32_t SelectIndex() const { return selectedIndex; }
  void SetSelectIndex(int32_t index);  // isn't told
  Datum SelectData() { return SelectedDatum(); }
  bool CanChangeSelect() const { return !preventSelectionChange; }
  void SetCanChangeSelect(bool can) { preventSelectionChange = !can; }

  int32_t FocusIndex() const { return focusIndex; }
  Engine::Vector3 CalcFocusCenter() const;
  // Brings a row to the point of focus.
  void MoveToIndex(int32_t index, bool selected, bool instant, bool triggerFocus);
  void ResetScroll();

  void ResetItemPos(bool) override {}
  void Dispose() override;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  virtual void Init();
  void SelectRow(int32_t index, bool selected) override;
  void BeforeSelectionIsTold(int32_t index) override;
  void OnRowClick(IItemData& item) override;
  bool TouchAreaIsOn() const override;

 private:
  bool CreateItemData();  // whether rows are still missing
  void KeepInView();
  int32_t CalcFocusedIndex(float factor);
  void TriggerFocusEvent();
  void OnClipMove(Engine::DrawPanel&);
  void OnMomentumMove();
  void OnCenterChild(Engine::Object* object);

  std::vector<ItemDataPtr> itemList;  // row i shows datum i
  int32_t nextItemIndex = 0;          // the first that has not got its datum yet
  int32_t lastActiveItemNum = 0;      // as last laid out
  int32_t createItemNumFrame = -1;    // new rows in one frame; -1: not measured
  int32_t focusIndex = NONE_SELECT_ITEM;
  bool forceFocus = false;  // the next focus is told even if it is the same row
  // Of what the view scrolls through; below 0 before the first data.
  Engine::Vector2 contentExtents{-1};
};

// With the rows in the cells of a grid.
class UIGridListComponent : public UIBaseListComponent {
 public:
  Engine::Vector2 GetItemDataSize(int32_t index) override;
  void ResetItemPos(bool asyncMode) override;
};

// With rows of different sizes, in a table.
class UITableListComponent : public UIBaseListComponent {
 public:
  Engine::Vector2 GetItemDataSize(int32_t index) override;
  void ResetItemPos(bool asyncMode) override;
};

// Lay a grid or a table out again when their object is shown or hidden.
class UIGridLayoutContentComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Grid> grid;
  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
};
class UITableLayoutContentComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::Table> table;
  void Describe(Engine::Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
};

// Lets code find a rect, and whatever belongs to it, by the object that carries this.
class UIBaseComponent : public Engine::Component {
 public:
  Engine::Ref<Engine::UIRect> rect;
  std::any obj;
  void Describe(Engine::Fields& fields) override;
};

}  // namespace HotFix_Project
