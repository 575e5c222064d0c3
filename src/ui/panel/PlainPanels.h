// Templates for the screens that nobody has drawn yet, made from their windows' parts.
#pragma once

#include "engine/kit/Bindings.h"
#include "ui/panel/UIPanelData.h"

namespace HotFix_Project {

// Lets the panel's template be made while there is no other.
void ProvidePlainPanel(const UIPanelData& panel, std::span<const Engine::Binding> bindings);
// The same for a panel inside another one, whose template has no place for it. None if that can't be made.
Engine::Object* AddPlainPlace(Engine::Object& parent, const UIPanelData& panel);

}  // namespace HotFix_Project
