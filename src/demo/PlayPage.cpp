#include "demo/PlayPage.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "boot/ModuleList.h"
#include "config/MetaManager.h"
#include "demo/LocalResources.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Object.h"
#include "features/GameData.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"

namespace HotFix_Project {

void PlayPage::OnStart() {
  Engine::KeepAcrossScenes(object);
  UseLocalResources();
  LocalizationManager::Init();
  MetaManager::Init("Config");
  GameFrame::Create<ModuleList>();
  GameData::Instance().MapSceneData->UpdateMapData(
      ResourcesManager::LoadTextBytes("Res/WorldMap/Terrain.bytes"));
  constexpr const char* player = "page";
  Engine::ThePreferences().Remove(std::string("VQD_1_") + player);
  MapDebugUtils::SimulationLogin(1, player, true);
}

void PlayPage::Update() { UpdateManager::Update(); }
void PlayPage::LateUpdate() { UpdateManager::LateUpdate(); }

void PlayPage::OnMessage(std::string_view method, std::string_view text) {
  if (method == "Show" && text == "hints") HotFix::TheSettings().guide = HotFix::Settings::Guide::Hints;
}

}  // namespace HotFix_Project
