/*
 * Ranks and filters colliders for touches by the panel and widgets they belong to. A rank holds
 * the panel's place in its upper half and the draw order in its lower, so one comparison settles
 * both.
 */
#include "engine/kit/Touching.h"

#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/kit/Widget.h"

namespace Engine {

BoxCollider& MakeTouchable(Widget& widget) {
  BoxCollider& collider = widget.object.GetOrAdd<BoxCollider>();
  widget.autoResizeBoxCollider = true;
  widget.ResizeCollider();
  return collider;
}

int64_t RankOnInterface(const Object& object) {
  const DrawPanel* panel = object.GetAbove<DrawPanel>();
  if (!panel) return 0;
  int32_t order = 0;
  if (const Widget* own = object.Get<Widget>()) {
    order = own->DrawOrder();
  } else {
    // Widgets below that belong to another panel don't count.
    for (const Widget* widget : object.GetAllBelow<Widget>())
      if (widget->Panel() == panel) order = std::max(order, widget->DrawOrder());
  }
  // Place 2 and order 5 give 3 << 32 | 6; the added 1 keeps the first panel above the 0 of objects
  // without one.
  return int64_t{panel->Place() + 1} << 32 | (order + 1);
}

bool ShowsOnInterface(const Object& object, Vector3 worldPoint) {
  const UIRect* rect = object.GetAbove<UIRect>();
  if (rect && rect->FinalAlpha() < 0.001f) return false;
  const DrawPanel* panel = object.GetAbove<DrawPanel>();
  return !panel || panel->Shows(worldPoint);
}

}  // namespace Engine
