// A template that has all parts which a window names, and no looks.
#pragma once

#include "engine/kit/DrawPanel.h"
#include "engine/kit/PartsOf.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/World.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

// Each binding becomes a child of "Widget" under its own name, so "Widget" has to be there before
// the loop. A component is added just where the binding tells a kind, and UIObject lists the part
// by name. The template is made with new, so the returned reference outlives the call.
inline Engine::Template& MakeBareTemplate(const std::string& name,
                                          std::span<const Engine::Binding> bindings) {
  using Engine::Object;
  Engine::World::Sleep sleep;
  Object& root = Object::Create(name);
  root.layer = Engine::interfaceLayer;
  root.Add<Engine::DrawPanel>();
  Engine::AddChild<Engine::Widget>(root, "Widget");
  auto& parts = root.Add<UIObject>();
  for (const Engine::Binding& binding : bindings) {
    Object& part = Object::Create(binding.name, root.FindChild("Widget"));
    if (binding.kind()) part.Add(*binding.kind());
    parts.singleDataList.push_back({binding.name, &part});
  }
  auto* made = new Engine::Template;
  made->name = name;
  made->original = &root;
  return *made;
}

}  // namespace HotFix_Project
