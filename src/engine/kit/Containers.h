// Lay out the objects below them: in a grid of equal cells, in a table whose cells fit their content, or one
// after another like words.
#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "engine/kit/Layout.h"

namespace Engine {

class ScrollView;

class WidgetContainer : public Settling {
 public:
  enum class Sorting : int32_t { None, Alphabetic, Horizontal, Vertical, Custom };

  bool repositionNow = false;  // asks for one layout, before the next picture
  Sorting sorting = Sorting::None;
  std::function<bool(Object*, Object*)> onCustomSort;  // whether the first one comes first
  bool hideInactive = true;                            // inactive children take no place
  bool keepWithinPanel = false;                        // brings the scroll view's content back afterwards
  Event<> onReposition;

  void Reposition();  // now
  std::vector<Object*> GetChildList() const;

  void Describe(Fields& fields) override;
  void OnStart() override { Reposition(); }
  bool Settle() override;

 protected:
  virtual void LayOut(const std::vector<Object*>& children) = 0;
};

class Grid : public WidgetContainer {
 public:
  enum class Arrangement : int32_t { Horizontal, Vertical };

  Arrangement arrangement = Arrangement::Horizontal;  // fills rows first, or columns
  Pivot pivot = Pivot::TopLeft;                       // which of the children's places is the grid's own
  int32_t maxPerLine = 0;                             // in a row, or in a column; 0: no limit
  float cellWidth = 200, cellHeight = 200;

  void Describe(Fields& fields) override;

 protected:
  void LayOut(const std::vector<Object*>& children) override;
};

class Table : public WidgetContainer {
 public:
  enum class Direction : int32_t { Down, Up };

  int32_t columns = 0;  // 0: all in one row
  Direction direction = Direction::Down;
  Pivot pivot = Pivot::TopLeft;          // which part of the whole stands at the table's own place
  Pivot cellAlignment = Pivot::TopLeft;  // of what is smaller than its cell
  Vector2 padding{0};                    // on each side of every cell

  void Describe(Fields& fields) override;

 protected:
  void LayOut(const std::vector<Object*>& children) override;
};

// Lines of children within the widget on its own object, which becomes as high as they need. It follows by
// itself when they, or the widget's width, change. Those held at their right stand at the end of their line.
// A child counts with its widget, a grid or table with all that it holds.
class Flow : public WidgetContainer {
 public:
  Vector2 gap{16, 16};
  Vector2 padding{0};             // to the widget's sides
  Pivot alignment = Pivot::Left;  // of the lines, and within them
  bool alignsAsOne = false;       // only the widest line is aligned, and all others begin where that does
  // The widget is as wide as the flow around it has room, or else as what its panel shows.
  bool fillsView = false;
  // Or as so many columns of the flow around it, and then as high as its line.
  int32_t fillsColumns = 0;
  // Children stand in columns of at least this width, which share the room; 0: one right after another.
  float columnWidth = 0;

  float Room() const;                                    // the width for its children
  int32_t NeededHeight() const { return neededHeight; }  // its widget may be higher

  void Describe(Fields& fields) override;
  void OnStart() override;
  bool Settle() override;

 protected:
  void LayOut(const std::vector<Object*>& children) override;

 private:
  void FillWidth();
  float ColumnStep() const;
  std::vector<Vector2> SizesNow() const;
  std::vector<Vector2> sizes;  // of the widget and of the children, as laid out
  int32_t neededHeight = 0, lineHeight = 0;
};

// Brings the child nearest to the middle of a scroll view exactly there, after each drag and when asked.
class CenterOnChild : public Component {
 public:
  float springStrength = 8;
  float nextPageThreshold = 0;  // units; a drag this long turns to the next child. 0: only the nearest counts
  Event<> onFinished;           // it is there
  Event<Object*> onCenter;      // it is chosen

  Object* CenteredObject() const { return centered; }
  void Recenter();
  void CenterOn(Object* child, bool notify = true);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  ScrollView* View() const;
  void OnFinished() { onFinished(); }
  Ref<Object> centered;
};

// Keeps the widget on its object around what it stands behind.
class Envelope : public Component {
 public:
  Ref<Object> targetRoot;
  int32_t padLeft = 0, padRight = 0, padBottom = 0, padTop = 0;

  void Execute();
  void Describe(Fields& fields) override;
  void OnStart() override { Execute(); }

 private:
  void Fit(Widget& frame);
};

// Keeps the widget on its object as high as what it shows, within limits: a view of what may be short.
class HeightOfContent : public Settling {
 public:
  Ref<Widget> content;
  int32_t more = 0, least = 0, most = 1080;  // units: above and below the content, and of the whole

  void Describe(Fields& fields) override;
  bool Settle() override;

 private:
  bool isNew = false;  // the view has yet to follow, and to show the content from its top
};

}  // namespace Engine
