// What a list asks of the layout on its container: to place the rows, and how large one is.
#pragma once

#include <stdexcept>

#include "engine/kit/Containers.h"
#include "ui/lists/ItemData.h"

namespace HotFix_Project {

template <class Layout>
void LayOut(const Engine::Ref<Engine::WidgetContainer>& container, bool later) {
  auto* layout = dynamic_cast<Layout*>(container.Get());
  if (!layout) return;
  if (later) {
    layout->repositionNow = true;
  } else {
    layout->Reposition();
  }
}

// Nothing in layouts other than grids and tables.
template <class Layout>
Engine::Vector2 RowSize(const Engine::Ref<Engine::WidgetContainer>& container, IItemData* row) {
  constexpr bool isGrid = std::is_same_v<Layout, Engine::Grid>,
                 isTable = std::is_same_v<Layout, Engine::Table>;
  if constexpr (isGrid || isTable) {
    auto* layout = dynamic_cast<Layout*>(container.Get());
    if (!layout) throw std::logic_error("The list needs a container of another kind");
    if constexpr (isGrid) return {layout->cellWidth, layout->cellHeight};
    if constexpr (isTable) return row ? row->ItemSize() + layout->padding : Engine::Vector2(0);
  }
  return {};
}

}  // namespace HotFix_Project
