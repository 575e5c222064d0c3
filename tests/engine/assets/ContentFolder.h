// A content folder of a test's own, with a catalogue, that goes away with the test.
#pragma once

#include <unistd.h>

#include <filesystem>

#include "engine/assets/Resources.h"
#include "engine/base/Files.h"

class ContentFolder {
 public:
  ContentFolder() : path(std::filesystem::temp_directory_path() / ("content-" + std::to_string(getpid()))) {
    std::filesystem::remove_all(path);
  }
  ~ContentFolder() { std::filesystem::remove_all(path); }

  ContentFolder& Add(const std::string& kind, const std::string& name, std::string_view bytes) {
    std::string file = std::to_string(++count);
    Engine::ReplaceFile(path / file, bytes);
    catalogue += kind + "\t" + name + "\t" + file + "\n";
    return *this;
  }
  // Call it when all is added.
  void Use() {
    Engine::ReplaceFile(path / "catalogue.txt", catalogue);
    Engine::Resources::SetFolder(path);
  }

  std::filesystem::path path;
  std::string catalogue;
  int count = 0;
};
