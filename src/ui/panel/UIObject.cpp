/*
 * Passes clicks, presses, scrolls and drags on a template's root to the window bound to it.
 * UpdateEventListener stores the handlers, and the touch events call this object's own methods,
 * which ask UIEventListenerEnable before they pass anything on. A template that is disabled
 * therefore stays subscribed, and works again as soon as it is enabled.
 */
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

using namespace Engine;

void UIObject::Describe(Fields& fields) {
  TemplateParts::Describe(fields);
  fields("disableListenerEvent", disableListenerEvent);
}

void UIObject::UpdateEventListener(ClickHandler onClick, PressHandler onPress, ScrollHandler onScroll,
                                   DragHandler onDrag) {
  // An object that listens to drags keeps them from the scroll view around it, so it listens to no more than
  // its window wants.
  auto replace = [&](auto TouchEvents::* event, auto& handler, auto& wanted, auto method) {
    // Subscribes only when a handler comes or goes. From none to A adds the method, from A to B
    // only swaps the stored handler, from B to none removes the method.
    if (bool(handler) != bool(wanted)) {
      if (wanted) {
        (TouchEvents::Of(object).*event).Add({this, method});
      } else if (TouchEvents* events = object.Get<TouchEvents>()) {
        (events->*event).Remove({this, method});
      }
    }
    handler = std::move(wanted);
  };
  replace(&TouchEvents::Click, _onClick, onClick, &UIObject::OnClick);
  replace(&TouchEvents::Press, _onPress, onPress, &UIObject::OnPress);
  replace(&TouchEvents::Scroll, _onScroll, onScroll, &UIObject::OnScroll);
  replace(&TouchEvents::Drag, _onDrag, onDrag, &UIObject::OnDrag);
}

bool UIObject::UIEventListenerEnable() const {
  const Touchable* area = object.Get<Touchable>();
  return !disableListenerEvent && area && area->IsEnabled();
}

void UIObject::OnClick(Object& touched) {
  if (UIEventListenerEnable()) _onClick(touched);
}
void UIObject::OnPress(Object& touched, bool isPressed) {
  if (UIEventListenerEnable()) _onPress(touched, isPressed);
}
void UIObject::OnScroll(Object& touched, float delta) {
  if (UIEventListenerEnable()) _onScroll(touched, delta);
}
void UIObject::OnDrag(Object& touched, Vector2 delta) {
  if (UIEventListenerEnable()) _onDrag(touched, delta);
}

}  // namespace HotFix_Project
