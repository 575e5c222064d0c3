// A player of the game without a server: rules, a clock that the test moves, and preferences in a file.
#pragma once

#include <filesystem>

#include "config/OfflineTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Loop.h"
#include "gateway/login/GameTime.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "tests/config/Rows.h"
#include "tests/engine/device/TemporaryFolder.h"

namespace HotFix_Project::VQD {

class Player : public Game::Meta::TableTest {
 protected:
  static constexpr const char* key = "VQD_1_42";

  Player() {
    Engine::Time().UseManual();
    Game::Meta::Fill<MetaDemo_Setting>(
        {{.initialEnergy = 30, .energyRecover = 180, .initialGold = 1000, .adAddCountLimit = 5}});
    PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
    Engine::ThePreferences().Open(folder / "preferences.txt");
  }

  ~Player() override { Engine::ResetGlobals(); }  // before the folder goes

  // False when the player is new to this device.
  static bool LogIn() {
    SimulationDataCenter::Instance().SetPlayer(1, "42");
    return SimulationDataCenter::Instance().LoginCallBack();
  }
  static PlayerGameData& Data() { return *SimulationDataCenter::Instance().playerGameData; }
  static PlayerCacheData& Record() { return Data().playerCacheData; }
  static std::string Stored() { return Engine::ThePreferences().GetText(key); }

  static void Frame(double seconds = 0.02) {
    Engine::Time().Advance(seconds);
    Engine::Loop().RunFrame();
  }

  TemporaryFolder folder;
};

}  // namespace HotFix_Project::VQD
