/*
 * Passes texts, and in one case a sprite name, to the parts of small row components, and lists
 * those parts for Fields. The parts are tested one by one, so a missing one does not keep the
 * others from being set. The last component also brings its backgrounds up to date after a change
 * of text.
 */
#include "ui/text/KeyValueTexts.h"

namespace HotFix_Project {

namespace {

void Show(Engine::Label* label, std::string_view text) {
  if (label) label->SetText(text);
}

}  // namespace

void UIKeyValueTextComponent::UpdateShowText(std::string_view name, std::string_view value) {
  Show(keyText, name);
  Show(valueText, value);
}

void UIKeyValue2TextComponent::UpdateShowText(std::string_view name, std::string_view value1,
                                              std::string_view value2) {
  Show(keyText, name);
  Show(value1Text, value1);
  Show(value2Text, value2);
}

void UIKevValueSpriteTextComponent::UpdateShowSpriteText(std::string_view iconName, std::string_view key,
                                                         std::string_view value) {
  if (icon) icon->SetSpriteName(iconName);
  Show(keyLabel, key);
  Show(valueLable, value);
}

void UpdateAnchorsWhenTextChange::SetText(std::string_view text) {
  Show(label, text);
  // This comes after the text, since the anchors are to follow the label's new size. Inactive
  // backgrounds are passed over here.
  for (Engine::Widget* background : bgs)
    if (background && background->object.IsActiveInScene()) background->UpdateAnchors();
}

// The quoted names do not change by themselves when a member is renamed.
void UIKeyValueTextComponent::Describe(Engine::Fields& fields) {
  fields("keyText", keyText);
  fields("valueText", valueText);
}
void UIKeyValue2TextComponent::Describe(Engine::Fields& fields) {
  fields("keyText", keyText);
  fields("value1Text", value1Text);
  fields("value2Text", value2Text);
}
void UIKevValueSpriteTextComponent::Describe(Engine::Fields& fields) {
  fields("icon", icon);
  fields("keyLabel", keyLabel);
  fields("valueLable", valueLable);
}
void UpdateAnchorsWhenTextChange::Describe(Engine::Fields& fields) {
  fields("label", label);
  fields("bgs", bgs);
}

}  // namespace HotFix_Project
