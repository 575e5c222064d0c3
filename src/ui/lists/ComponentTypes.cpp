/*
 * Enters the component classes of the lists under the names by which templates ask for them, in
 * one function that start-up runs.
 */
#include "ui/lists/ComponentTypes.h"

#include "ui/lists/Layouts.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/SharedRecords.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIChatReuseTableListComponent.h"
#include "ui/lists/UIFlexibleWrapContent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"

namespace HotFix_Project {

void RegisterListTypes() {
// The name is the spelling of the class itself, so renaming a class here also changes the name
// that templates must use.
#define REGISTER(name) Engine::RegisterComponent<name>(#name)
  REGISTER(CheckBox);
  REGISTER(IconProgressComponent);
  REGISTER(IconProperty2ValLabel);
  REGISTER(IconPropertyLabel);
  REGISTER(ProgressComponent);
  REGISTER(ProgressWithSBLabelComponent);
  REGISTER(Property2ValLabel);
  REGISTER(PropertyLabel);
  REGISTER(SetPropies);
  REGISTER(TabComponent);
  REGISTER(ToggleVisibilityAssistant);
  REGISTER(UIBaseComponent);
  REGISTER(UIBaseListComponent);
  REGISTER(UIChatReuseTableListComponent);
  REGISTER(UICircle);
  REGISTER(UIFlexibleWrapContent);
  REGISTER(UIGridLayoutContentComponent);
  REGISTER(UIGridListComponent);
  REGISTER(UIPercentGrid);
  REGISTER(UIReuseGridListComponent);
  REGISTER(UISector);
  REGISTER(UITableLayoutContentComponent);
  REGISTER(UITableListComponent);
  REGISTER(UIToggleGroup);
  REGISTER(UpdateParentGridOrTable);
#undef REGISTER
  // Written out because the macro would register the nested class as "UIToggleGroup::UI2Model".
  // The line after it registers a data asset, which is no component and so needs the other call.
  Engine::RegisterComponent<UIToggleGroup::UI2Model>("UI2Model");
  Engine::RegisterDataAsset<SkinPropertyBase>("SkinPropertyBase");
}

}  // namespace HotFix_Project
