/*
 * Keeps at most one menu open: Show takes down the one before, then places, fills and listens to
 * the new view, and Hide undoes this.
 */
#include "ui/legacy/ContextMenu.h"

#include <utility>

#include "engine/base/Log.h"

namespace Lullmoth {

void ContextMenu::Show(std::shared_ptr<IMenuView> view, Engine::Widget* widget, MenuItems menuData,
                       std::any customData) {
  // Comes before the checks, so a null view or widget still closes the open menu.
  Hide();
  if (!view) return;
  if (!widget) return Engine::LogError("Why widget is null ?");
  Engine::DrawPanel* panel = widget->Panel() ? widget->Panel() : widget->CreatePanel();
  menuView = std::move(view);
  menuView->Show(positionSetter(*widget), panel ? panel->Depth() + 1 : 1);
  menuView->SetData(std::move(menuData), std::move(customData));
  menuView->onContextItemSelected.Add(onSelected);
}

void ContextMenu::Hide() {
  // Emptied first, so a Hide called again from within finds nothing left to do.
  auto hidden = std::exchange(menuView, nullptr);
  if (!hidden) return;
  hidden->onContextItemSelected.Remove(onSelected);
  hidden->Hide();
}

}  // namespace Lullmoth
