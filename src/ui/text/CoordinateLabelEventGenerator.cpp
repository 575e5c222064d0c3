/*
 * Turns a tap on a label into an event with the coordinates that the label's text names, making
 * the label touchable first where it is not.
 */
#include "ui/text/CoordinateLabelEventGenerator.h"

#include "engine/kit/Touching.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

void CoordinateLabelEventGenerator::ProcessLabel() {
  if (!label) return;
  if (!label->object.Get<Engine::Touchable>()) Engine::MakeTouchable(*label);
  Engine::TouchEvents::Of(label->object).Click.Add({this, &CoordinateLabelEventGenerator::OnCoordinateClick});
}

void CoordinateLabelEventGenerator::OnCoordinateClick(Engine::Object&) {
  // The text is read at the tap, and without a place in it nothing is raised.
  if (std::optional<Place> place = TryGetCoordinateFromString(label ? label->Text() : ""))
    onCoordinateClick(place->coordinates);
}

void CoordinateLabelEventGenerator::Describe(Engine::Fields& fields) { fields("label", label); }

}  // namespace HotFix_Project
