#include "demo/SampleGame.h"

#include "Code/Framework/texts/Localization.h"
#include "boot/ModuleList.h"
#include "config/MetaManager.h"
#include "demo/LocalResources.h"
#include "features/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/RecordJson.h"
#include "schema/records.h"
#include "ui/panel/PanelManager.h"

namespace HotFix_Project {

void SampleGame::Start() {
  UseLocalResources();
  ::Frame::Localization::LocalizationManager::Init();
  MetaManager::Init("Config");
  MarkGameData& mark = *GameData::Instance().MarkData;
  mark.IsMetaLoadDone = mark.IsPreLoadResDone = true;
  PanelManager::Instance();
  GameFrame::Create<ModuleList>();
}

void SampleGame::UpdateState(std::string_view json) {
  auto state = Schema::New<Game::Protocols::MPlayerData>();
  Schema::FromJson(Engine::Json::Parse(json), state.get(), Game::Protocols::MPlayerData::schema);
  PlayerGameInfo::Instance().UpdatePlayerData(state);
}

}  // namespace HotFix_Project
