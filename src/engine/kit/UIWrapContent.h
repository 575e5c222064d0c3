// A few items of one size that stand in for a long list: while a scroll view moves, those that leave it at
// one end come back at the other, and a handler fills them for the index that they show now.
#pragma once

#include "engine/kit/ScrollView.h"

namespace Engine {

class UIWrapContent : public Component {
 public:
  int32_t itemSize = 100;  // from one item to the next
  // Horizontal lists run to the right: 0, 1, 2; vertical ones down: 0, -1, -2. Equal: without end.
  int32_t minIndex = 0, maxIndex = 0;
  bool hideInactive = false;   // inactive children are left alone
  Ref<Widget> dragBackground;  // kept behind all of the content, so that it can be dragged by its gaps
  // An item, its place among the children, and the index to show.
  std::function<void(Object& item, int32_t wrapIndex, int32_t realIndex)> onInitializeItem;

  struct Node {
    int32_t realIndex = 0;
    Ref<Object> trans;
  };

  void OnCreate() override;
  virtual void OnMove(DrawPanel& panel);
  // Of the whole range, in another object's space.
  virtual Bounds ContentBounds(const Object& relative);
  virtual void SortBasedOnScrollMovement();
  virtual void SortAlphabetically();
  virtual void ResetChildPositions();
  virtual void RefreshCurrentItem(bool calBounds);
  virtual void Scroll(float percentage);
  virtual void WrapContent();
  virtual void UpdateItem(Object& item, int32_t index);

  void ReloadData();
  void ResizeDragBackground();
  Vector3 PanelCenter() const;  // in its own space

  void Describe(Fields& fields) override;
  void OnDestroy() override;

 protected:
  bool CacheScrollView();
  void Collect(bool byName);
  void DragTo(float percentage);  // of the whole range
  int32_t IndexAt(Vector3 position) const;

  Ref<DrawPanel> mPanel;
  Ref<ScrollView> mScroll;
  bool mHorizontal = false;
  std::vector<Ref<Object>> mChildren;
  int32_t resetSample = 1;  // 1: the next bounds start from the first child, -1: from the last
  bool notWrapFlag = false;
  Node sample;
  bool isInit = false;
};

// Springs short content back to one place after each drag.
class SpringScrollViewToTop : public Component {
 public:
  Vector3 targetPosition{0};
  float strength = 8;

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnDragFinish();
  Ref<ScrollView> _scrollView;
  Ref<DrawPanel> _panel;
};

}  // namespace Engine
