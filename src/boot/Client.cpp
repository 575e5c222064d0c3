/*
 * Turns the command line into options, then runs the program in rounds until no restart is wanted.
 * RunClient parses the options once and hands the same ones to each round. Run reads the settings
 * anew at the start of a round, so a restart picks up changed files.
 */
#include "boot/Client.h"

#include <cstdio>

#include "Code/Framework/core/Settings.h"
#include "boot/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/program/Program.h"

namespace HotFix_Project {

namespace {

using Engine::ProgramOptions, Engine::Tell;

void ReadSettings(const ProgramOptions& options) {
  HotFix::Settings& settings = HotFix::TheSettings();
  settings.Read(options.content + "/streaming/settings.txt");
  // Read after the file in the content folder, and before the single Apply, which thus comes when
  // both are in.
  if (!options.settings.empty()) settings.Read(options.settings);
  settings.Apply();
}

int Run(const ProgramOptions& options, void (*showPage)(const std::string& name)) {
  try {
    ReadSettings(options);
  } catch (const std::exception& mistake) {
    std::fprintf(stderr, "%s\n", mistake.what());
    // A mistake in the settings ends the round with 2, before the engine is started.
    return 2;
  }
  Engine::ShowLog(HotFix::TheSettings().terminal == HotFix::Settings::Terminal::Full);
  return Engine::RunProgram(options, [&] {
    const Engine::Device& device = Engine::TheDevice();
    Tell(device.productName + " " + device.version + ". Your game is kept in " + device.dataFolder + ".");
    // A page replaces the game: neither its types nor its first scene are loaded.
    if (!options.page.empty()) return showPage(options.page);
    RegisterGameTypes();
    if (!Engine::LoadScene("Res/Scenes/Start")) throw std::runtime_error("its first scene is missing");
  });
}

}  // namespace

int RunClient(int count, char** arguments, void (*showPage)(const std::string& name)) {
  using Engine::Audience;
  int exitCode = 0;
  const std::optional<ProgramOptions> options = Engine::ReadCommandLine(
      count, arguments, showPage ? Audience::Developers : Audience::Players, exitCode);
  if (!options) return exitCode;
  do {
    exitCode = Run(*options, showPage);
  } while (Engine::IsRestartWanted());
  return exitCode;
}

}  // namespace HotFix_Project
