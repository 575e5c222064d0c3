#include "model/EmptyPlayer.h"

#include "schema/IMessage.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

template <class Module, class Table>
std::shared_ptr<Module> ModuleWith(std::shared_ptr<Table> Module::*table) {
  auto module = Schema::New<Module>();
  (*module).*table = Schema::New<Table>();
  return module;
}

}  // namespace

std::shared_ptr<MPlayerData> EmptyPlayer() {
  auto player = Schema::New<MPlayerData>();
  player->id = 0;
  player->playerInfo = Schema::New(MPlayerInfoData{.uid = 0, .level = 1});
  player->bagModule = ModuleWith(&MBagModuleData::bags);
  player->propModule = ModuleWith(&MPropHolderData::propMap);
  player->cityModule = ModuleWith(&MCityModuleData::cityMap);
  player->officialModule = ModuleWith(&MOfficialModuleData::officialMap);
  player->soldierModule = ModuleWith(&MSoldierModuleData::soldierMap);
  player->soldierModule->woundedSoldierMap = Schema::New<MSoldierModuleData::DMapWoundedSoldierMap>();
  player->buildingModule = Schema::New<MBuildingModuleData>();
  player->buildingModule->mainBuilding = Schema::New<MBuildingData>();
  player->heroModule = ModuleWith(&MHeroModuleData::heroMap);
  player->armyModule = ModuleWith(&MArmyModuleData::armyMap);
  player->currencyModule = ModuleWith(&MCurrencyModuleData::currencyMap);
  return player;
}

}  // namespace HotFix_Project
