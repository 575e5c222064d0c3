#include "demo/PlayPage.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "boot/ModuleList.h"
#include "config/MetaManager.h"
#include "config/OfflineTables.h"
#include "demo/LocalResources.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Object.h"
#include "features/GameData.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/SMapManager.h"
#include "offline/actors/SActorController.h"
#include "offline/island/PlayerSoldier.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

void PlayPage::OnStart() {
  Engine::KeepAcrossScenes(object);
  UseLocalResources();
  LocalizationManager::Init();
  MetaManager::Init("Config");
  GameFrame::Create<ModuleList>();
  GameData::Instance().MapSceneData->UpdateMapData(
      ResourcesManager::LoadTextBytes("Res/WorldMap/Terrain.bytes"));
  PanelUtils::OpenPanel(PanelID::NoticePanel);
  TheNoticeData().ShowNotice = true;
  constexpr const char* player = "page";
  Engine::ThePreferences().Remove(std::string("VQD_1_") + player);
  MapDebugUtils::SimulationLogin(1, player, true);
}

void PlayPage::Update() {
  UpdateManager::Update();
  if (screen && VQD::SMapManager::Instance().isInited) ShowScreen(std::exchange(screen, 0));
}
void PlayPage::LateUpdate() { UpdateManager::LateUpdate(); }

void PlayPage::OnMessage(std::string_view method, std::string_view text) {
  if (method != "Show") return;
  screen = Engine::ParseInt32(text).value_or(0);
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Hints;
}

// With what the game would show on it.
void PlayPage::ShowScreen(int32_t panelId) {
  std::any shown;
  if (panelId == PanelID::CityHallLevelUpPanel) shown = Game::Meta::MetaDemo_Building::Get(2);
  if (panelId == PanelID::FirstSynthesisPanel)
    for (const auto& [uid, soldier] : VQD::SMapManager::Instance().actorCtrl->AllPlayerSoldier())
      shown = soldier;
  PanelUtils::OpenPanel(panelId, shown);
}

}  // namespace HotFix_Project
