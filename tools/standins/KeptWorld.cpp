/*
 * Keeps a game world in a file from one run to the next. The constructor locks the file and reads
 * the world, or begins a new one; from then on a change leads to a write a little later, and the
 * destructor writes once more. Without a path, or when another game holds the lock, nothing is
 * read or written.
 */
#include "tools/standins/KeptWorld.h"

#include <algorithm>
#include <cstring>

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace StandIns {

using Engine::Json;

namespace {

constexpr int32_t version = 1;  // of the file; another one is not understood

}  // namespace

// Moves each run of exactly 13 digits, the length of today's times in milliseconds, and copies the
// rest. With -5000, 1700000000000 becomes 1699999995000, while a number of 12 digits stays.
Json WithTimesMoved(std::string_view world, int64_t milliseconds) {
  constexpr size_t digits = 13;
  std::string moved;
  for (size_t i = 0; i < world.size();) {
    const size_t number = std::min(world.find_first_of("0123456789", i), world.size()),
                 end = std::min(world.find_first_not_of("0123456789", number), world.size());
    moved += world.substr(i, number - i);
    const std::string_view value = world.substr(number, end - number);
    if (value.size() == digits)
      moved += Engine::ToText(*Engine::ParseInt64(value) + milliseconds);
    else
      moved += value;
    i = end;
  }
  return Json::Parse(moved);
}

KeptWorld::KeptWorld(GameServer& server, std::filesystem::path path, const Json& beginning, Tell tell)
    : server(server), file(std::move(path)), tell(std::move(tell)) {
  using Engine::FileLock;
  if (!file.empty())
    lock = std::make_unique<FileLock>(file.string() + ".lock", FileLock::Patience::WaitsAMoment);
  if (lock && lock->IsTaken()) {
    // The member is meant, for the parameter of this name has been moved from.
    this->tell("Another game is going on in this world. This one begins anew, and ends with its server.");
    file.clear();
  }
  if (!file.empty()) world = Read();
  if (!world) world = std::make_unique<World>(server, beginning);
  if (!file.empty()) world->onChange = [this] { WriteSoon(); };
}

KeptWorld::~KeptWorld() {
  // Must come first: it drops planned writes and stops the answers, so the world no longer changes
  // while it is written.
  server.End();
  if (!file.empty()) Write();
}

std::unique_ptr<World> KeptWorld::Read() const {
  Engine::RemoveLeftovers(file);
  const auto text = Engine::ReadFile(file);
  if (!text && errno == ENOENT) return nullptr;
  std::string trouble = text ? "it is of another version" : std::strerror(errno);
  try {
    const Json kept = text ? Json::Parse(Engine::AsText(*text)) : Json();
    // Under a clock that was ahead, all that is to come would be as late as that.
    const int64_t ahead = kept["written"].AsInt64() - Engine::Time().UtcMilliseconds();
    // If the file was written at 10:05 and it is 10:00 now, its times go back by 300000
    // milliseconds. A clock that has gone on normally moves nothing.
    if (kept["version"].AsInt() == version)
      return std::make_unique<World>(server,
                                     ahead > 0 ? WithTimesMoved(Engine::AsText(*text), -ahead) : kept);
  } catch (const std::exception& exception) {
    trouble = exception.what();
  }
  const std::string aside = Engine::FreeName(file.string() + ".old");
  std::error_code error;
  std::filesystem::rename(file, aside, error);
  tell("The world can't go on where it was left: " + trouble + ".\nIt begins anew. What there was is now " +
       aside);
  return nullptr;
}

void KeptWorld::WriteSoon() {
  constexpr double delay = 3;  // seconds
  // Changes within the delay share the write that the first one planned, and don't put it off.
  if (std::exchange(isToWrite, true)) return;
  server.Later(delay, [this] { Write(); });
}

void KeptWorld::Write() {
  isToWrite = false;
  Json now = world->Now();
  now.Set("version", version);
  now.Set("written", Engine::Time().UtcMilliseconds());
  const bool isWritten = Engine::ReplaceFile(file, now.Write());
  // Told once for a row of failures, and again only after a write has succeeded in between.
  if (!isWritten && !hasFailed)
    tell("The world can't be kept in " + file.string() + ": " + std::strerror(errno));
  hasFailed = !isWritten;
}

}  // namespace StandIns
