// The tables that the client ships with, as a whole.
#include <gtest/gtest.h>

#include "Code/Framework/ResourcesManager.h"
#include "config/MetaManager.h"
#include "config/OfflineTables.h"
#include "config/SettingTables.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "schema/Files.h"

namespace Game::Meta {

class ContentTest : public testing::Test {
 protected:
  ContentTest() {
    Engine::Resources::SetFolder(CONTENT);
    std::unordered_set<std::string> builtIn;
    for (const Schema::Table& table : Schema::Files::configuration)
      builtIn.insert("Config/" + std::string(table.row->name.substr(4)));
    Frame::Res::ResourcesManager::AddOriginalResReference(builtIn);
    MetaManager::Init("Config");
  }
  ~ContentTest() override { Engine::ResetGlobals(); }
};

TEST_F(ContentTest, IsLoadedAsAWhole) {
  EXPECT_TRUE(MetaSetting::Inst());
  EXPECT_TRUE(MetaDemo_Setting::Inst());
}

}  // namespace Game::Meta
