// Stands on the root of every template: the list of the parts that its window works with, and the ears of
// that window for what a person does on the template itself.
#pragma once

#include "engine/input/Picker.h"
#include "engine/kit/Bindings.h"

namespace HotFix_Project {

class UIObject : public Engine::TemplateParts {
 public:
  using ClickHandler = Engine::Callback<Engine::Object&>;
  using PressHandler = Engine::Callback<Engine::Object&, bool>;
  using ScrollHandler = Engine::Callback<Engine::Object&, float>;
  using DragHandler = Engine::Callback<Engine::Object&, Engine::Vector2>;

  bool disableListenerEvent = false;
  int32_t shownBy = -1;  // the panel window that was bound to it last, by its PanelShowId

  // Takes the place of what was set before; none stops listening.
  void UpdateEventListener(ClickHandler onClick, PressHandler onPress, ScrollHandler onScroll,
                           DragHandler onDrag);
  // Whether the template can be touched at all.
  bool UIEventListenerEnable() const;

  void Describe(Engine::Fields& fields) override;
  void OnDestroy() override { UpdateEventListener({}, {}, {}, {}); }

 private:
  void OnClick(Engine::Object& object);
  void OnPress(Engine::Object& object, bool isPressed);
  void OnScroll(Engine::Object& object, float delta);
  void OnDrag(Engine::Object& object, Engine::Vector2 delta);

  ClickHandler _onClick;
  PressHandler _onPress;
  ScrollHandler _onScroll;
  DragHandler _onDrag;
};

}  // namespace HotFix_Project
