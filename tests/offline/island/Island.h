// The early game on its island, as it ships, without a picture. Tests drive the clock, and change rules and
// the player's things before and while they play.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/Settings.h"
#include "Code/Framework/core/UpdateManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/MetaManager.h"
#include "config/OfflineTables.h"
#include "demo/ComponentTypes.h"
#include "demo/LocalResources.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResTypeCom.h"
#include "map/grid/MapUtils.h"
#include "model/EmptyPlayer.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/guide/GuideStory.h"
#include "offline/guide/MapGuideController.h"
#include "offline/guide/MapNewGuideController.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapMainBuildingController.h"
#include "offline/island/MapResPointController.h"
#include "offline/island/MapSceneFogBlockController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/island/STrainController.h"
#include "offline/island/SynthesisController.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "tests/Content.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project::VQD {

class IslandGame {
 public:
  static constexpr int32_t militia = 101;  // MetaDemo_Soldier; the next ones are its higher levels
  static constexpr int32_t firstFreeLand = 8, firstWildLand = 12;  // by their places in the rings

  // The program starts: by the rules as they ship, or without soldiers and with a player who gives orders.
  static void Begin(bool asShipped = false) {
    Engine::Time().UseManual();
    Engine::Resources::SetFolder(CONTENT);
    Engine::TheDevice().streamingFolder = CONTENT + "/streaming";
    HotFix::TheSettings().guide = HotFix::Settings::Guide::Hints;
    RegisterDemoTypes();
    UseLocalResources();
    UIManager::Create();
    LocalizationManager::SetCurrentLanguage("English");
    MetaManager::Init("Config");
    if (!asShipped) {
      Setting().initialSoldier.clear();
      Setting().autoAttackLimit = 0;
    }
    PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
  }
  // It ends at once, and starts again: only what was stored is left.
  static void Restart(const std::function<void()>& prepare = [] {}, bool isBrief = false) {
    std::map<std::string, std::string> stored{{"VQD_1_42", ""}, {"TrainingQueue_1_42", ""}};
    for (auto& [key, text] : stored) text = Engine::ThePreferences().GetText(key);
    Engine::ResetGlobals();
    Begin();
    for (const auto& [key, text] : stored) Engine::ThePreferences().SetText(key, text);
    prepare();
    Enter(isBrief);
  }

  // Rules of the table, for this test.
  static MetaDemo_Setting& Setting() { return const_cast<MetaDemo_Setting&>(*MetaDemo_Setting::Inst()); }

  // The player comes to the map; briefly: only until the island begins.
  static void Enter(bool isBrief = false) {
    SimulationDataCenter::Instance().SetPlayer(1, "42");
    SimulationDataCenter::Instance().LoginCallBack();
    Scene().UpdateMapData(std::vector<uint8_t>(2 * 1500 * 1500));
    Scene().InitMapData();
    ASSERT_TRUE(Engine::LoadScene("Res/Scenes/WorldMap"));
    MapManager::Instance().InitMap();
    MapManager::Instance().EnterMap();
    for (int32_t frame = 0; frame < 10 && !(isBrief && Manager().isInited); frame++) Pass(0.05);
    ASSERT_TRUE(Manager().isInited);
  }

  static void Pass(double seconds, double frame = 0.05) {
    for (double left = seconds; left > frame / 2; left -= frame) {
      Engine::Time().Advance(frame);
      Engine::Loop().RunFrame();
      UpdateManager::Update();
      UpdateManager::LateUpdate();
    }
  }

  static SMapManager& Manager() { return SMapManager::Instance(); }
  static MapSceneGameData& Scene() { return *GameData::Instance().MapSceneData; }
  static PlayerCacheData& Save() { return SimulationDataCenter::Instance().playerGameData->playerCacheData; }

  static NpcLand& Land(int32_t listIndex) {
    Engine::Vector2Int pos = Manager().mapCtrl->TryGetLandPos(listIndex);
    return *Manager().actorCtrl->GetNpcLandByIndex(MapUtils::GetIndexFromGrid(pos));
  }
  static PlayerSoldier& AddSoldier(int32_t id) {
    PlayerSoldier* soldier = Manager().actorCtrl->AddSoldierByMeta(*MetaDemo_Soldier::Get(id));
    Pass(0.2);
    return *soldier;
  }
  // As if it had merged into another one.
  static void Dismiss(PlayerSoldier& soldier) {
    NpcLand* home = soldier.GetPlaceholderLand();
    home->UpdateOwnerSoldier(nullptr);
    Manager().actorCtrl->TryAddWaitPlaceholderLand(home);
    SaveUtils::RemoveSoldier(soldier.Record());
    Manager().actorCtrl->RemovePlayerSoldier(&soldier);
    soldier.Dispose();
  }
  // From now on `told` is what the player was told last.
  static void HearNotices(std::string& told) {
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_ShowNotice>(),
        [&told](const Frame::Notification& heard) {
          told = (*std::any_cast<const ME_ShowNotice*>(&heard.body))->content;
        },
        "test");
  }
  // Somebody can tell a story.
  struct Stories : GameFrame {
    Modules ListModules() override { return New<GuideStoryModule>(); }
  };
  // From now on `told` is what was told last, by the key of its first line.
  static void HearStories(std::string& told) {
    GameFrame::Create<Stories>();
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<ME_OpenCloseUI>(),
        [&told](const Frame::Notification& heard) {
          const auto* opened = *std::any_cast<const ME_OpenCloseUI*>(&heard.body);
          if (const auto* story = std::any_cast<GuideStoryData>(&opened->data)) told = story->story[0];
        },
        "test");
  }
  // The land that this mark lies on, by its sprite; or none.
  static NpcLand* FindMark(std::string_view sprite) {
    for (const Engine::Object* root : Engine::TheWorld().Roots())
      for (const auto* mark : root->GetAllBelow<Engine::SpriteRenderer>())
        if (mark->sprite && mark->sprite->name == sprite)
          return Manager().actorCtrl->GetNpcLandByIndex(
              MapUtils::GetIndexFromGrid(MapUtils::WorldPosToGridPos(mark->object.Position())));
    return nullptr;
  }
  static void Attack(NpcLand& land) {
    Manager().actorCtrl->PreviewArmy(land.landPos.x, land.landPos.y);
    Manager().ClickAttackTarget(land.index, land.landPos);
  }
  // What comes out of the next draw from 1 to 10000.
  static void NextRoll(int32_t roll) {
    Engine::Chance().next.push_back((static_cast<float>(roll) - 0.5f) / 10000);
  }
};

class Island : public testing::Test, protected IslandGame {
 protected:
  Island() { Begin(); }
  ~Island() override { Engine::ResetGlobals(); }
};

}  // namespace HotFix_Project::VQD
