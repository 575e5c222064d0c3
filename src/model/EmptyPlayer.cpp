/*
 * Builds a player state whose modules and maps exist but hold no entries, and fills the gaps of a
 * given state from such a template. AddMissing walks both records side by side by their
 * description and takes over by shared pointer whatever the state lacks.
 */
#include "model/EmptyPlayer.h"

#include "schema/IMessage.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

// Both pointers must be records of this description. Where a part is missing, the whole part is
// taken; where it exists, only its own gaps are filled. A held bagModule without bags thus keeps
// its other fields and gets an empty bags map.
void AddMissing(void* record, void* parts, const Schema::Description& description) {
  for (const Schema::Field& field : description.fields) {
    // The cast below reads the field as a shared pointer, which holds only for plain record
    // fields.
    if (field.kind != Schema::KindOf(Schema::Shape::Plain, Schema::Type::Record)) continue;
    auto partOf = [&](void* of) -> auto& {
      return *reinterpret_cast<std::shared_ptr<void>*>(static_cast<char*>(of) + field.offset);
    };
    std::shared_ptr<void>& held = partOf(record);
    if (!held)
      held = partOf(parts);
    else if (partOf(parts) && field.record->container == Schema::Container::None)
      AddMissing(held.get(), partOf(parts).get(), *field.record);
  }
}

template <class Module, class Table>
std::shared_ptr<Module> ModuleWith(std::shared_ptr<Table> Module::* table) {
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

// The template is made anew for each call because its parts become parts of the player.
void AddEmptyParts(MPlayerData& player) { AddMissing(&player, EmptyPlayer().get(), MPlayerData::schema); }

}  // namespace HotFix_Project
