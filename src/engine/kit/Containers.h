// Lay out the objects below them: in a grid of equal cells, or in a table whose cells fit their content.
#pragma once

#include "engine/base/Event.h"
#include "engine/kit/Widget.h"

namespace Engine {

class WidgetContainer : public Component {
 public:
  // Asks for one layout at the next update.
  bool repositionNow = false;
  Event<> onReposition;

  virtual void Reposition() = 0;  // now

  void OnStart() override { Reposition(); }
  void Update() override;
};

class Grid : public WidgetContainer {
 public:
  enum class Arrangement : int32_t { Horizontal, Vertical, CellSnap };
  enum class Sorting : int32_t { None, Alphabetic, Horizontal, Vertical, Custom };

  Arrangement arrangement = Arrangement::Horizontal;  // fills rows first, or columns
  Sorting sorting = Sorting::None;
  Pivot pivot = Pivot::TopLeft;  // which part of the whole stands at the grid's own place
  int32_t maxPerLine = 0;        // in a row, or in a column; 0: no limit
  float cellWidth = 200, cellHeight = 200;
  bool animateSmoothly = false;
  bool hideInactive = true;  // inactive children take no place
  bool keepWithinPanel = false;
  std::function<bool(Object*, Object*)> onCustomSort;

  std::vector<Object*> GetChildList() const;
  void Reposition() override;
  void Describe(Fields& fields) override;
};

class Table : public WidgetContainer {
 public:
  enum class Direction : int32_t { Down, Up };

  int32_t columns = 0;  // 0: all in one row
  Direction direction = Direction::Down;
  Grid::Sorting sorting = Grid::Sorting::None;
  Pivot pivot = Pivot::TopLeft;          // which part of the whole stands at the table's own place
  Pivot cellAlignment = Pivot::TopLeft;  // of what is smaller than its cell
  bool hideInactive = true;
  bool keepWithinPanel = false;
  Vector2 padding{0};
  std::function<bool(Object*, Object*)> onCustomSort;

  std::vector<Object*> GetChildList() const;
  void Reposition() override;
  void Describe(Fields& fields) override;
};

// Brings the child nearest to the middle of a scroll view exactly there, when a drag ends and when asked.
class CenterOnChild : public Component {
 public:
  float springStrength = 8;
  float nextPageThreshold = 0;  // a drag this long turns to the next child; 0 for none
  Event<> onFinished;
  Event<Object*> onCenter;

  Object* CenteredObject() const { return centered; }
  void Recenter();
  void CenterOn(Object* child, bool notify = true);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnEnable() override;
  void OnDestroy() override;

 private:
  void OnDragFinished();
  Ref<Object> centered;
};

// Keeps a widget's size around what it stands behind.
class Envelope : public Component {
 public:
  Ref<Object> targetRoot;
  int32_t padLeft = 0, padRight = 0, padBottom = 0, padTop = 0;

  void Execute();
  void Describe(Fields& fields) override;
  void OnStart() override { Execute(); }
};

}  // namespace Engine
