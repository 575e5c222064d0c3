/*
 * Lists the fields of the views' tables under the names that templates use for them, so a changed
 * name here no longer matches existing templates.
 */
#include "ui/legacy/ScriptViews.h"

namespace Legacy {

void ScriptViewSkin::Describe(Engine::Fields& fields) {
  fields("messageDisabled", disableListenerEvent);
  fields("singlePropList", singleDataList);
  fields("multiplePropList", multipleDataList);
}

void AdvancedScriptViewSkin::Describe(Engine::Fields& fields) {
  // Without this call the inherited flag and the two lists of parts would not be described.
  ScriptViewSkin::Describe(fields);
  fields("singleIntPropList", singleIntPropList);
  fields("singleFloatPropList", singleFloatPropList);
  fields("singleBoolPropList", singleBoolPropList);
  fields("singleStringPropList", singleStringPropList);
  fields("singleColorPropList", singleColorPropList);
}

}  // namespace Legacy
