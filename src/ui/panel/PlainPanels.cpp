// Templates for the screens that nobody has drawn yet.
#include <set>

#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "ui/panel/BaseUIPanel.h"

namespace HotFix_Project {

using Engine::Binding, Engine::Place;

void ProvidePlainPanel(const UIPanelData& panel, Engine::TemplateShape shape,
                       std::span<const Binding> bindings) {
  if (panel.parentPanelID) return;  // its parent's template holds it
  std::string path = panel.AssetPath();
  path.resize(path.rfind('.'));
  std::vector<Binding> parts(bindings.begin(), bindings.end());
  // There has to be a way out.
  if (std::ranges::find(parts, Place::Close, &Binding::place) == parts.end())
    parts.push_back(Engine::Bind<&BasePanelShowWindow::returnBtn>("returnBtn", -1, Place::Close));
  Engine::Resources::Provide("template", path, [=]() -> Engine::Asset& {
    return Engine::MakeTemplate(path.substr(path.rfind('/') + 1), shape, parts,
                                Engine::ComponentTypeOf<UIObject>());
  });
}

}  // namespace HotFix_Project
