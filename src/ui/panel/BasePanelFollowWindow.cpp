/*
 * Ties a window to the object it follows; without a template copy only the anchor is kept.
 */
#include "ui/panel/BasePanelFollowWindow.h"

#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

void BasePanelFollowWindow::SetFollow(Engine::Object* anchor, Engine::Object* parent) {
  _anchor = anchor;
  if (go) UIComponentUtils::AddFollowTargetComponent(*go, anchor, parent);
}

}  // namespace HotFix_Project
