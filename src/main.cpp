#include <cstdio>

#include "Code/Framework/core/Settings.h"
#include "Code/Framework/scene/GameInstance.h"
#include "boot/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/kit/Controls.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Style.h"
#include "engine/kit/UIRoot.h"
#include "engine/kit/Widget.h"
#include "engine/program/Program.h"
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

void ReadSettings(const ProgramOptions& options) {
  HotFix::Settings& settings = HotFix::TheSettings();
  settings.Read(options.content + "/streaming/settings.txt");
  if (!options.settings.empty()) settings.Read(options.settings);
  settings.Apply();
}

int Run(const ProgramOptions& options) {
  try {
    ReadSettings(options);
  } catch (const std::exception& mistake) {
    std::fprintf(stderr, "%s\n", mistake.what());
    return 2;
  }
  const bool isDeveloper = HotFix::TheSettings().terminal == HotFix::Settings::Terminal::Full;
  ShowLog(isDeveloper);
  // Whoever looks at a single page wants to hear what is wrong with it.
  if (!isDeveloper && !options.page.empty())
    LogWritten().Add([](LogKind kind, const std::string& line) {
      if (kind == LogKind::Error) std::fprintf(stderr, "error: %s\n", line.c_str());
    });
  return RunProgram(options, [&] {
    const Device& device = TheDevice();
    Tell(device.productName + " " + device.version + ". Your game is kept in " + device.dataFolder + ".");
    if (HotFix::TheSettings().screens == HotFix::Settings::Screens::Start && options.page.empty())
      Tell("This is the early game. ./run --world enters the world that a game server leads.");
    if (!isDeveloper)
      Tell("Something wrong? \"terminal: Full\" in content/streaming/settings.txt shows the log here.");
    HotFix_Project::RegisterGameTypes();
    ShowPage(options.page.empty() ? "Res/Scenes/Start" : options.page);
  });
}

}  // namespace

int main(int count, char** arguments) {
  int exitCode = 0;
  std::optional<ProgramOptions> options = ReadCommandLine(count, arguments, exitCode);
  if (!options) return exitCode;
  do {
    exitCode = Run(*options);
  } while (IsRestartWanted());
  return exitCode;
}
