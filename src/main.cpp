// The client as ./run starts it, with the pages of content/pages. Players get player.cpp.
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/scene/GameInstance.h"
#include "boot/Client.h"
#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/kit/Controls.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Style.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/scene/World.h"

using namespace Engine;

namespace {

// A scene, or a template on a root of its own: of content/pages, or by its full name. "gallery/texts" is the
// page "gallery", opened at its tab "texts"; a page without tabs is told what to show.
void ShowPage(const std::string& name) {
  size_t slash = name.find('/');
  if (slash != name.npos && Resources::Exists("pages/" + name.substr(0, slash))) {
    ShowPage(name.substr(0, slash));
    std::string part = name.substr(slash + 1);
    if (TabGroup* tabs = TheWorld().FindComponent<TabGroup>()) {
      if (!tabs->Select(part)) LogError("The page has no \"" + part + "\"");
    } else {
      TheWorld().SendMessage("Page", "Show", part);
    }
    return;
  }
  std::string path = Resources::Exists("pages/" + name) ? "pages/" + name : name;
  if (!Resources::Exists(path)) throw std::runtime_error("there is no page \"" + name + "\"");
  if (const auto* screen = dynamic_cast<const Template*>(Resources::LoadAny(path))) {
    Object& root = UIRoot::Create().object;
    Camera& camera = *root.Get<UIRoot>()->GetCamera();
    camera.clear = Camera::Clear::Color;  // there is no scene behind the page
    camera.background = Style::Current().colors.shade.WithAlpha(1);
    DrawPanel& effects = AddChild<DrawPanel>(root, "Effects");  // above everything, as in the game
    effects.SetDepth(1000);
    HotFix_Project::GameInstance::SetUIEffectLayer(&effects.object);
    screen->Instantiate(&root).SetLayerBelow(root.layer);
  } else {
    LoadScene(path);
  }
}

// Whoever looks at a single page wants to hear what is wrong with it.
void TellErrors() {
  if (HotFix::TheSettings().terminal == HotFix::Settings::Terminal::Full) return;  // which tells all
  LogWritten().Add([](LogKind kind, const std::string& line) {
    if (kind == LogKind::Error) std::fprintf(stderr, "error: %s\n", line.c_str());
  });
}

}  // namespace

int main(int count, char** arguments) {
  return HotFix_Project::RunClient(count, arguments, [](const std::string& page) {
    TellErrors();
    HotFix_Project::RegisterDemoTypes();
    ShowPage(page);
  });
}
