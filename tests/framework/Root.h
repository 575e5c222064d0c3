// The framework root in a fresh engine, on a clock that the test moves, with a content folder and a package
// of bundles of its own.
#pragma once

#include <gtest/gtest.h>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/resources/AssetManager.h"
#include "Code/Framework/resources/BundleDatas.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "tests/engine/assets/ContentFolder.h"

namespace Frame {

class Root : public testing::Test {
 protected:
  Root() {
    Engine::Time().UseManual();
    Engine::TheDevice().streamingFolder = content.path / "package";
    Engine::TheDevice().dataFolder = content.path / "data";
    Entrance::CreateEntrance();
    Res::ResourcesManager::AddOriginalResReference(
        {"Res/Original/Stone", "Res/Original/Words", "Res/Original/Room", "Res/Original/Light"});
  }
  ~Root() override { Engine::ResetGlobals(); }

  static void Step(double seconds = 0.1) {
    Engine::Time().Advance(seconds);
    Engine::Loop().RunFrame();
  }
  static void Pass(double seconds) {
    Engine::Loop().RunUntil([] { return false; }, seconds, 0.25);
  }

  // A bundle and its line in the catalogue. Every item is found by its path in small letters.
  Engine::Bytes& AddBundle(const std::string& name, std::vector<std::string> dependencies,
                           const std::vector<Engine::Bundle::Item>& items) {
    Engine::Bytes& bytes = bundles[name] = Engine::Bundle::Pack(items);
    catalogue.Datas.Set(name, {name, Engine::Bundle::HashOf(bytes), static_cast<int64_t>(bytes.size()),
                               std::move(dependencies), false});
    for (const auto& item : items) catalogue.Names.Set(item.path, {name, item.path, false, "", ""});
    return bytes;
  }
  static Engine::Bundle::Item Template(const std::string& path, std::string_view xml) {
    return {"template", path, {xml.begin(), xml.end()}};
  }
  static Engine::Bundle::Item Text(const std::string& path, std::string_view text) {
    return {"text", path, {text.begin(), text.end()}};
  }
  // Writes the named bundles into the package, and lets the asset manager read the catalogue.
  void UsePackage(const std::vector<std::string>& packed, const std::string& server = "") {
    std::string folder = content.path / "package/bundles/";
    Engine::Json hashes = Engine::Json::Object();
    for (const std::string& name : packed) {
      Engine::ReplaceFile(folder + name, bundles[name]);
      hashes.Set(name, catalogue.Datas[name].bundleHash);
    }
    Engine::ReplaceFile(folder + "bundles", hashes.Write());
    Engine::ReplaceFile(folder + "catalogue.json", catalogue.Serialize());
    auto starting = RoutineManager::Instance().StartRoutine(Res::AssetManager::Initialize(server));
    ASSERT_TRUE(Engine::Loop().RunUntil([&] { return !starting.IsRunning(); }, 1e9));
  }

  ContentFolder content;
  std::map<std::string, Engine::Bytes> bundles;
  Res::BundleDatas catalogue;
};

}  // namespace Frame
