// Which cell of a grid shows which datum, and which cells a view covers. Cells count from the top left, and
// data may run along the rows or down the columns. A list without a limit has all its data in one line, so
// indices are 64 bits wide.
#pragma once

#include "engine/base/Math.h"

namespace HotFix_Project {

struct GridCells {
  enum class Arrangement : int32_t { Horizontal, Vertical };  // along the rows, or down the columns
  struct Cell {
    int64_t column = 0, row = 0;
    bool operator==(const Cell&) const = default;
  };
  // From the first to the last cell, both included; none when the last comes before the first.
  struct Range {
    Cell first{0, 0}, last{-1, -1};
    bool Contains(Cell cell) const {
      return cell.column >= first.column && cell.column <= last.column && cell.row >= first.row &&
             cell.row <= last.row;
    }
    bool operator==(const Range&) const = default;
  };

  Arrangement arrangement = Arrangement::Horizontal;
  int64_t limit = 1;  // cells in a line, at least 1
  int64_t count = 0;  // data
  Engine::Vector2 size{200};

  Cell CellOf(int64_t index) const;
  int64_t IndexOf(Cell cell) const;
  Cell Extent() const;  // columns and rows that the data takes
  // Cells that a part of the grid touches, given from its bottom left corner.
  Range Touched(Engine::Rect part, Engine::Vector2 gridSize) const;
  Engine::Vector2 Place(int64_t index) const;  // of a cell's top left corner, from that of the grid
};

// What two rectangles share; a rectangle without size at the first one's place when they don't overlap.
Engine::Rect OverlopRect(const Engine::Rect& first, const Engine::Rect& second);

}  // namespace HotFix_Project
