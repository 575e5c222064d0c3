#include "ui/panel/PlainPanels.h"

#include "engine/assets/Resources.h"
#include "engine/kit/Containers.h"
#include "engine/kit/PartsOf.h"
#include "engine/kit/TemplateMaker.h"
#include "engine/kit/Widget.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

using Engine::Binding, Engine::Object, Engine::Place;

void ProvidePlainPanel(const UIPanelData& panel, std::span<const Binding> bindings) {
  std::string path = panel.AssetPath();
  // Without its ending: "UI/Shop.prefab" becomes "UI/Shop", and the template is named "Shop".
  path = path.substr(0, path.rfind('.'));
  std::vector<Binding> parts(bindings.begin(), bindings.end());
  bool isInside = panel.parentPanelID != 0;  // it lies on its parent's window
  auto shape = isInside ? Engine::TemplateShape::Row : Engine::TemplateShape::Screen;
  // There has to be a way out.
  struct WayOut {
    Engine::Ref<Object> returnBtn;
  };
  if (!isInside && std::ranges::find(parts, Place::Close, Engine::PlaceOf) == parts.end())
    parts.push_back(Engine::PartsOf<WayOut>[0]);
  // The maker runs later, so it captures copies; the span's bindings may be gone by then.
  Engine::Resources::Provide("template", path, [=]() -> Engine::Asset& {
    return Engine::MakeTemplate(path.substr(path.rfind('/') + 1), shape, parts,
                                Engine::ComponentTypeOf<UIObject>());
  });
}

Object* AddPlainPlace(Object& parent, const UIPanelData& panel) {
  const auto* plain = Engine::Resources::Load<Engine::Template>(panel.AssetPath());
  if (!plain) return nullptr;
  std::string_view path = panel.panelPath;
  Object* around = &parent;
  // Goes down the path and creates the steps that are missing. For "Right/Shop" it finds or makes
  // "Right", and what is left, "Shop", names the copy.
  for (size_t end; (end = path.find('/')) != path.npos; path.remove_prefix(end + 1)) {
    std::string name(path.substr(0, end));
    Object* next = around->FindChild(name);
    around = next ? next : &Object::Create(name, around);
  }
  Object& made = plain->Instantiate(around);
  made.name = path;
  made.SetLayerBelow(parent.layer);
  constexpr int32_t width = 860;  // two side by side
  made.Get<Engine::Flow>()->fillsView = false;
  made.Get<Engine::Widget>()->SetWidth(width);
  // The path says where on the screen it belongs.
  auto way = [&](const char* forward, const char* back) {
    std::string_view whole = panel.panelPath;
    return whole.find(forward) != whole.npos ? 1.0f : whole.find(back) != whole.npos ? -1.0f : 0.0f;
  };
  // "RightTop/Shop" lands at 450, 360 and "Left/Shop" at -450, 0. Two neighbours are 900 apart and
  // 860 wide, which leaves 40 between them.
  made.SetLocalPosition({450 * way("Right", "Left"), 360 * way("Top", "Bottom"), 0});
  return &made;
}

}  // namespace HotFix_Project
