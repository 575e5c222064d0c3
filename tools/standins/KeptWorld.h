// A world that goes on after its server's end. It lies in a file, in the form of those that worlds begin with, and is
// written there a few seconds after something has changed, and at the end.
//
//   KeptWorld kept(server, folder / "world.json", beginning, tell);
//   kept.world->words = ...;
//   kept.world->GoOn();
//
// A file that can't be read is set aside, and the world begins anew. One server at a time keeps it: beside another one
// the world begins anew, and isn't kept.
#pragma once

#include <filesystem>

#include "engine/base/FileLock.h"
#include "tools/standins/World.h"

namespace StandIns {

// A world tells of one moment, its "now". What was an hour before it is an hour before another one as well, also in the
// texts of letters and reports: each time has 13 digits, and nothing else does.
Engine::Json WithTimesMoved(std::string_view world, int64_t milliseconds);

class KeptWorld {
 public:
  using Tell = std::function<void(const std::string& trouble)>;  // whoever started the server

  // An empty file keeps nothing.
  KeptWorld(GameServer& server, std::filesystem::path file, const Engine::Json& beginning, Tell tell);
  ~KeptWorld();

  std::unique_ptr<World> world;

 private:
  std::unique_ptr<World> Read() const;
  void WriteSoon();
  void Write();

  GameServer& server;
  std::filesystem::path file;
  std::unique_ptr<Engine::FileLock> lock;
  Tell tell;
  bool isToWrite = false, hasFailed = false;
};

}  // namespace StandIns
