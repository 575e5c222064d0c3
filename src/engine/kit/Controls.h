// What a person touches: buttons, toggles, tabs, bars and sliders. Each stands on the object that carries the
// collider, and looks as the widgets that it names tell.
#pragma once

#include "engine/base/Event.h"
#include "engine/kit/Widget.h"

namespace Engine {

class SpriteWidget;

// Shows whether it is held or off, and says when it is pressed.
class Button : public Component {
 public:
  Ref<Widget> tweenTarget;  // what is coloured; none: the widget on this object
  Color normal, pressed{0.78f, 0.78f, 0.78f, 1}, disabledColor{0.55f, 0.55f, 0.55f, 1};
  float pressedScale = 0.96f;
  float duration = 0.1f;
  Event<> onClick;

  bool Interactive() const { return interactive; }
  void SetInteractive(bool interactive);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPress(Object&, bool pressed);
  void OnClick(Object&);
  void Show(bool held, bool instant);
  bool interactive = true;
};

// On or off. Of those with one group number, other than 0, one is on.
class Toggle : public Component {
 public:
  int32_t group = 0;
  Ref<Widget> activeSprite;    // shown while it is on
  Ref<Widget> inactiveSprite;  // shown while it is off
  bool startsActive = false;
  bool canBeNone = false;  // the one of its group that is on may be switched off
  float fadeTime = 0.12f;
  Event<Toggle&> onChange;
  // The one whose change is being told.
  static Toggle* Current();

  bool Value() const { return value; }
  void SetValue(bool value, bool notify = true);
  void TellChange();
  static Toggle* ActiveOf(int32_t group);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  void OnClick(Object&);
  void Show(bool instant);
  bool value = false, started = false;
};

// Tabs, of which one is chosen: the toggles below it, in the order of the hierarchy.
class TabGroup : public Component {
 public:
  std::vector<Ref<Object>> pages;  // shown with their tab
  Event<int32_t> onSelect;

  int32_t Selected() const { return selected; }  // -1: none
  void Select(int32_t index, bool notify = true);

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnToggle(Toggle& toggle);
  std::vector<Ref<Toggle>> tabs;
  int32_t selected = -1;
};

// Shows a share from 0 to 1 by the size of one widget within another.
class ProgressBar : public Component {
 public:
  enum class FillDirection : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

  Ref<Widget> backgroundWidget, foregroundWidget;
  Ref<Object> thumb;  // stands at the end of what is filled
  FillDirection fillDirection = FillDirection::LeftToRight;
  int32_t numberOfSteps = 0;
  Event<ProgressBar&> onChange;

  float Value() const;
  void SetValue(float value, bool notify = true);
  virtual void ForceUpdate();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void Update() override;

 protected:
  bool IsHorizontal() const { return fillDirection <= FillDirection::RightToLeft; }
  bool IsInverted() const {
    return fillDirection == FillDirection::RightToLeft || fillDirection == FillDirection::TopToBottom;
  }
  Rect shown{0, 0, 1, 1};
  float value = 1;
  Vector2 shownFor{-1};
};

// A bar whose value a finger sets.
class Slider : public ProgressBar {
 public:
  Event<> onDragFinished;
  bool Interactive() const { return interactive; }
  void SetInteractive(bool interactive);

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Follow(Vector2 screenPoint);

 private:
  void OnPress(Object&, bool pressed);
  void OnDrag(Object&, Vector2 way);
  bool interactive = true;
};

// Shows how much of a content is in view, and where; a finger moves it.
class ScrollBar : public Slider {
 public:
  float BarSize() const { return barSize; }
  void SetBarSize(float share);
  void ForceUpdate() override;

 private:
  float barSize = 1;
};

}  // namespace Engine
