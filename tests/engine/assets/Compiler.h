// A test that writes content and lets the content compiler make of it what the client reads.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/Global.h"
#include "tests/Content.h"
#include "tests/engine/assets/ContentFolder.h"

class Compiler : public testing::Test {
 protected:
  ~Compiler() override { Engine::ResetGlobals(); }

  void Write(const std::string& name, std::string_view text) {
    Engine::ReplaceFile(folder.path / "content" / name, text);
  }
  // What it says, and whether all went well.
  std::pair<std::string, bool> Run() {
    std::string told = folder.path / "told";
    std::string command = "'" + CONTENT + "/../tools/content_compiler' '" +
                          (folder.path / "content").string() + "' '" + output.string() + "' >'" + told +
                          "' 2>&1";
    bool good = std::system(command.c_str()) == 0;
    return {std::string(Engine::AsText(Engine::ReadFile(told).value())), good};
  }

  ContentFolder folder;
  std::filesystem::path output = folder.path / "output";
};
