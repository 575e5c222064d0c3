#include "engine/assets/Resources.h"
#include "engine/device/Program.h"

using namespace Engine;

int main(int count, char** arguments) {
  int exitCode = 0;
  std::optional<ProgramOptions> options = ReadCommandLine(count, arguments, exitCode);
  if (!options) return exitCode;
  return RunProgram(
      *options, [&] { LoadScene(options->page.empty() ? "Res/Scenes/Start" : "pages/" + options->page); });
}
