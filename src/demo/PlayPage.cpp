/*
 * Runs the offline early game on local resources, with a simulated login in place of a server.
 * OnMessage notes which variant is wanted, and OnStart reads that note, so the message has to come
 * first for the middle game. OnStart loads texts, tables and terrain, clears the player's
 * travelling values, writes a save if one is wanted and logs in. Update drives the game and waits
 * for the island's map before it sends armies or opens the requested screen.
 */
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
#include "engine/base/Clock.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapCityUtils.h"
#include "map/flow/MapDebugUtils.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "offline/actors/SActorController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SGameConfig.h"
#include "offline/screens/PanelID.h"
#include "schema/IMessage.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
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
  const std::string saveKey = VQD::PlayerDataUtils::SaveKey(1, player);
  // Values left by an earlier run under this key would otherwise carry over into the new game.
  for (const std::string name : VQD::PlayerDataUtils::travelling)
    Engine::ThePreferences().Remove(name + saveKey);
  // Has to follow the clearing and come before the login, and uses the same player's key as both.
  if (isMiddle) SaveTheMiddle(saveKey);
  MapDebugUtils::SimulationLogin(1, player, true);
}

void PlayPage::Update() {
  UpdateManager::Update();
  if (!VQD::SMapManager::Instance().isInited) return;
  // The exchange clears the flag, so the repeating call is set up just once, on the first update
  // with a finished map.
  if (std::exchange(isMiddle, false)) Engine::CallEvery(this, 7, 7, 4, {this, &PlayPage::SendArmies});
  if (screen) ShowScreen(std::exchange(screen, 0));
}
void PlayPage::LateUpdate() { UpdateManager::LateUpdate(); }

void PlayPage::OnMessage(std::string_view method, std::string_view text) {
  if (method != "Show") return;
  // "middle" sets the flag and, not being a number, leaves screen at 0, which means none. "98"
  // does the reverse.
  isMiddle = text == "middle";
  screen = Engine::ParseInt32(text).value_or(0);
  HotFix::TheSettings().guide = HotFix::Settings::Guide::Hints;
}

// Writes a save with the lands around the city, numbered outwards ring by ring from 1. Each land
// goes into guideLandList, but only the first 58 can become the player's or hold a soldier.
void PlayPage::SaveTheMiddle(const std::string& saveKey) {
  constexpr int32_t ownLands = 58, firstHome = 14;
  constexpr int32_t army[] = {104, 107, 108, 205, 206, 207, 304, 305, 306, 307};  // MetaDemo_Soldier
  constexpr int32_t openClouds[] = {45, 46, 55, 56, 35, 44};
  constexpr Engine::Vector2Int city(594, 594);
  VQD::PlayerCacheData save{.cityLevel = 4,
                            .playerLevel = 1,
                            .officleLastTime = Engine::Time().UtcMilliseconds(),
                            .energy = 30,
                            .gold = 5000,
                            .check = "{}"};
  // The clouds get the prices 1 to 6, in the order of the list.
  for (int32_t price = 1; int32_t block : openClouds) save.unlockFogBlock.Add(Engine::ToText(block), price++);
  int32_t number = 0;
  for (int32_t ring = 1; ring < 8; ring++)
    for (Engine::Vector2Int pos :
         MapCityUtils::GetRoundRangeOffset1(city.x, city.y, 2 * ring + 1, ring + 1)) {
      const int32_t index = MapUtils::GetIndexFromGrid(pos);
      save.guideLandList.push_back(index);
      if (++number > ownLands) continue;
      // The first lands, up to initialTerritory, are left out of landList; the check for soldiers
      // below still applies to them.
      if (number > Game::Meta::MetaDemo_Setting::Inst()->initialTerritory)
        save.landList.Add(Engine::ToText(index),
                          Schema::New(VQD::LandCacheData{.metaId = number, .landIndex = index}));
      // Every fourth land from the 14th on gets a soldier: 14 takes army[0], 18 army[1] and 50
      // army[9]. Land 54 would need army[10], so it gets none.
      const int32_t soldier = (number - firstHome) / 4;
      // The first test isn't covered by the others: land 10 gives -4 / 4 = -1 with no remainder,
      // an index before the array.
      if (number < firstHome || (number - firstHome) % 4 || soldier >= static_cast<int32_t>(std::size(army)))
        continue;
      const auto* row = Game::Meta::MetaDemo_Soldier::Get(army[soldier]);
      save.soldierList.Add(
          Engine::ToText(index),
          Schema::New(VQD::SoldierCacheData{.metaId = row->id, .hp = row->power, .landIndex = index}));
    }
  VQD::PlayerDataUtils::Save(saveKey, save);
}

// Against lands on all sides.
void PlayPage::SendArmies() {
  VQD::SActorController& actors = *VQD::SMapManager::Instance().actorCtrl;
  int32_t number = 0;
  for (const auto& [index, land] : actors.AllNpcLand()) {
    // The counter moves only for lands that pass the first two tests, so the 1st, 6th, 11th and so
    // on of the attackable ones are chosen.
    if (land->LandData() || !MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y) || number++ % 5)
      continue;
    // Asked anew before each march, as the marches already sent count towards the limit.
    if (actors.ArmyMarchCount() >= Game::Meta::MetaDemo_Setting::Inst()->marchCountLimit) return;
    actors.PreviewArmy(land->landPos.x, land->landPos.y);
    actors.CancelPreviewArmyState();
    VQD::SArmyUtils::InitiativeMarch(land);
  }
}

// With what the game would show on it.
void PlayPage::ShowScreen(int32_t panelId) {
  // Stays empty for other panels. For the synthesis panel the loop keeps the last soldier, and
  // with no soldiers it stays empty too.
  std::any shown;
  if (panelId == PanelID::CityHallLevelUpPanel) shown = Game::Meta::MetaDemo_Building::Get(2);
  if (panelId == PanelID::FirstSynthesisPanel)
    for (const auto& [uid, soldier] : VQD::SMapManager::Instance().actorCtrl->AllPlayerSoldier())
      shown = soldier;
  PanelUtils::OpenPanel(panelId, shown);
}

}  // namespace HotFix_Project
