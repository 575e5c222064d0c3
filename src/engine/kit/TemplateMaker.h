// Makes a plain template for a window that nobody has drawn yet. Names say what a part is there: buttons stand
// below, a closeButton in the corner, an okLabel on the okButton, a titleLabel on top.
#pragma once

#include "engine/kit/Bindings.h"

namespace Engine {

// A screen, a dialog in its middle, or a line of a list.
enum class TemplateShape : int32_t { Screen, Dialog, Row };
// `partsType` is TemplateParts or a class derived from it.
Template& MakeTemplate(const std::string& name, TemplateShape shape, std::span<const Binding> bindings,
                       const ComponentType& partsType = ComponentTypeOf<TemplateParts>());

// Where such a template puts a part.
enum class Place : int32_t { Body, Title, Close, List, Tabs, Actions, Within };
Place PlaceOf(const Binding& binding);

// How made templates show a kind of component that the kit does not know: turns an empty object into one,
// with a widget on it that tells its size.
using PartMaker = void (*)(Object& object, std::string_view caption);
void RegisterPartMaker(const ComponentType& kind, PartMaker maker, Place usual = Place::Body);

}  // namespace Engine
