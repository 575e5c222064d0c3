/*
 * Turns touches into the behaviour of buttons, toggles, tabs, sliders and scroll bars. Buttons,
 * toggles and sliders listen to the touch events of their object while enabled and stop when
 * disabled. A toggle switches off the others of its group before it tells its own change, and a
 * tab group follows its toggles to show one page. Bars draw their value as a stretch of the
 * foreground widget, and a slider goes the opposite way, from a touch to a value.
 */
#include "engine/kit/Controls.h"

#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/input/Picker.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"
#include "engine/kit/UIRoot.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr float pressTime = 0.08f, hoveredScale = 1.03f;
constexpr float rowScale = 0.965f;  // what shrinks less is as wide as its list, which would cut it if it grew
constexpr int32_t shortestBar = 80;
constexpr Color pressedShade{0.8f, 0.8f, 0.8f, 1};

// Set only while a toggle tells its change, see TellChange.
constinit Global<Ref<Toggle>> currentToggle;

}  // namespace

void Button::OnEnable() {
  if (!target) target = object.Get<Widget>();
  TouchEvents& events = TouchEvents::Of(object);
  events.Press.Add({this, &Button::OnPress});
  events.Stray.Add({this, &Button::OnStray});
  events.Hover.Add({this, &Button::OnHover});
  events.Click.Add({this, &Button::OnClick});
  Show(false);
}

void Button::OnDisable() {
  // Here the events are only looked up, as they may no longer be there.
  if (TouchEvents* events = object.Get<TouchEvents>()) {
    events->Press.Remove({this, &Button::OnPress});
    events->Stray.Remove({this, &Button::OnStray});
    events->Hover.Remove({this, &Button::OnHover});
    events->Click.Remove({this, &Button::OnClick});
  }
  // No release will be heard any more, so the scale goes back at once, in no time.
  if (held || hovered) ScaleTweener::Begin(object, 0, normalScale);
  held = hovered = false;
  Show(false);
}

void Button::SetInteractive(bool newInteractive) {
  if (interactive == newInteractive) return;
  interactive = newInteractive;
  // A button that is switched off looks released even while a finger holds it.
  Show(held && interactive);
}

void Button::OnPress(Object&, bool pressed) {
  // A press needs an interactive button, but a release is accepted without one, or a button
  // switched off under the finger would stay held. Repeated messages change nothing.
  if ((pressed && !interactive) || held == pressed) return;
  // Must come before held changes, as the scale is only measured at rest.
  KeepScale();
  held = pressed;
  Move(pressed);
}

void Button::OnHover(Object&, bool isUnderMouse) {
  KeepScale();
  hovered = isUnderMouse;
  // While held, the pressed look stays whatever the mouse does.
  if (!held) Move(false);
}

void Button::KeepScale() {
  const ScaleTweener* moving = object.Get<ScaleTweener>();
  // Only a button at rest shows its normal scale. Measured while shrunk or still moving, it would
  // become smaller with every press.
  if (!held && !hovered && !(moving && moving->IsEnabled())) normalScale = object.LocalScale();
}

void Button::OnStray(Object&, bool astray) {
  // Beside the button it looks released, and pressed again on return; held itself stays true
  // throughout.
  if (held) Move(!astray);
}

void Button::Move(bool down) {
  // With a pressed scale of 0.95 it grows to 1.03 under the mouse; with 0.97 it stays at 1.
  bool grows = hovered && interactive && pressedScale < rowScale;
  float scale = down ? pressedScale : grows ? hoveredScale : 1;
  ScaleTweener::Begin(object, pressTime, normalScale * scale).method = Tweener::Method::EaseOut;
  Show(down);
}

void Button::OnClick(Object&) {
  if (interactive) onClick();
}

// Works out the look from the state, with a sprite where the atlas has one, else with a darker
// colour for pressed and grey for disabled. It may be called at any time, since shade and grey are
// only touched when they change.
void Button::Show(bool isHeld) {
  if (!target) return;
  const std::string& stateSprite = !interactive ? disabledSprite : isHeld ? pressedSprite : normalSprite;
  auto* sprite = dynamic_cast<SpriteWidget*>(target.Get());
  bool hasSprite = sprite && sprite->GetAtlas() && sprite->GetAtlas()->Find(stateSprite);
  if (sprite) {
    const std::string& shown = sprite->SpriteName();
    // Another sprite than those for pressed and disabled was set from elsewhere, and becomes the
    // new normal one.
    if (normalSprite.empty() || (shown != pressedSprite && shown != disabledSprite)) normalSprite = shown;
    sprite->SetSpriteName(hasSprite && (isHeld || !interactive) ? stateSprite : normalSprite);
  }
  if (isShaded != (isHeld && !hasSprite)) {
    isShaded = !isShaded;
    // Kept before the shade is applied, or the shade itself would become the normal colour.
    if (isShaded) normalColor = target->GetColor();
    Color shade = normalColor * pressedShade;
    // On release the colour is only put back if it is still the shade, so one set in the meantime
    // remains.
    if (isShaded || target->GetColor() == shade) target->SetColor(isShaded ? shade : normalColor);
  }
  auto* picture = dynamic_cast<PictureWidget*>(target.Get());
  if (!picture || isGrey == (!interactive && !hasSprite)) return;
  isGrey = !isGrey;
  picture->SetDisabled(isGrey);
}

void Button::Describe(Fields& fields) {
  fields("target", target);
  fields("pressedSprite", pressedSprite);
  fields("disabledSprite", disabledSprite);
  fields("normalSprite", normalSprite);
  fields("pressedScale", pressedScale);
  fields("interactive", interactive);
}

Toggle* Toggle::Current() { return *currentToggle; }

Toggle* Toggle::ActiveOf(int32_t group) {
  for (Toggle* toggle : TheWorld().FindComponents<Toggle>())
    if (toggle->group == group && toggle->Value()) return toggle;
  return nullptr;
}

void Toggle::OnEnable() { TouchEvents::Of(object).Click.Add({this, &Toggle::OnClick}); }
void Toggle::OnDisable() {
  if (TouchEvents* events = object.Get<TouchEvents>()) events->Click.Remove({this, &Toggle::OnClick});
}

void Toggle::OnStart() {
  // A value set before the start wins over startsActive.
  if (!std::exchange(started, true)) value = startsActive;
  Show();
}

void Toggle::OnClick(Object&) {
  // In a group, a touch on the active toggle changes nothing unless the group may have none.
  if (group == 0 || canBeNone || !Value()) SetValue(!Value());
}

void Toggle::SetValue(bool newValue, bool notify) {
  bool before = Value();
  started = true;
  value = newValue;
  Show();
  // The sprites are refreshed even without a change, but nobody is told.
  if (before == newValue) return;
  // The others go off first, so listeners of this toggle find it alone in its group. Switching off
  // does not reach this loop again, which ends the recursion.
  if (newValue && group != 0)
    for (Toggle* other : TheWorld().FindComponents<Toggle>())
      if (other != this && other->group == group) other->SetValue(false, notify);
  if (notify) TellChange();
}

void Toggle::TellChange() {
  // The previous one is put back afterwards, since a listener may change another toggle and so
  // nest these calls.
  Ref<Toggle> before = std::exchange(*currentToggle, this);
  onChange(*this);
  *currentToggle = before;
}

void Toggle::Show() {
  if (activeSprite) activeSprite->object.SetActive(value);
  if (inactiveSprite) inactiveSprite->object.SetActive(!value);
}

void Toggle::Describe(Fields& fields) {
  fields("group", group);
  fields("activeSprite", activeSprite);
  fields("inactiveSprite", inactiveSprite);
  fields("startsActive", startsActive);
  fields("canBeNone", canBeNone);
}

// Tabs and pages belong together by their position. The first selection is silent, and a negative
// one becomes the first tab.
void TabGroup::OnStart() {
  for (Toggle* tab : object.GetAllBelow<Toggle>(true)) {
    tabs.push_back(tab);
    tab->canBeNone = false;
    tab->onChange.Add({this, &TabGroup::OnToggle});
  }
  Select(std::max(selected, 0), false);
}

void TabGroup::OnToggle(Toggle& toggle) {
  // A touch on the chosen tab leaves it chosen.
  bool isChosen = toggle.Value() || toggle.group == 0;
  for (size_t i = 0; i < tabs.size(); i++)
    if (tabs[i] == &toggle && isChosen) Select(static_cast<int32_t>(i));
}

void TabGroup::Select(int32_t index, bool notify) {
  bool changes = selected != index;
  selected = index;
  for (size_t i = 0; i < tabs.size(); i++)
    if (tabs[i]) tabs[i]->SetValue(static_cast<int32_t>(i) == index, false);
  for (size_t i = 0; i < pages.size(); i++)
    if (pages[i]) pages[i]->SetActive(static_cast<int32_t>(i) == index);
  if (changes && notify) onSelect(index);
}

// Capital letters make no difference, and the first page of this name is chosen.
bool TabGroup::Select(std::string_view page) {
  auto found = std::ranges::find(pages, ToLowerAscii(page), [](const Ref<Object>& each) {
    return each ? ToLowerAscii(each->name) : "";
  });
  if (found == pages.end()) return false;
  Select(static_cast<int32_t>(found - pages.begin()));
  return true;
}

void TabGroup::Describe(Fields& fields) { fields("pages", pages); }

float ProgressBar::Value() const {
  // Fewer than two steps mean a continuous value, and would also divide by zero below. With five
  // steps, 0.3 becomes 0.25.
  if (numberOfSteps < 2) return value;
  float steps = static_cast<float>(numberOfSteps - 1);
  return std::round(value * steps) / steps;
}

void ProgressBar::SetValue(float newValue, bool notify) {
  float before = Value();
  value = Clamp01(newValue);
  // Compares the stepped values: a move within one step is stored, but neither drawn nor told.
  if (Value() == before) return;
  ForceUpdate();
  if (notify) onChange(*this);
}

void ProgressBar::OnStart() {
  ForceUpdate();
  if (foregroundWidget) foregroundWidget->Anchored.Add({this, &ProgressBar::FollowSize});
}
void ProgressBar::OnDestroy() {
  if (foregroundWidget) foregroundWidget->Anchored.Remove({this, &ProgressBar::FollowSize});
}

// The thumb goes with the end of a widget that changes its size.
void ProgressBar::FollowSize() {
  // Anchoring without a change of size needs no new drawing.
  if (foregroundWidget && drawnFor != Vector2Int(foregroundWidget->Width(), foregroundWidget->Height()))
    ForceUpdate();
}

void ProgressBar::ForceUpdate() { Draw(0, Value()); }

void ProgressBar::Draw(float from, float to) {
  if (!foregroundWidget) return;
  drawnFor = {foregroundWidget->Width(), foregroundWidget->Height()};
  // Relies on the order of the directions, in which both upright ones come last.
  bool upright = fillDirection >= FillDirection::BottomToTop;
  // The opposite directions are mirrored: 0 to 0.3 becomes 0.7 to 1.
  if (fillDirection == FillDirection::RightToLeft || fillDirection == FillDirection::TopToBottom) {
    std::swap(from, to);
    from = 1 - from;
    to = 1 - to;
  }
  auto* picture = dynamic_cast<PictureWidget*>(foregroundWidget.Get());
  if (picture && picture->GetType() == PictureWidget::Type::Filled) {
    // A filled picture knows only an amount, so where the stretch begins is lost here.
    picture->SetFillAmount(to - from);
  } else {
    foregroundWidget->SetDrawRegion(upright ? Vector4(0, from, 1, to) : Vector4(from, 0, to, 1));
  }
  if (!thumb) return;
  Corners corners = foregroundWidget->LocalCorners();
  // The moving end is the lower one after mirroring, and the thumb stands there, in the middle
  // across the bar.
  float end =
      fillDirection == FillDirection::RightToLeft || fillDirection == FillDirection::TopToBottom ? from : to;
  Vector2 share = upright ? Vector2(0.5f, end) : Vector2(end, 0.5f);
  Vector2 place = glm::mix(Vector2(corners[0]), Vector2(corners[2]), share);
  thumb->SetPosition(foregroundWidget->object.PointToWorld({place, 0}));
}

void ProgressBar::Describe(Fields& fields) {
  fields("foregroundWidget", foregroundWidget);
  fields("thumb", thumb);
  fields("fillDirection", fillDirection, {"LeftToRight", "RightToLeft", "BottomToTop", "TopToBottom"});
  fields("numberOfSteps", numberOfSteps);
  fields("value", value);
}

void Slider::OnEnable() {
  TouchEvents& events = TouchEvents::Of(object);
  events.Press.Add({this, &Slider::OnPress});
  events.Drag.Add({this, &Slider::OnDrag});
}
void Slider::OnDisable() {
  TouchEvents* events = object.Get<TouchEvents>();
  if (!events) return;
  events->Press.Remove({this, &Slider::OnPress});
  events->Drag.Remove({this, &Slider::OnDrag});
}

void Slider::OnPress(Object&, bool pressed) {
  // The bar jumps to the finger on the press itself, before any drag.
  if (pressed) {
    Follow();
  } else {
    onDragFinished();
  }
}

void Slider::Follow() {
  if (!foregroundWidget) return;
  const Object& bar = foregroundWidget->object;
  Ray ray = CurrentTouch().CurrentRay();
  // The touch is a ray into the scene. It is cut with the plane of the bar, so the result also
  // holds for a turned bar.
  Plane plane = Plane::Through(bar.Rotation() * Vector3(0, 0, -1), bar.Position());
  Vector2 point(bar.PointToLocal(ray.At(plane.Hit(ray))));
  Corners corners = foregroundWidget->LocalCorners();
  // At least one unit is divided by, even for a bar without size.
  Vector2 share = (point - Vector2(corners[0])) / glm::max(Vector2(corners[2] - corners[0]), Vector2(1));
  float along = fillDirection >= FillDirection::BottomToTop ? share.y : share.x;
  if (fillDirection == FillDirection::RightToLeft || fillDirection == FillDirection::TopToBottom)
    along = 1 - along;
  // A finger beyond the ends is no concern here, as SetValue limits the result.
  SetValue(ValueAt(along));
}

void ScrollBar::SetBarSize(float share) {
  if (barSize == share) return;
  barSize = share;
  ForceUpdate();
}

void ScrollBar::ForceUpdate() {
  // The bar keeps a twentieth of the length however much there is to scroll, and the value moves
  // it through the rest. A size of 0.2 at value 0.5 covers 0.4 to 0.6.
  float shown = std::max(barSize, 0.05f), start = Value() * (1 - shown);
  Draw(start, start + shown);
  // Nothing to scroll, nothing to see; nor where there is hardly room for it.
  if (!foregroundWidget) return;
  int32_t length = std::max(foregroundWidget->Width(), foregroundWidget->Height());
  // Only the alpha changes, so the widget stays active and keeps being measured.
  foregroundWidget->SetAlpha(barSize < 0.999f && length >= shortestBar ? 1 : 0);
}

// The reverse of the drawing above, with the middle of the bar under the finger: for size 0.2, a
// share of 0.5 gives (0.5 - 0.1) / 0.8 = 0.5. A bar that fills its whole length has nowhere to go
// and yields 0.
float ScrollBar::ValueAt(float share) const {
  float free = 1 - std::max(barSize, 0.05f);
  return free > 0 ? (share - (1 - free) / 2) / free : 0;
}

}  // namespace Engine
