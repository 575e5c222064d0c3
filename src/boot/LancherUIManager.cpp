/*
 * Keeps one window object for each kind. The first Open makes it from its template under the layer
 * named in the table, later ones switch the same object on again, and Close only switches it off.
 * A window that was added from the scene counts as known, so Open loads no template for it.
 */
#include "boot/LancherUIManager.h"

#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/kit/Widget.h"

namespace HotFix {

using Engine::Object;

namespace {

constexpr const char *topLayer = "UIContainer/UI Root/PopLayer", *bottomLayer = "UIContainer/UI Root/UILayer";

struct PreWindow {
  const char *name, *path, *layer;
};
// Of uses the enum's value as the index, so the rows must keep the order of EnumPreWindow:
// NetError is 4 and finds the fifth row.
constexpr PreWindow preWindows[] = {
    {"Logo", "Res/UI/Window/LogoWindowPre", topLayer},
    {"Loading", "Res/UI/Window/Panel_Loading", topLayer},
    {"Before_game", "Res/UI/Window/Panel_Notice", bottomLayer},
    {"PhoneType_Filter", "Res/UI/Window/Panel_FirstNotice", topLayer},
    {"NetError", "Res/UI/Window/Panel_ErrorNetwork", topLayer},
    {"Update", "Res/UI/Window/Panel_UpDataNotice", topLayer},
};
const PreWindow& Of(EnumPreWindow kind) { return preWindows[static_cast<int32_t>(kind)]; }

Object& LoadWindow(const PreWindow& window) {
  auto* original = Engine::Resources::Load<Engine::Template>(window.path);
  if (!original) throw std::runtime_error(std::string("在Resource中未能成功加载") + window.path);
  Object* layer = Object::FindInScene(window.layer);
  if (!layer) throw std::runtime_error(std::string("获取") + window.layer + "信息失败");
  Object& made = original->Instantiate(layer);
  if (auto* rect = made.Get<Engine::UIRect>()) rect->SetAnchor(layer);
  return made;
}

}  // namespace

Object& LancherUIManager::Open(EnumPreWindow kind) {
  if (!Knows(kind)) AddWindow(kind, LoadWindow(Of(kind)));
  Object& window = *opendWindow.Get(kind);
  window.SetActive(true);
  return window;
}

void LancherUIManager::Close(EnumPreWindow kind) {
  if (Object* window = opendWindow.Get(kind)) return window->SetActive(false);
  Engine::LogWarning(std::string("尝试关闭一个从未打开的面板！") + Of(kind).name);
}

void LancherUIManager::Dispose() {
  // Emptied before the sweep, so that this list no longer refers to the windows when unused
  // resources are looked for.
  opendWindow.Clear();
  Engine::Resources::Sweep();
  Singl::Dispose();
}

}  // namespace HotFix
