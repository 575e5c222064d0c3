// Starts both stand-in servers, until it is told to end.
#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tools/standins/Script.h"

namespace {

constexpr const char* help =
    R"(Game server and gateway to develop against, on this machine's loopback address.

  --folder DIR          where the gateway keeps its keys; needed
  --game-port N         20001
  --gateway-port N      20002
  --script FILE.json    what they answer, push, delay, cut and spoil; see tools/standins/Script.h
)";

volatile std::sig_atomic_t ended = 0;

struct Options {
  std::string folder, script;
  int32_t gamePort = 20001, gatewayPort = 20002;

  bool Take(std::string_view name, const std::string& value) {
    if (name == "--folder") return !(folder = value).empty();
    if (name == "--script") return !(script = value).empty();
    int32_t* port = name == "--game-port" ? &gamePort : name == "--gateway-port" ? &gatewayPort : nullptr;
    auto number = Engine::ParseInt32(value);
    if (!port || !number || *number < 0 || *number > 0xFFFF) return false;
    *port = *number;
    return true;
  }
};

Engine::Json Read(const std::string& file) {
  if (file.empty()) return nullptr;
  auto text = Engine::ReadFile(file);
  if (!text) throw std::runtime_error("there is no script " + file);
  return Engine::Json::Parse(Engine::AsText(*text));
}

}  // namespace

int main(int count, char** arguments) {
  Options options;
  bool isRight = count % 2 == 1;
  for (int i = 1; isRight && i < count; i += 2) isRight = options.Take(arguments[i], arguments[i + 1]);
  if (!isRight || options.folder.empty()) {
    std::fputs(help, stderr);
    return 2;
  }
  try {
    StandIns::GameServer gameServer(options.gamePort);
    StandIns::Gateway gateway(options.folder, options.gatewayPort);
    StandIns::Script script(Read(options.script), gameServer, gateway);
    std::printf(
        "Game server on 127.0.0.1:%d, gateway on 127.0.0.1:%d, its public key in %s/gateway-public.xml\n",
        gameServer.Port(), gateway.Port(), options.folder.c_str());
    std::fflush(stdout);
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { ended = 1; });
    while (!ended) {
      script.PushWhatIsDue();
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    return 0;
  } catch (const std::exception& exception) {
    std::fprintf(stderr, "The servers cannot run: %s\n", exception.what());
    return 1;
  }
}
