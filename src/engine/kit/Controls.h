// What a person touches: buttons, toggles, tabs, bars and sliders. Each stands on the object that carries the
// collider, and looks as the widgets that it names tell.
#pragma once

#include "engine/base/Event.h"
#include "engine/kit/Widget.h"

namespace Engine {

// Shows whether it is held, off, or under the mouse, and says when it is clicked.
class Button : public Component {
 public:
  Ref<Widget> target;  // what shows it; none: the widget on this object
  // Sprites of the target for each state. Without them it is shaded instead.
  std::string pressedSprite, disabledSprite;
  float pressedScale = 0.96f;
  Event<> onClick;

  bool Interactive() const { return interactive; }
  void SetInteractive(bool interactive);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPress(Object&, bool pressed);
  void OnStray(Object&, bool astray);
  void OnHover(Object&, bool isUnderMouse);
  void OnClick(Object&);
  void KeepScale();
  void Move(bool down);
  void Show(bool held);

  bool interactive = true;
  bool held = false, hovered = false;
  // What it goes back to. Others may change its target's look at any time, which then counts.
  std::string normalSprite;
  Color normalColor;
  Vector3 normalScale{1};
  bool isShaded = false, isGrey = false;
};

// On or off. Of those with one group number, other than 0, one is on.
class Toggle : public Component {
 public:
  int32_t group = 0;
  Ref<Widget> activeSprite;    // shown while it is on
  Ref<Widget> inactiveSprite;  // shown while it is off
  bool startsActive = false;
  bool canBeNone = false;  // the one of its group that is on may be switched off
  Event<Toggle&> onChange;
  static Toggle* Current();  // the one whose change is being told

  bool Value() const { return started ? value : startsActive; }
  void SetValue(bool value, bool notify = true);
  void TellChange();
  static Toggle* ActiveOf(int32_t group);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  void OnClick(Object&);
  void Show();
  bool value = false, started = false;
};

// Tabs, of which one is chosen: the toggles below it, in the order of the hierarchy.
class TabGroup : public Component {
 public:
  std::vector<Ref<Object>> pages;  // each shown with its tab
  Event<int32_t> onSelect;

  int32_t Selected() const { return selected; }  // -1: none
  void Select(int32_t index, bool notify = true);
  // By its object's name, in any case of letters. Says whether there is such a page.
  bool Select(std::string_view page);

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnToggle(Toggle& toggle);
  std::vector<Ref<Toggle>> tabs;
  int32_t selected = -1;
};

// Shows a share from 0 to 1 by how much of a widget is drawn.
class ProgressBar : public Component {
 public:
  enum class FillDirection : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

  Ref<Widget> foregroundWidget;
  Ref<Object> thumb;  // stands at the end of what is filled
  FillDirection fillDirection = FillDirection::LeftToRight;
  int32_t numberOfSteps = 0;  // 0: every value between
  Event<ProgressBar&> onChange;

  float Value() const;
  void SetValue(float value, bool notify = true);
  virtual void ForceUpdate();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void LateUpdate() override { FollowSize(); }
  void OnDestroy() override;

 protected:
  void Draw(float from, float to);

  float value = 1;

 private:
  void FollowSize();
  Vector2Int drawnFor{0};
};

// A bar whose value a finger sets.
class Slider : public ProgressBar {
 public:
  Event<> onDragFinished;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  // The value that would bring the bar's end to the touch.
  virtual float ValueAt(float share) const { return share; }

 private:
  void OnPress(Object&, bool pressed);
  void OnDrag(Object&, Vector2) { Follow(); }
  void Follow();
};

// Shows how much of some content is in view, and where; a finger moves it.
class ScrollBar : public Slider {
 public:
  float BarSize() const { return barSize; }
  void SetBarSize(float share);
  void ForceUpdate() override;

 protected:
  float ValueAt(float share) const override;

 private:
  float barSize = 1;
};

}  // namespace Engine
