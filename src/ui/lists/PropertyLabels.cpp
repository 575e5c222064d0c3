/*
 * Hands texts, sprite names and a bar's value to the widgets through small overloads of Show that
 * test the reference first, so an unset part is skipped and the others are still filled. The
 * values go straight to the widgets, and no copy is kept here. The variants with an icon set it
 * themselves and leave the rest to their base class, both when filling and in Describe.
 */
#include "ui/lists/PropertyLabels.h"

#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

void Show(const Ref<Label>& label, std::string_view text) {
  if (label) label->SetText(text);
}
void Show(const Ref<SpriteWidget>& icon, std::string_view name) {
  if (icon) icon->SetSpriteName(name);
}
// The share goes to the bar as it comes, without clamping here.
void Show(const Ref<ProgressBar>& bar, float progress) {
  if (bar) bar->SetValue(progress);
}

}  // namespace

void PropertyLabel::SetContent(std::string_view name, std::string_view value) {
  Show(nameLbl, name);
  Show(valueLbl, value);
}
void Property2ValLabel::SetContent(std::string_view name, std::string_view value1, std::string_view value2) {
  Show(nameLbl, name);
  Show(valueLbl1, value1);
  Show(valueLbl2, value2);
}
// Hides the base's SetContent of two texts and is not virtual, so a call through a PropertyLabel
// leaves the icon as it was.
void IconPropertyLabel::SetContent(std::string_view iconName, std::string_view name, std::string_view value) {
  Show(icon, iconName);
  PropertyLabel::SetContent(name, value);
}
void IconProperty2ValLabel::SetContent(std::string_view iconName, std::string_view name,
                                       std::string_view value1, std::string_view value2) {
  Show(icon, iconName);
  Property2ValLabel::SetContent(name, value1, value2);
}
void ProgressComponent::SetVaule(float progress, std::string_view text) {
  Show(progressBar, progress);
  Show(progressLabel, text);
}
void IconProgressComponent::SetVaule(std::string_view iconName, float progress, std::string_view text) {
  Show(progressIcon, iconName);
  ProgressComponent::SetVaule(progress, text);
}
void ProgressWithSBLabelComponent::SetVaule(float progress, std::string_view text) {
  Show(progressBar, progress);
  // This label has no overload of Show, so the null test stands here; SetString comes first, then
  // ApplyTextChange on what it returns.
  if (progressLabel) progressLabel->SetString(text).ApplyTextChange();
}

void PropertyLabel::Describe(Fields& fields) {
  fields("nameLbl", nameLbl);
  fields("valueLbl", valueLbl);
}
void Property2ValLabel::Describe(Fields& fields) {
  fields("nameLbl", nameLbl);
  fields("valueLbl1", valueLbl1);
  fields("valueLbl2", valueLbl2);
}
void IconPropertyLabel::Describe(Fields& fields) {
  fields("icon", icon);
  // Without this call the name and value references would not be described for this class.
  PropertyLabel::Describe(fields);
}
void IconProperty2ValLabel::Describe(Fields& fields) {
  fields("icon", icon);
  Property2ValLabel::Describe(fields);
}
void ProgressComponent::Describe(Fields& fields) {
  fields("progressBar", progressBar);
  fields("progressLabel", progressLabel);
}
void IconProgressComponent::Describe(Fields& fields) {
  fields("progressIcon", progressIcon);
  ProgressComponent::Describe(fields);
}
void ProgressWithSBLabelComponent::Describe(Fields& fields) {
  fields("progressBar", progressBar);
  fields("progressLabel", progressLabel);
}

}  // namespace HotFix_Project
