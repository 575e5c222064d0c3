#include "tools/standins/KeptWorld.h"

#include <cstring>
#include <thread>

#include "engine/base/Files.h"

namespace StandIns {

using Engine::Json;

namespace {

constexpr int32_t version = 1;  // of the file; another one is not understood

}  // namespace

KeptWorld::KeptWorld(GameServer& server, std::filesystem::path path, const Json& beginning, Tell tell)
    : server(server), file(std::move(path)), tell(std::move(tell)) {
  if (!file.empty() && !Lock()) {
    this->tell("Another game is going on in this world. This one begins anew, and ends with its server.");
    file.clear();
  }
  if (!file.empty()) world = Read();
  if (!world) world = std::make_unique<World>(server, beginning);
  if (!file.empty()) world->onChange = [this] { WriteSoon(); };
}

KeptWorld::~KeptWorld() {
  server.End();
  if (!file.empty()) Write();
}

// The last server may still be writing.
bool KeptWorld::Lock() {
  constexpr int32_t tries = 20;
  for (int32_t i = 0; i < tries; i++) {
    lock = std::make_unique<Engine::FileLock>(file.string() + ".lock", Engine::FileLock::Patience::Asks);
    if (!lock->IsTaken()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  return false;
}

std::unique_ptr<World> KeptWorld::Read() const {
  Engine::RemoveLeftovers(file);
  const auto text = Engine::ReadFile(file);
  if (!text && errno == ENOENT) return nullptr;
  std::string trouble = text ? "it is of another version" : std::strerror(errno);
  try {
    const Json kept = text ? Json::Parse(Engine::AsText(*text)) : Json();
    if (kept["version"].AsInt() == version) return std::make_unique<World>(server, kept);
  } catch (const std::exception& exception) {
    trouble = exception.what();
  }
  const std::string aside = file.string() + ".old";
  std::error_code error;
  std::filesystem::rename(file, aside, error);
  tell("The world can't go on where it was left: " + trouble + ".\nIt begins anew. What there was is now " +
       aside);
  return nullptr;
}

void KeptWorld::WriteSoon() {
  constexpr double delay = 3;  // seconds
  if (std::exchange(isToWrite, true)) return;
  server.Later(delay, [this] { Write(); });
}

void KeptWorld::Write() {
  isToWrite = false;
  Json now = world->Now();
  now.Set("version", version);
  const bool isWritten = Engine::ReplaceFile(file, now.Write());
  if (!isWritten && !hasFailed)
    tell("The world can't be kept in " + file.string() + ": " + std::strerror(errno));
  hasFailed = !isWritten;
}

}  // namespace StandIns
