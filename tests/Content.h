// Where the built content lies: beside the program, which finds it when it starts. A path that the build
// wrote into each file would keep the compiler's cache from serving another copy of this repository.
#pragma once

#include <filesystem>
#include <string>

inline const std::filesystem::path PROGRAMS = std::filesystem::read_symlink("/proc/self/exe").parent_path();
inline const std::string CONTENT = (PROGRAMS.parent_path() / "content").string();

// A world of the stand-in game server: one of tests/worlds, which nobody would play in, or of the content.
inline std::string WorldFile(const std::string& name) {
  const std::filesystem::path own = PROGRAMS / "worlds" / (name + ".json");
  return std::filesystem::exists(own) ? own.string() : CONTENT + "/pages/panel/" + name + ".json";
}
