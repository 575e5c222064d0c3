// A long list of rows that differ in size, such as what was said in a chat. Each row stands against its
// neighbour, so only the rows between the first and the last one shown exist. It begins at its end, and goes
// on showing the same rows when data is added before or behind them.
#pragma once

#include "engine/kit/Containers.h"
#include "ui/lists/UIBaseReuseListComponent.h"

namespace HotFix_Project {

class UIChatReuseTableListComponent : public UIBaseReuseListComponent {
 public:
  using Direction = Engine::Table::Direction;

  Direction direction = Direction::Down;  // where later data stands; Down is to the right in a horizontal one
  bool TableHorizontal = false;
  Engine::Pivot pivot = Engine::Pivot::TopLeft;          // of RepositionVariableSize
  Engine::Pivot cellAlignment = Engine::Pivot::TopLeft;  // of narrow rows beside broad ones
  bool hideInactive = true;                              // what is switched off in a row takes no room
  Engine::Vector2 padding{0};                            // from row to row, and aside

  // The first row's datum is gone from the data, so the list has begun at its end again.
  Engine::Event<> OnOverrideDataValidateComplete;

  void ShowItemsToDataTail();
  void ShowItemsFromDataFront();
  void ShowPrevItem();
  void ShowNextItem();
  // Glide to the first or the last datum.
  void ScrollToFront();
  void ScrollToTail();
  void ResetItemPos(bool asyncMode) override;   // with the next fill, after a row has changed its size
  void ResetScrollView(Engine::Pivot end);      // at once, to an end of what is shown
  void AutoResetScrollView(Engine::Pivot end);  // the same, or to its start when all of it fits
  void SpringScrollView(Engine::Pivot end);
  bool CanContentFillView() const;

  Direction CalculateDirretction(int32_t dir) const;  // 1: towards the first datum
  // Where a row goes beside another one, or without one at the origin.
  virtual Engine::Vector3 CalculateNextPosition(const Engine::Object& row, const Engine::Object* base,
                                                Direction side) const;
  std::vector<Engine::Object*> GetChildList() const { return {}; }
  void RepositionVariableSize(const std::vector<Engine::Object*>& children);

  void Describe(Engine::Fields& fields) override;

 protected:
  void ValidateData() override;
  void FillViewContent() override;

 private:
  void SetItemDataInfo(IItemData& item, const IItemData* baseItem, int32_t dataIndex, int32_t dir);
  void FitToData();
  void StackAgain();
  Engine::Pivot EndOf(bool last) const;  // of the content: where the first or the last datum stands
  Engine::Pivot EndToShow(Engine::Pivot end) const;
  bool CanGrow(bool atTail) const;
  bool GrowsUpwards(Direction side) const;  // or to the right
  Engine::Vector2 ViewSize() const;         // in the world

  std::vector<const IItemData*> visible;  // as of the last fill
  bool shouldStack = false;
};

}  // namespace HotFix_Project
