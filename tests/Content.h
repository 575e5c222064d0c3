// Where the built content lies: beside the program, which finds it when it starts. A path that the build
// wrote into each file would keep the compiler's cache from serving another copy of this repository.
#pragma once

#include <filesystem>
#include <string>

inline const std::string CONTENT =
    (std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "content").string();
