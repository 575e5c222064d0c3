#include "ui/lists/PropertyLabels.h"

#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

void PropertyLabel::Describe(Fields& fields) {
  fields("nameLbl", nameLbl);
  fields("valueLbl", valueLbl);
}
void PropertyLabel::SetContent(std::string_view name, std::string_view value) {
  if (nameLbl) nameLbl->SetText(name);
  if (valueLbl) valueLbl->SetText(value);
}

void Property2ValLabel::Describe(Fields& fields) {
  fields("nameLbl", nameLbl);
  fields("valueLbl1", valueLbl1);
  fields("valueLbl2", valueLbl2);
}
void Property2ValLabel::SetContent(std::string_view name, std::string_view value1, std::string_view value2) {
  nameLbl->SetText(name);
  valueLbl1->SetText(value1);
  valueLbl2->SetText(value2);
}

void IconPropertyLabel::Describe(Fields& fields) {
  fields("icon", icon);
  fields("nameLbl", nameLbl);
  fields("valueLbl", valueLbl);
}
void IconPropertyLabel::SetContent(std::string_view iconName, std::string_view name, std::string_view value) {
  icon->SetSpriteName(iconName);
  nameLbl->SetText(name);
  valueLbl->SetText(value);
}

void IconProperty2ValLabel::Describe(Fields& fields) {
  fields("icon", icon);
  fields("nameLbl", nameLbl);
  fields("valueLbl1", valueLbl1);
  fields("valueLbl2", valueLbl2);
}
void IconProperty2ValLabel::SetContent(std::string_view iconName, std::string_view name,
                                       std::string_view value1, std::string_view value2) {
  icon->SetSpriteName(iconName);
  nameLbl->SetText(name);
  valueLbl1->SetText(value1);
  valueLbl2->SetText(value2);
}

void ProgressComponent::Describe(Fields& fields) {
  fields("progressBar", progressBar);
  fields("progressLabel", progressLabel);
}
void ProgressComponent::SetVaule(float progress, std::string_view text) {
  progressBar->SetValue(progress);
  progressLabel->SetText(text);
}

void IconProgressComponent::Describe(Fields& fields) {
  fields("progressIcon", progressIcon);
  fields("progressBar", progressBar);
  fields("progressLabel", progressLabel);
}
void IconProgressComponent::SetVaule(std::string_view iconName, float progress, std::string_view text) {
  progressIcon->SetSpriteName(iconName);
  progressBar->SetValue(progress);
  progressLabel->SetText(text);
}

}  // namespace HotFix_Project
