// Columns stand side by side, Rows below each other: both share out the widget on their object among what
// stands below it, so that nobody counts coordinates.
//
//   <object name="Army">
//     <SpriteWidget spriteName="panel" type="Sliced" width="500"/>
//     <Columns shares="0; 1"/>                                      the picture, and the text in all the rest
//     <object name="Icon"><SpriteWidget spriteName="horse" width="58" height="58"/></object>
//     <object name="Name"><Label role="Name"/></object>
//   </object>
//
// - A part without a share is as large as it says; a text as its words, and without any it takes no place;
//   one without a widget of its own as what it holds. Parts with shares divide the rest.
// - Across, areas and texts fill the room; pictures of one piece keep their size.
// - A frame is as high as what it holds. It keeps its own height where a share of that goes to what has none
//   of its own, as a list.
// - What has anchors stands where they say, outside of the order; so does what has no widget.
// - Of several on one object the last one counts: <Columns/> turns a template's Rows.
#pragma once

#include "engine/kit/Containers.h"

namespace Engine {

class Stack : public WidgetContainer {
 public:
  std::vector<float> shares;  // of the parts in their order, hidden ones included; none is 0
  float gap = -1;             // -1: the style's
  Vector2 padding{-1};        // to the widget's sides; -1: the style's for this frame, none on a plain widget
  float head = -1;            // more above the first part; -1: room for the title on a window's edge
  Pivot alignment;            // of parts in more room than they need
  bool fitsWidth = false;     // is as wide as what it holds, as one is that began without a widget

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override {}
  void OnDisable() override;

 protected:
  Stack(int axis, Pivot alignment) : alignment(alignment), axis(axis) {}
  // The layout does so by itself, whenever something has changed.
  void LayOut(const std::vector<Object*>& children) override;

 private:
  friend class UIRect;
  struct Part;

  // Gives all parts their sizes and places, once the frame has its own.
  void Arrange();
  Widget& Frame() const;
  bool IsPartOfAnother() const;
  std::vector<Part> Parts() const;
  float Gap() const;
  bool IsWindow() const;
  Vector2 Padding() const;
  float Head() const;

  bool TakesRest() const;    // a part has a share of the height
  bool KeepsHeight() const;  // and no height of its own, as a list
  // For what it holds: 0 the width, 1 the height, once widths are known. Areas that take a share of the
  // height, as lists, can do without any.
  float Needed(int side, bool withAreas = true) const;
  void ShareWidth() const;
  void ShareHeight() const;
  std::vector<float> Lengths(const std::vector<Part>& parts) const;
  uint64_t Order() const;  // differs when other parts stand here, or in another order

  const int axis;                              // along which they stand: 0 side by side, 1 below each other
  uint64_t arrangedAt = 0, arrangedOrder = 0;  // as of the last time
};

class Columns : public Stack {
 public:
  Columns() : Stack(0, Pivot::Left) {}
};
class Rows : public Stack {
 public:
  Rows() : Stack(1, Pivot::Top) {}
};

}  // namespace Engine
