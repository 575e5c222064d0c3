// A wrap content whose items may differ in size: each index takes the common size and what is added for it.
// The items in use stand one after another; while the view moves, the one at the far end comes round. Where the view is
// higher than all of them, copies of the last one fill it.
#pragma once

#include <map>

#include "engine/kit/UIWrapContent.h"

namespace HotFix_Project {

class UIFlexibleWrapContent : public Engine::UIWrapContent {
 public:
  std::vector<int32_t> delta;  // added sizes to begin with, from index 0 on
  std::vector<Node> current;   // the items from the left, or the top

  // Counts from 0 in both directions; 0 forgets it.
  void UpdateDeltaSize(int32_t index, int32_t added);
  void ForgetDeltaSizes();
  int32_t RealItemSize(int32_t realIndex) const;

  // Begin anew at the end of the content.
  void ReloadAndScrollEnd(bool calculateBounds);
  void ReloadDataAndScrollEnd() { ReloadAndScrollEnd(true); }
  void ReloadAndScrollPos(int32_t realIdx);
  void ScrollEnd();

  void ResetChildPositions() override;
  void RefreshCurrentItem(bool calBounds) override;
  void Scroll(float percentage) override;
  void WrapContent() override;
  Engine::Bounds ContentBounds(const Engine::Object& relative) override;

  void Describe(Engine::Fields& fields) override;
  void OnCreate() override;
  void OnMove(Engine::DrawPanel& panel) override;

 private:
  void Prepare();
  void FillView();
  void UpdateFlexibleItem(Engine::Object& item, int32_t realIndex, bool updateSample);
  void UpdateNodes(Engine::Object& item, int32_t realIndex, bool addToTail, bool remove);
  void LayOutAtEnd();
  void Place(Engine::Object& item, float position);
  // Brings the item at one end round to the other; false when that isn't due.
  bool WrapOne(bool toTail);
  int Axis() const { return mHorizontal ? 0 : 1; }
  int32_t Step() const { return mHorizontal ? 1 : -1; }  // from an item's index to that of the next
  int32_t FirstIndex() const { return mHorizontal ? minIndex : maxIndex; }
  int32_t LastIndex() const { return mHorizontal ? maxIndex : minIndex; }

  // What the indexes above this one are larger, all in all.
  float AddedAbove(int32_t realIndex);

  std::map<int32_t, int32_t> deltaSize;  // by real index: 0, 1, 2 to the right, 0, -1, -2 down
  int64_t addedInAll = 0;
  int64_t addedAbove = 0;  // above the index that was asked for last
  int32_t askedIndex = 0;
  float prevMovePos = 0;
  float size = 0;  // of all current items
  bool isInited = false;
};

}  // namespace HotFix_Project
