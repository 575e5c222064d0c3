/*
 * Runs a row of options of which one is current, and drops small components that follow a toggle
 * at the end. OnCreate prepares the options, hooks up their clicks and chooses startAt without
 * telling listeners. Click and SetOption both set current and leave the looks and events to Show.
 * Locked options can't become current: a click on one is merely reported. Indexes are places in
 * options and are captured by the click handlers, so the order must stay as it was at creation.
 */
#include "ui/lists/UIToggleGroup.h"

#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"

namespace HotFix_Project {

using namespace Engine;

void UIToggleGroup::UI2Model::Describe(Fields& fields) {
  fields("isDisable", isDisable);
  fields("isLock", isLock);
  fields("sprite", sprite);
  fields("advancedChoosed", advancedChoosed);
  fields("advancedUnchoosed", advancedUnchoosed);
  fields("interEntity", interEntity);
  fields("showEntities", showEntities);
  fields("title", title);
  fields("lockObj", lockObj);
}

void UIToggleGroup::Describe(Fields& fields) {
  fields("options", options);
  fields("startAt", startAt);
  fields("choosedSpriteName", choosedSpriteName);
  fields("unchoosedSpriteName", unchoosedSpriteName);
  fields("changeTitleColor", changeTitleColor);
  fields("pixelPerfect", pixelPerfect);
  fields("chooseColor", chooseColor);
  fields("unchooseColor", unchooseColor);
  fields("lockColor", lockColor);
  fields("spriteLock", spriteLock);
  fields("spriteUnlock", spriteUnlock);
  fields("chooseSpriteColor", chooseSpriteColor);
  fields("unchooseSpriteColor", unchooseSpriteColor);
  fields("chooseScale", chooseScale);
  fields("unchooseScale", unchooseScale);
}

void UIToggleGroup::OnCreate() {
  if (options.empty())
    for (UI2Model* option : object.GetAllBelow<UI2Model>(true)) options.push_back(option);
  if (options.empty()) return;
  for (size_t i = 0; i < options.size(); i++) Prepare(static_cast<int32_t>(i));
  IsActive = true;
  SetOption(startAt, false);
  // Last, because Prepare has switched disabled options off by now and the grid can close up.
  if (Grid* grid = object.Get<Grid>()) grid->Reposition();
}

void UIToggleGroup::Prepare(int32_t index) {
  UI2Model* option = Option(index);
  if (!option) return;
  if (!option->sprite) option->sprite = option->object.Get<SpriteWidget>();
  if (!option->interEntity) option->interEntity = option->object.Get<BoxCollider>();
  // Each option needs a sprite, either assigned or on its own object, since this and Show use it
  // unchecked. A collider may be missing; the option then can't be clicked.
  Object& face = option->sprite->object;
  if (Label* title = face.GetBelow<Label>(true)) option->title = title;
  face.SetActive(!option->isDisable);
  if (option->title) option->title->SetColor(option->isLock ? lockColor : unchooseColor);
  option->sprite->SetColor(option->isLock ? spriteLock : spriteUnlock);
  if (Object* lock = face.FindChild("Lock")) option->lockObj = lock;
  if (!option->interEntity) return;
  // Holds the group by Ref and tests it, because the collider's object may outlive the group.
  TouchEvents::Of(option->interEntity->object).Click.Set([group = Ref<UIToggleGroup>(this), index](Object&) {
    if (group) group->Click(index);
  });
}

UIToggleGroup::UI2Model* UIToggleGroup::Option(int32_t index) const {
  return index >= 0 && static_cast<size_t>(index) < options.size() ? options[static_cast<size_t>(index)].Get()
                                                                   : nullptr;
}

void UIToggleGroup::Click(int32_t index) {
  UI2Model* option = Option(index);
  if (!IsActive || !option) return;
  GameSounds::Answer(AudioConst::TAB);
  if (option->isLock) {
    // The last argument says that the option is locked; current and the looks stay as they are, so
    // a listener can explain why.
    onSelect(option->sprite->object, index, true);
    return;
  }
  // current changes before the events go out, so listeners already find the new index in it. The
  // old option is told first, then the new one. With nothing chosen before, Show ignores the
  // invalid index.
  int32_t before = std::exchange(current, index);
  if (before != index) Show(before, false, true);
  Show(index, true, true);
}

// A negative index means startAt; a missing or locked option changes nothing. Unlike Click, this
// goes over all the others, so with four options and notify set, onUnselect is called three times,
// then onSelect once. The chosen one comes last, so an object in the showEntities of two options
// ends up visible.
void UIToggleGroup::SetOption(int32_t index, bool notify) {
  if (index < 0) index = startAt;
  UI2Model* option = Option(index);
  if (!option || option->isLock) return;
  current = index;
  for (int32_t i = 0; i < static_cast<int32_t>(options.size()); i++)
    if (i != index) Show(i, false, notify);
  Show(index, true, notify);
}

void UIToggleGroup::Show(int32_t index, bool chosen, bool notify) {
  UI2Model* option = Option(index);
  if (!option) return;
  SpriteWidget& sprite = *option->sprite;
  // An option's own sprite name goes before the group's common one, separately for either state.
  const std::string& own = chosen ? option->advancedChoosed : option->advancedUnchoosed;
  sprite.SetSpriteName(!own.empty() ? own : chosen ? choosedSpriteName : unchoosedSpriteName);
  sprite.SetColor(chosen ? chooseSpriteColor : unchooseSpriteColor);
  if (option->interEntity) option->interEntity->SetEnabled(!chosen);  // it can't be chosen twice
  // Has to follow SetSpriteName, as the size is taken from the sprite now shown.
  if (pixelPerfect) sprite.MakePixelPerfect();
  for (const Ref<Object>& entity : option->showEntities)
    if (entity) entity->SetActive(chosen);
  if (changeTitleColor && option->title) option->title->SetColor(chosen ? chooseColor : unchooseColor);
  sprite.object.SetLocalScale(chosen ? chooseScale : unchooseScale);
  if (notify) (chosen ? onSelect : onUnselect)(sprite.object, index, false);
}

void UIToggleGroup::SetTitle(int32_t index, std::string_view title) {
  UI2Model* option = Option(index);
  if (option && option->title) option->title->SetText(title);
}

void UIToggleGroup::SetOptionDisabled(int32_t index, bool isDisabled) {
  UI2Model* option = Option(index);
  if (!option) return;
  option->sprite->object.SetActive(!isDisabled);
  // The grid is laid out again only on a real change, so repeated calls cost little. current isn't
  // touched: a chosen option stays chosen while hidden.
  bool changed = std::exchange(option->isDisable, isDisabled) != isDisabled;
  if (Grid* grid = object.Get<Grid>(); grid && changed) grid->Reposition();
}

// Locking doesn't take the choice away from the current option; it stops later clicks and
// SetOption calls. On unlocking, the title gets its colour back according to whether the option is
// current.
void UIToggleGroup::SetOptionLock(int32_t index, bool isLock) {
  UI2Model* option = Option(index);
  if (!option) return;
  option->isLock = isLock;
  option->sprite->SetColor(isLock ? spriteLock : spriteUnlock);
  if (option->lockObj) option->lockObj->SetActive(isLock);
  if (option->title)
    option->title->SetColor(isLock ? lockColor : index == current ? chooseColor : unchooseColor);
}

// Followers of a toggle

void TabComponent::Describe(Fields& fields) {
  fields("toggle", toggle);
  fields("label", label);
  fields("bgSprite", bgSprite);
  fields("selectedColor", selectedColor);
  fields("unselectedColor", unselectedColor);
}
void TabComponent::OnStart() {
  if (!toggle) return;
  toggle->onChange.Add({this, &TabComponent::OnChange});
  // onChange tells of later changes, so the label is matched to the toggle's present value here.
  OnChange(*toggle);
}
void TabComponent::OnDestroy() {
  // The toggle may live longer than this component and must not call it afterwards.
  if (toggle) toggle->onChange.Remove({this, &TabComponent::OnChange});
}
void TabComponent::OnChange(Toggle& changed) {
  if (label) label->SetColor(changed.Value() ? selectedColor : unselectedColor);
}

void CheckBox::Describe(Fields& fields) { fields("fg", fg); }
// The starting value is read from whether the mark is visible, so SetSelected can skip calls that
// change nothing.
void CheckBox::OnCreate() { selected = fg && fg->object.IsActive(); }
void CheckBox::SetSelected(bool value) {
  if (std::exchange(selected, value) != value && fg) fg->object.SetActive(value);
}

void ToggleVisibilityAssistant::Describe(Fields& fields) {
  fields("target", target);
  fields("invert", invert);
}
// Listens only while enabled. Changes made in the meantime aren't caught up with here; the target
// follows from the next one on.
void ToggleVisibilityAssistant::OnEnable() {
  if (Toggle* toggle = object.Get<Toggle>())
    toggle->onChange.Add({this, &ToggleVisibilityAssistant::OnStateChange});
}
void ToggleVisibilityAssistant::OnDisable() {
  if (Toggle* toggle = object.Get<Toggle>())
    toggle->onChange.Remove({this, &ToggleVisibilityAssistant::OnStateChange});
}
void ToggleVisibilityAssistant::OnStateChange(Toggle& toggle) {
  // With invert set, a toggle that is on hides the target and one that is off shows it.
  if (target) target->SetActive(toggle.Value() != invert);
}

}  // namespace HotFix_Project
