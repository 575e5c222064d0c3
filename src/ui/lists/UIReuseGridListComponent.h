// A long list as a grid of equal cells: of 100,000 data, only the cells in view have rows. The widget on its
// object is as large as the whole grid, so that the scroll view knows how far it goes.
#pragma once

#include "engine/kit/Widget.h"
#include "ui/lists/GridCells.h"
#include "ui/lists/UIBaseReuseListComponent.h"

namespace HotFix_Project {

class UIReuseGridListComponent : public UIBaseReuseListComponent {
 public:
  using Arrangement = GridCells::Arrangement;

  Arrangement arrangement = Arrangement::Horizontal;
  Engine::Pivot pivot = Engine::Pivot::TopLeft;  // of the whole grid
  int32_t columnLimit = 0;                       // cells in a line; 0: no limit
  float cellWidth = 200, cellHeight = 200;

  // The row of a datum, which need not be in view; none outside the data.
  IItemData* ForceGetItemData(int32_t index);
  // Glide there; without a pivot just as far as needed.
  void MoveToIndex(int32_t index, Engine::Pivot pivot);
  void MoveToIndex(int32_t index);
  void ResetScrollView();

  // In the space of this object.
  Engine::Vector3 CalculatePosition(int32_t index);
  std::vector<Engine::Object*> GetChildList() const;
  // After a change of the cells' size.
  void ResetItemPos(bool asyncMode) override;
  virtual void ResetItemPos(const std::vector<Engine::Object*>& list);

  void Describe(Engine::Fields& fields) override;

 protected:
  void Init() override;
  void ValidateData() override;
  void FillViewContent() override;
  void BeginView() override;
  virtual void SetShowItemInfo(IItemData& item, int32_t dataIndex);

 private:
  GridCells Cells() const;
  void SizeWidget();
  void ShowItemDataInOverlapRect();

  Engine::Ref<Engine::Widget> widget;
  GridCells::Range lastRange;
};

}  // namespace HotFix_Project
