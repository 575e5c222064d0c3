/*
 * Turns indices into cells and back, and view rectangles into ranges of cells. The sums are done
 * as if data ran along the rows; for columns the two numbers are swapped at the end.
 */
#include "ui/lists/GridCells.h"

namespace HotFix_Project {

using Engine::Rect;
using Engine::Vector2;

// With a limit of 3, index 7 is column 1, row 2, or column 2, row 1 when data runs down the
// columns.
GridCells::Cell GridCells::CellOf(int64_t index) const {
  Cell cell{index % limit, index / limit};
  return arrangement == Arrangement::Horizontal ? cell : Cell{cell.row, cell.column};
}

int64_t GridCells::IndexOf(Cell cell) const {
  return arrangement == Arrangement::Horizontal ? cell.column + limit * cell.row
                                                : cell.row + limit * cell.column;
}

GridCells::Cell GridCells::Extent() const {
  // Rounds up: 7 data at 3 in a line take 3 lines.
  Cell extent{std::min(limit, count), (count + limit - 1) / limit};
  return arrangement == Arrangement::Horizontal ? extent : Cell{extent.row, extent.column};
}

GridCells::Range GridCells::Touched(Rect part, Vector2 gridSize) const {
  if (part.width <= 0 || part.height <= 0 || size.x <= 0 || size.y <= 0) return {};
  // Rows count from the top but part from the bottom: in a grid 600 high with cells of 200, a part
  // from 100 to 400 touches rows 1 to 2.
  Cell extent = Extent();
  auto cell = [](double way, double pitch) { return static_cast<int64_t>(way / pitch); };
  return {{cell(part.x, size.x), cell(gridSize.y - part.Top(), size.y)},
          {std::min(cell(part.Right(), size.x), extent.column - 1),
           std::min(cell(gridSize.y - part.y, size.y), extent.row - 1)}};
}

Vector2 GridCells::Place(int64_t index) const {
  Cell cell = CellOf(index);
  return {static_cast<float>(static_cast<double>(cell.column) * size.x),
          static_cast<float>(static_cast<double>(cell.row) * -size.y)};
}

Rect OverlopRect(const Rect& first, const Rect& second) {
  float left = std::max(first.x, second.x), right = std::min(first.Right(), second.Right());
  float bottom = std::max(first.y, second.y), top = std::min(first.Top(), second.Top());
  if (right <= left || top <= bottom) return {first.x, first.y, 0, 0};
  return {left, bottom, right - left, top - bottom};
}

}  // namespace HotFix_Project
