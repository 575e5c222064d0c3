// Screens that nobody has drawn, as they are made from their parts: plain/notice, plain/settings,
// plain/alliance, plain/army, plain/bag and plain/offer.
#pragma once

#include <span>
#include <string>

#include "engine/kit/TemplateMaker.h"

namespace HotFix_Project {

struct PlainScreen {
  std::string name;
  Engine::TemplateShape shape;
  std::span<const Engine::Binding> bindings;
};

std::span<const PlainScreen> PlainScreens();
void ProvidePlainScreens();

}  // namespace HotFix_Project
