#include "engine/program/Program.h"

#include <SDL.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <thread>

#include "engine/assets/Resources.h"
#include "engine/audio/Audio.h"
#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/FileLock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/PrivateFolder.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/program/Memory.h"
#include "engine/program/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr double frameLength = 1.0 / 60;  // without a window
// Who has only looked on for a while sees flags, smoke and armies on their way. They look the same with half
// as many frames, which a battery feels.
constexpr double calmAfter = 10;
constexpr double memoryEvery = 5;

volatile std::sig_atomic_t stopAsked = 0;
bool isRestartWanted = false;  // outlives everything else of a run

struct Option {
  const char* name;
  const char* value;  // none: it is a switch
  const char* help;
  bool (*read)(ProgramOptions& options, std::string_view value);
  bool isForPlayers = false;
};

constexpr Option knownOptions[] = {
    {"--headless", nullptr, "run without a window",
     [](ProgramOptions& options, std::string_view) { return options.headless = true; }},
    {"--frames", "N", "stop after N frames",
     [](ProgramOptions& options, std::string_view value) {
       options.frames = ParseInt64(value).value_or(-1);
       return options.frames >= 0;
     }},
    {"--picture", "FILE.png", "write the last frame",
     [](ProgramOptions& options, std::string_view value) { return !(options.picture = value).empty(); }},
    {"--tap", "FRAME:X,Y", "touch this pixel of the picture in that frame; may be given several times",
     [](ProgramOptions& options, std::string_view value) {
       std::vector<std::string> parts = Split(value, ":,");
       if (parts.size() != 3) return false;
       auto frame = ParseInt64(parts[0]), x = ParseInt64(parts[1]), y = ParseInt64(parts[2]);
       if (frame && x && y) options.taps.push_back({*frame, Vector2(*x, *y)});
       return frame && x && y;
     }},
    {"--content", "DIR", "the folder that the content build wrote, if not beside the program",
     [](ProgramOptions& options, std::string_view value) {
       if (value.empty()) return false;
       options.content = std::filesystem::absolute(value).string();  // addresses are made from it
       return true;
     }},
    {"--page", "NAME", "show a page of content/pages instead of the game",
     [](ProgramOptions& options, std::string_view value) { return !(options.page = value).empty(); }},
    {"--settings", "FILE", "a file of settings that hold instead of the game's own",
     [](ProgramOptions& options, std::string_view value) { return !(options.settings = value).empty(); },
     true},
    {"--size", "WxH", "size of the window in pixels, 1920x1080 when not given",
     [](ProgramOptions& options, std::string_view value) {
       std::vector<std::string> sides = Split(value, "x");
       if (sides.size() != 2) return false;
       options.width = ParseInt32(sides[0]).value_or(0);
       options.height = ParseInt32(sides[1]).value_or(0);
       options.isSizeAsked = true;
       return options.width > 0 && options.height > 0 && options.width <= 8192 && options.height <= 8192;
     },
     true},
};

bool IsFor(Audience audience, const Option& option) {
  return audience == Audience::Developers || option.isForPlayers;
}

void PrintHelp(const char* program, Audience audience) {
  std::printf("Usage: %s [options]\n", program);
  for (const Option& option : knownOptions) {
    if (!IsFor(audience, option)) continue;
    std::string name = std::string(option.name) + (option.value ? " " + std::string(option.value) : "");
    std::printf("  %-20s %s\n", name.c_str(), option.help);
  }
}

bool WritePicture(const std::string& path) {
  std::vector<uint8_t> png = TheScreen().TakePicture().EncodePng();
  if (ReplaceFile(path, png)) return true;
  Tell("The picture cannot be written to " + path);
  return false;
}

// A box is as wide as its longest line.
std::string InLines(std::string text) {
  constexpr size_t longest = 80;
  for (size_t start = 0; text.size() - start > longest;) {
    size_t end = text.rfind(' ', start + longest);
    if (end == text.npos || end < start) end = text.find(' ', start);  // a long path
    if (end == text.npos) break;
    text[end] = '\n';
    start = end + 1;
  }
  return text;
}

// Whoever started it by a click sees no terminal. A system that ends the program waits for no touch, and nothing is
// left to be saved while he reads.
void Complain(const ProgramOptions& options, const std::string& text) {
  Tell(text);
  HearStop(SIG_DFL);
  if (options.headless || stopAsked) return;
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, TheDevice().productName.c_str(), InLines(text).c_str(),
                           nullptr);
}

// Two programs would each write what the other one doesn't know. A page that is only looked at may stand
// beside the game, and keeps nothing.
bool OpenPreferences(const ProgramOptions& options, const FileLock& lock) {
  const std::string file = TheDevice().dataFolder + "/preferences";
  try {
    if (!lock.IsTaken()) {
      ThePreferences().Open(file);
    } else if (options.page.empty()) {
      Complain(options, TheDevice().productName + " is open already.");
      return false;
    } else {
      Tell("The game is open, too: what this page changes is not kept.");
      ThePreferences().Read(file);
    }
    return true;
  } catch (const std::runtime_error& problem) {
    const bool isForeign = access(file.c_str(), R_OK) != 0 && errno == EACCES;
    Complain(options,
             std::string("Your game can't be read at the moment, and nothing has been changed. ") +
                 (isForeign ? "Its file belongs to another user of this machine, who has to give it back. "
                            : "Please start it again. ") +
                 problem.what());
    return false;
  }
}

// A finger stays down for a moment, so that what it holds can be seen.
void Touch(const std::vector<ProgramOptions::Tap>& taps, int64_t frame) {
  constexpr int64_t held = 6;
  for (const ProgramOptions::Tap& tap : taps) {
    if (tap.frame == frame) Input().Press(TheDevice().PixelFromTop(tap.place.x, tap.place.y));
    if (tap.frame + held == frame) Input().Release();
  }
}

// Beside a display the game has a window or ends: nobody would find what he doesn't see, and it would keep him from
// the next start.
void OpenWindow(const ProgramOptions& options) {
  if (!HasDisplay()) return Tell("Running without a window, until Ctrl+C: There is no display");
  TheScreen().OpenWindow(TheDevice().productName, options.isSizeAsked);
  try {
    OpenSoundDevice();
  } catch (const std::exception& problem) {
    Tell(std::string("Running silently: ") + problem.what());
  }
}

// Waits between frames.
class Pace {
 public:
  explicit Pace(const Window* window) : window(window) {}

  void AwaitNextFrame() {
    const bool isCalm = window && window->IdleTime() > calmAfter && TheScreen().StillTime() > calmAfter;
    const double length = window ? Window::FrameLength(TheScreen().RefreshRate(), isCalm) : frameLength;
    next = std::max(next + length, MachineSeconds());  // a late frame does not hurry the ones after it
    if (!isCalm) return std::this_thread::sleep_for(std::chrono::duration<double>(next - MachineSeconds()));
    Window::Rest(next - MachineSeconds());
    next = std::min(next, MachineSeconds());  // a touch is answered at once
  }

 private:
  const Window* window;
  double next = MachineSeconds();
};

// Where the processor draws, the driver never gives up a picture for a display that has gone, and the next start would
// find the game open. So the system ends a program whose main thread works on one frame for so many seconds. Sleep
// doesn't count, nor do other threads: where nobody looks, a picture may wait for hours while the music plays.
void LimitFrame() {
  static const timer_t timer = [] {
    sigevent end{};
    end.sigev_notify = SIGEV_SIGNAL;
    end.sigev_signo = SIGPROF;
    timer_t created{};
    timer_create(CLOCK_THREAD_CPUTIME_ID, &end, &created);
    return created;
  }();
  constexpr itimerspec mostWork{{0, 0}, {20, 0}};
  timer_settime(timer, 0, &mostWork, nullptr);
}

// Without them, what is meant for the terminal would go into the first file or connection that takes their numbers.
void OpenStandardStreams() {
  for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
    if (fcntl(stream, F_GETFD) < 0) open("/dev/null", O_RDWR);  // takes the lowest free number
}

void RunFrames(int64_t count, const std::vector<ProgramOptions::Tap>& taps) {
  std::optional<Window> window;
  if (TheScreen().HasWindow()) window.emplace();
  Pace pace(window ? &*window : nullptr);
  double nextMemory = MachineSeconds() + memoryEvery;
  for (int64_t frame = 0; frame != count && !Loop().IsQuitting() && !stopAsked; frame++) {
    if (window) LimitFrame();
    if (window) window->Update();
    Touch(taps, frame);
    Loop().RunFrame();
    if (MachineSeconds() > nextMemory) {
      nextMemory = MachineSeconds() + memoryEvery;
      RunInBackground(GiveUnusedMemoryBack);
    }
    pace.AwaitNextFrame();
  }
}

}  // namespace

std::optional<ProgramOptions> ReadCommandLine(int count, char** arguments, Audience audience, int& exitCode) {
  ProgramOptions options;
  exitCode = 0;
  for (int i = 1; i < count; i++) {
    std::string_view name = arguments[i];
    if (name == "--help") {
      PrintHelp(arguments[0], audience);
      return std::nullopt;
    }
    exitCode = 2;
    auto known = std::ranges::find(knownOptions, name, &Option::name);
    if (known == std::end(knownOptions) || !IsFor(audience, *known)) {
      std::fprintf(stderr, "Unknown option %s; --help lists them\n", arguments[i]);
      return std::nullopt;
    }
    const char* value = "";
    if (known->value) value = i + 1 < count ? arguments[++i] : "";
    if (!known->read(options, value)) {
      std::fprintf(stderr, "%s needs %s, not \"%s\"\n", known->name, known->value, value);
      return std::nullopt;
    }
    exitCode = 0;
  }
  // The build puts it beside the program, wherever that was called from.
  if (options.content.empty()) {
    char* folder = SDL_GetBasePath();
    options.content = std::string(folder ? folder : "./") + "content";
    SDL_free(folder);
  }
  return options;
}

void RestartProgram() {
  isRestartWanted = true;
  Loop().Quit();
}
bool IsRestartWanted() { return std::exchange(isRestartWanted, false) && !stopAsked; }

void HearStop(void (*handler)(int signal)) {
  std::signal(SIGINT, handler);
  std::signal(SIGTERM, handler);
  if (std::signal(SIGHUP, handler) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

int RunProgram(const ProgramOptions& options, const std::function<void()>& start) {
  OpenStandardStreams();
  KeepLargeThingsApart();
  GiveDriverAThread();
  HearStop([](int) {
    stopAsked = 1;
    alarm(60);  // for the orderly end, on a disk that takes its time
  });
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  Device& device = TheDevice();
  device.ReadFacts();
  // What lies there opens the player's account.
  umask(077);
  for (const std::string& folder : {device.dataFolder, device.externalFolder}) KeepPrivate(folder);
  using Patience = FileLock::Patience;
  const FileLock lock(device.dataFolder + "/lock",
                      options.page.empty() ? Patience::WaitsAMoment : Patience::Asks);
  if (!OpenPreferences(options, lock)) return 1;
  device.screenWidth = options.width;
  device.screenHeight = options.height;
  device.antiAliasing = 4;
  device.shadowResolution = 1;
  if (!options.content.empty()) {
    device.streamingFolder = options.content + "/streaming";
    Resources::SetFolder(options.content);
  }
  bool worked = false;
  try {
    if (!options.headless) OpenWindow(options);
    start();
    worked = true;
  } catch (const std::exception& problem) {
    Complain(options, std::string("The client cannot start: ") + problem.what());
  }
  // Without a beginning there is nothing to wait for.
  if (worked) RunFrames(options.frames, options.taps);
  if (worked && !options.picture.empty()) worked = WritePicture(options.picture);
  // A system that shuts down stops the display, too, and whoever speaks to it then is ended before he has saved.
  if (TheScreen().HasWindow() && !isRestartWanted && !stopAsked) Window::Hide();
  Loop().TellQuit();
  if (!lock.IsTaken() && !ThePreferences().SaveNow())
    Complain(options, "The last of what you did could not be saved in " + device.dataFolder + ".");
  ResetGlobals();
  return worked ? 0 : 1;
}

}  // namespace Engine
