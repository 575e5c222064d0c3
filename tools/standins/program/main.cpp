// Starts the stand-in servers, until it is told to end.
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "Code/Framework/core/Settings.h"
#include "Code/Framework/texts/Localization.h"
#include "config/MetaManager.h"
#include "demo/LocalResources.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/program/Program.h"
#include "tools/standins/Accounts.h"
#include "tools/standins/KeptWorld.h"
#include "tools/standins/Platform.h"
#include "tools/standins/Script.h"

namespace {

constexpr const char* help =
    R"(The servers that the client talks to, to develop against, on this machine's loopback address.

  --folder DIR          where they keep their keys and accounts; needed
  --settings FILE       the client's settings, which name the key that the game server has too
  --for-client FILE     is written: settings by which a client finds these servers
  --end-with PID        end when that process does
  --game-port N         20001; 0 for any that is free
  --gateway-port N      20002; 0 likewise
  --platform-port N     20003; 0 likewise
  --plugins DIR         the client's plugins, if it is to have any
  --content DIR         the client's content: with it the game server has a world, and a player in it
  --world NAME          which of the content's pages/panel/*.json, or another file; "world" when not given
  --keep FILE           where that world is kept, to go on from there the next time; else it begins anew at each start
  --script FILE.json    what they answer, push, delay, cut and spoil; see tools/standins/Script.h
)";

// Of a type that may be written from within a signal handler; the loop in main reads it.
volatile std::sig_atomic_t ended = 0;

struct Options {
  std::string folder, settings, forClient, script, plugins, content, keep, world = "world";
  int32_t gamePort = 20001, gatewayPort = 20002, platformPort = 20003, endWith = 0;

  // False for an unknown name, an empty text or a number out of range, upon which main shows the
  // help.
  bool Take(std::string_view name, const std::string& value) {
    if (name == "--folder") return !(folder = value).empty();
    if (name == "--settings") return !(settings = value).empty();
    if (name == "--for-client") return !(forClient = value).empty();
    if (name == "--script") return !(script = value).empty();
    if (name == "--content") return !(content = value).empty();
    if (name == "--world") return !(world = value).empty();
    if (name == "--keep") return !(keep = value).empty();
    if (name == "--plugins") return !(plugins = value).empty();
    int32_t* setting = name == "--game-port"       ? &gamePort
                       : name == "--gateway-port"  ? &gatewayPort
                       : name == "--platform-port" ? &platformPort
                       : name == "--end-with"      ? &endWith
                                                   : nullptr;
    // Ports end at 65535, process numbers don't: 70000 is refused for "--game-port" and taken for
    // "--end-with".
    auto number = Engine::ParseInt32(value);
    if (!setting || !number || *number < 0 || (setting != &endWith && *number > 0xFFFF)) return false;
    *setting = *number;
    return true;
  }
};

std::string TextOf(const std::string& file) {
  auto text = Engine::ReadFile(file);
  if (!text) throw std::runtime_error("there is no script " + file);
  return std::string(Engine::AsText(*text));
}
// No file name gives an empty value instead of an error, so that a start without a script works. A
// name that can't be read throws.
Engine::Json Read(const std::string& file) {
  return file.empty() ? Engine::Json() : Engine::Json::Parse(TextOf(file));
}

// Moves the file's times by what has passed since its "now": with a "now" of 1000000 and a clock
// at 1600000 they move by 600000 milliseconds. A "now" of 0 leaves them as they are.
Engine::Json ReadWorld(const std::string& file) {
  const std::string text = TextOf(file);
  const int64_t then = Engine::Json::Parse(text)["now"].AsInt64();
  return StandIns::WithTimesMoved(text, then ? Engine::Time().UtcMilliseconds() - then : 0);
}

void Tell(const std::string& trouble) { std::fprintf(stderr, "%s\n", trouble.c_str()); }

// Signal 0 is not delivered, it only asks whether the process is there. Process 0 stands for
// nobody to wait for.
bool IsRunning(int32_t process) { return process == 0 || kill(process, 0) == 0; }

// What the server's rules read is in the client's tables.
std::unique_ptr<StandIns::KeptWorld> OpenWorld(const Options& options, StandIns::GameServer& server) {
  if (options.content.empty()) return nullptr;
  Engine::Resources::SetFolder(options.content);
  HotFix_Project::UseLocalResources();
  HotFix_Project::LocalizationManager::Init();
  HotFix_Project::MetaManager::Init("Config");
  // "world" becomes pages/panel/world.json in the content folder, while a name that ends with
  // ".json" is used as a path as it stands. The words and answers come from the content folder in
  // both cases.
  const bool isFile = options.world.ends_with(".json");
  const std::string worlds = options.content + "/pages/panel/";
  auto kept = std::make_unique<StandIns::KeptWorld>(
      server, options.keep, ReadWorld(isFile ? options.world : worlds + options.world + ".json"), &Tell);
  kept->world->words = Read(worlds + "words.json");
  kept->world->answers = Read(worlds + "answers.json");
  kept->world->lives = true;
  kept->world->GoOn();
  return kept;
}

// Called before the game server is made, because the settings name the key that it shares with the
// client.
void UseKeysOf(const std::string& settings) {
  if (settings.empty()) return;
  HotFix::TheSettings().Read(settings);
  HotFix::TheSettings().Apply();
  Engine::ShowLog(HotFix::TheSettings().terminal == HotFix::Settings::Terminal::Full);
}

}  // namespace

int main(int count, char** arguments) {
  Options options;
  // The program's name and pairs make an odd count: two options give 5. Checking this first means
  // that arguments[i + 1] exists for each name in the loop.
  bool isRight = count % 2 == 1;
  for (int i = 1; isRight && i < count; i += 2) isRight = options.Take(arguments[i], arguments[i + 1]);
  if (!isRight || options.folder.empty()) {
    std::fputs(help, stderr);
    return 2;
  }
  try {
    UseKeysOf(options.settings);
    StandIns::GameServer gameServer(options.gamePort);
    StandIns::Gateway gateway(options.folder, options.gatewayPort);
    StandIns::Accounts accounts(gateway, std::filesystem::path(options.folder) / "accounts.json");
    StandIns::Platform platform(options.folder, Engine::Format("127.0.0.1:{0}", {gateway.Port()}),
                                options.platformPort);
    // Declared after the game server that it refers to, and so destroyed before it.
    std::unique_ptr<StandIns::KeptWorld> world = OpenWorld(options, gameServer);
    StandIns::Script script(Read(options.script), gameServer, gateway);
    // The ports are asked of the servers and not of the options, where 0 means any free one.
    std::string settings =
        Engine::Format("gameServer: 127.0.0.1:{0}\ngateway: 127.0.0.1:{1}\ngatewayPublicKey: {2}\n",
                       {gameServer.Port(), gateway.Port(), gateway.PublicKey()}) +
        platform.Settings() +
        "developerServer: 127.0.0.1\ndeveloperServerA: 127.0.0.2\ndeveloperServerC: 127.0.0.3\n"
        "developerServerD: 127.0.0.4\n";
    if (!options.plugins.empty()) settings += "plugins: " + options.plugins + "\n";
    // Written once the servers stand, so that whoever waits for this file can connect as soon as
    // it appears.
    if (!options.forClient.empty() && !Engine::ReplaceFile(options.forClient, settings))
      throw std::runtime_error("nothing can be written to " + options.forClient);
    std::printf("On 127.0.0.1: game server %d, gateway %d, platform %d\n", gameServer.Port(), gateway.Port(),
                platform.Port());
    // Output into a pipe is buffered; without this a program that waits for the line would not see
    // it.
    std::fflush(stdout);
    Engine::HearStop([](int) { ended = 1; });
    // Looks twenty times a second, so a push or the end may come some 50 milliseconds late.
    while (!ended && IsRunning(options.endWith)) {
      script.PushWhatIsDue();
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    // Taken away so that no client goes looking for servers that have ended.
    if (!options.forClient.empty()) std::filesystem::remove(options.forClient);
    return 0;
  } catch (const std::exception& exception) {
    std::fprintf(stderr, "The servers cannot run: %s\n", exception.what());
    return 1;
  }
}
