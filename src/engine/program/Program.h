// The program around the frame loop: the command line, the window where there is a display, the pace of the
// frames, and an orderly end.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

struct ProgramOptions {
  struct Tap {
    int64_t frame;
    Vector2 place;  // pixels of the picture, from its left upper corner
  };

  bool headless = false;
  int64_t frames = -1;  // after which it ends; negative: when it is told to
  std::string picture;  // a PNG file for the last frame
  std::vector<Tap> taps;
  std::string content;
  std::string page;      // shown instead of the game
  std::string settings;  // a file of the game's
  int32_t width = 1920, height = 1080;
  bool isSizeAsked = false;
};

// Most of the options are for developers only.
enum class Audience { Players, Developers };

// Prints the options or what is wrong with the command line, and gives none, when there is nothing to run.
std::optional<ProgramOptions> ReadCommandLine(int count, char** arguments, Audience audience, int& exitCode);

// Runs frames until the end and gives the exit code. `start` fills the scene before the first one; if it
// throws, there is none.
int RunProgram(const ProgramOptions& options, const std::function<void()>& start);

// Has it end in order, and begin again by what it has stored. Whoever runs it asks whether that is wanted,
// once.
void RestartProgram();
bool IsRestartWanted();

// The signals that end a program, but not those of a terminal that goes when nohup has started it.
void HearStop(void (*handler)(int signal));

}  // namespace Engine
